/*
 * Keeps a stack of screens and brings the view in line with its top. A change of the stack ends in
 * `follow`, which waits for a running screen change, and `change` then works out the direction;
 * `begin` puts the next screen at its starting place, an animation moves both, and `finish` takes
 * the old one away. An edge drag uses the same `begin` and `finish`, but places the screens by the
 * finger and shortens the stack in `endDrag`, if it goes back. `shown` may lag behind the stack
 * meanwhile.
 */
#include "platform/ui/UINavigationController.h"

#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/ScreenChange.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UIScreenEdgePanGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace {

constexpr double duration = 0.3;

} // namespace

class UINavigationController::Screen final : public UIView {
public:
    explicit Screen(UINavigationController& controller)
        : controller(&controller) {}

    // The finger goes back only where there is something behind, and else belongs to the screen.
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override {
        const auto owner = controller.lock();
        if (!owner || &recognizer != owner->edgeDrag.get()) return true;
        // A drag has to lead more to the right than up or down: 12 across and 5 down begins, 5
        // across and 12 down does not.
        const CGPoint way = owner->edgeDrag->translationIn(nullptr);
        return owner->mayDragBack() && way.x > std::abs(way.y);
    }

private:
    const Weak<UINavigationController> controller;
};

UINavigationController::UINavigationController(const Ref<UIViewController>& rootViewController)
    : bar(make<UINavigationBar>())
    , edgeDrag(make<UIScreenEdgePanGestureRecognizer>(this, &UINavigationController::dragged)) {
    if (rootViewController) setViewControllers({rootViewController}, false);
}

void UINavigationController::loadView() {
    setView(make<Screen>(*this));
}

void UINavigationController::viewDidLoad() {
    const Ref<UIView>& all = view();
    room = make<UIView>(all->bounds());
    room->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    room->setClipsToBounds(true);
    all->addSubview(room);
    bar->setFrame({0, 0, all->bounds().width(), UINavigationBar::height});
    bar->setAutoresizingMask(UIViewAutoresizing::flexibleWidth);
    bar->goBack = weakly(this, [](UINavigationController& self) { self.popViewController(true); });
    all->addSubview(bar);
    all->addGestureRecognizer(edgeDrag);
    setNavigationBarHidden(isBarHidden, false);
    // Screens set before the view existed come in here, since `follow` does nothing without a
    // view.
    change(false);
}

// Stack

void UINavigationController::setViewControllers(const std::vector<Ref<UIViewController>>& controllers, bool animated) {
    const auto before = std::exchange(stack, controllers);
    for (const auto& each : stack) {
        if (each->parent() == this) continue;
        addChild(each);
        each->didMoveToParent(this);
    }
    // A stack of A, B, C cut to A lets B go here; C, still shown, is let go by `finish`.
    for (const auto& each : before) {
        // The one on the screen stays until it has left that.
        if (each == shown || std::find(stack.begin(), stack.end(), each) != stack.end()) continue;
        each->willMoveToParent(nullptr);
        each->removeFromParent();
    }
    follow(animated);
}

void UINavigationController::pushViewController(const Ref<UIViewController>& controller, bool animated) {
    if (std::find(stack.begin(), stack.end(), controller) != stack.end()) return;
    auto next = stack;
    next.push_back(controller);
    setViewControllers(next, animated);
}

void UINavigationController::popViewController(bool animated) {
    if (stack.size() > 1) popToViewController(stack[stack.size() - 2], animated);
}

void UINavigationController::popToViewController(const Ref<UIViewController>& controller, bool animated) {
    const auto place = std::find(stack.begin(), stack.end(), controller);
    if (place != stack.end()) setViewControllers({stack.begin(), place + 1}, animated);
}

void UINavigationController::popToRootViewController(bool animated) {
    if (!stack.empty()) popToViewController(stack.front(), animated);
}

Ref<UIViewController> UINavigationController::visibleViewController() const {
    const auto above = presentedViewController();
    return above ? above : topViewController();
}

bool UINavigationController::programMayEnd() {
    return std::ranges::all_of(stack | std::views::reverse, [](const auto& each) { return each->programMayEnd(); });
}

// Screen

void UINavigationController::follow(bool animated) {
    if (!isViewLoaded()) return;
    const Ref<UIWindow> window(view()->window());
    if (!window) return change(false);
    // The new change takes over from the finger: the drag is called off first, and with
    // `uncovered` empty, `dragged` ignores the rest of the gesture.
    if (uncovered) endDrag(false);
    // `change` reads the stack when it runs, not now, so of several waiting calls the first goes
    // to the latest state and the others find nothing to move.
    ScreenChange::whenOver(*window, [self = Ref(this), animated] { self->change(animated); });
}

void UINavigationController::change(bool animated) {
    const Ref<UIViewController> from = shown, to = topViewController();
    updateBar(animated);
    if (from == to) return;
    // A shown screen that has left the stack means going back; one that is still in it gets
    // covered.
    const bool isBack = from && std::find(stack.begin(), stack.end(), from) == stack.end();
    UIWindow* const window = view()->window();
    const bool moves = animated && from && to && window && isAppearing();
    if (from && window) placesOfKeys[from.get()] = placeOfKeys(*window);
    begin(from, to, isBack, moves);
    const auto returnKeys = [this, to] { returnKeysTo(placesOfKeys[to.get()]); };
    if (!moves) return finish(from, to), returnKeys();

    const auto lock = ScreenChange::begin(*window);
    const Movement way = movement(false);
    UIView::animate(
        way.animation,
        [&] {
            place(*to->view(), 0);
            // With a depth of 0.3 and a width of 400, a covered screen moves 120 to the left,
            // while one that is left for good moves the full 400 to the right.
            place(*from->view(), isBack ? 1 : -way.depth);
        },
        [self = Ref(this), from, to, lock, returnKeys](bool) {
            self->finish(from, to);
            lock->end(returnKeys);
        });
}

UINavigationController::Movement UINavigationController::movement(bool) const {
    return {{.duration = duration}, 0.3};
}

// The part of its width by which a screen stands to the right.
void UINavigationController::place(UIView& view, double part) const {
    view.setFrame(room->bounds().offsetBy(part * room->bounds().width(), 0));
}

void UINavigationController::begin(const Ref<UIViewController>& from, const Ref<UIViewController>& to, bool isBack,
                                   bool animated) {
    if (from) from->beginAppearanceTransition(false, animated);
    if (!to) return;
    willShow(*to);
    if (isAppearing()) to->beginAppearanceTransition(true, animated);
    // The starting place and the first layout must not become part of a surrounding animation.
    // Going back, the next screen lies below, `depth` to the left; else an animated one lies on
    // top, just beyond the right edge.
    UIView::performWithoutAnimation([&] {
        const Ref<UIView>& next = to->view();
        next->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        place(*next, !animated ? 0 : isBack ? -movement(false).depth : 1);
        room->insertSubview(next, isBack ? 0 : room->subviews().size());
        next->layoutIfNeeded();
    });
}

void UINavigationController::finish(const Ref<UIViewController>& from, const Ref<UIViewController>& to) {
    shown = to;
    if (from) {
        from->view()->removeFromSuperview();
        from->endAppearanceTransition();
        // A screen that is merely covered stays a child. One that left the stack loses its parent
        // here, and its entry goes because the key is a bare address that a later screen might
        // get.
        if (std::find(stack.begin(), stack.end(), from) == stack.end()) {
            from->willMoveToParent(nullptr);
            from->removeFromParent();
            placesOfKeys.erase(from.get());
        }
    }
    if (to) to->endAppearanceTransition();
}

// Bar

// A hidden bar leaves the items to whoever shows them in another one.
void UINavigationController::updateBar(bool animated) {
    if (isBarHidden) return;
    if (const auto top = topViewController()) bar->show(top->navigationItem(), stack.size() > 1, animated);
}

void UINavigationController::setNavigationBarHidden(bool isHidden, bool animated) {
    isBarHidden = isHidden;
    if (!isViewLoaded()) return;
    updateBar(false);
    const auto move = [&] {
        // With 20 above a bar of 50, it is 70 high and the screens get an inset of 70; hidden, it
        // stands at -70 and the inset is 0.
        const double height = bar->contentsHeight() + roomAboveBar;
        bar->setFrame({0, isHidden ? -height : 0, view()->bounds().width(), height});
        bar->setAlpha(isHidden ? 0 : 1);
        room->setAdditionalSafeAreaInsets({isHidden ? 0 : height, 0, 0, 0});
        // Inside the animation, so that what follows from the new insets moves along with the bar.
        if (animated) view()->layoutIfNeeded();
    };
    if (animated) {
        UIView::animate(duration, move);
    } else {
        move();
    }
}

void UINavigationController::setRoomForTabs(double width) {
    const double former = bar->contentsHeight();
    bar->setRoomForTabs(width);
    if (bar->contentsHeight() != former) setNavigationBarHidden(isBarHidden, false);
}

void UINavigationController::setRoomAboveBar(double height) {
    if (height == roomAboveBar) return;
    roomAboveBar = height;
    setNavigationBarHidden(isBarHidden, false);
}

// Edge drag

bool UINavigationController::goesBack(double part, double velocity) const {
    constexpr double carry = 0.2;
    // Counts where the finger would be 0.2 s later. At 0.3 of a width of 400, 500 points a second
    // give 0.3 + 100 / 400 = 0.55 and go back; 300 give 0.45 and do not.
    return part + velocity * carry / room->bounds().width() > 0.5;
}

void UINavigationController::dragged(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    if (recognizer.state() == State::began && !uncovered) {
        // Needs two screens in the stack; for the edge drag `mayDragBack` has made sure of that.
        uncovered = stack[stack.size() - 2];
        begin(shown, uncovered, true, true);
    }
    if (!uncovered) return;
    const double part = std::clamp(recognizer.translationIn(nullptr).x / room->bounds().width(), 0.0, 1.0);
    place(*shown->view(), part);
    place(*uncovered->view(), movement(true).depth * (part - 1));
    if (recognizer.state() == State::cancelled) return endDrag(false);
    if (recognizer.state() == State::ended) endDrag(goesBack(part, recognizer.velocityIn(nullptr).x));
}

void UINavigationController::endDrag(bool isDone) {
    const Ref<UIViewController> from = shown, to = std::exchange(uncovered, nullptr);
    const auto lock = ScreenChange::begin(*view()->window());
    if (isDone) {
        // The stack must be shorter before `updateBar` reads its top and before `finish` decides
        // whether `from` is still a child.
        stack.pop_back();
        updateBar(true);
    } else {
        // Turns around both transitions that `begin` started. `finish` then runs with the roles
        // swapped, so the uncovered screen leaves the view but stays in the stack.
        to->beginAppearanceTransition(false, true);
        from->beginAppearanceTransition(true, true);
    }
    const Movement way = movement(true);
    UIView::animate(
        way.animation,
        [&] {
            place(*from->view(), isDone ? 1 : 0);
            place(*to->view(), isDone ? 0 : -way.depth);
        },
        [self = Ref(this), from, to, lock, isDone](bool) {
            if (isDone) {
                self->finish(from, to);
            } else {
                self->finish(to, from);
            }
            lock->end({});
        });
}
