/*
 * Puts one screen over another in a window and takes it away again. The state runs from idle
 * through arriving, shown and leaving back to idle. `present` leads to `arrive` and `dismiss` to
 * `leave`, each by way of `ScreenChange::whenOver`, with the state checked inside. `move` serves
 * both directions by laying out with `isArrived` switched, or leaves the work to an animator.
 * Screens form a chain through `presented` and `presenter`, which `arrive` links and `remove`
 * undoes.
 */
#include "platform/ui/UIPresentationController.h"

#include "platform/ui/KeyboardArea.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/MouseNotes.h"
#include "platform/ui/ScreenChange.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIViewControllerTransitioning.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

constexpr double duration = 0.3;

// First up to the outermost parent, then along the presented screens to the last one, so that a
// new screen is linked to the end of the chain. The given screen must not be null.
Ref<UIViewController> topmost(Ref<UIViewController> screen) {
    while (screen->parent())
        screen = screen->parent();
    while (const auto next = screen->presentedViewController())
        screen = next;
    return screen;
}

} // namespace

// Lies over the window. What is not the screen's own is black or clear, and a tap there may close the screen.
class UIPresentationController::Container final : public UIView {
public:
    Container(const CGRect& frame, UIPresentationController& owner)
        : UIView(frame)
        , owner(&owner)
        , shade(make<UIView>(bounds())) {
        setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        shade->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        shade->setUserInteractionEnabled(false);
        shade->setBackgroundColor(UIColor::black());
        shade->setAlpha(0);
        addSubview(shade);
    }

    void layoutSubviews() override {
        // A new size of the container thus reaches the presentation, which places its views again.
        if (const auto presentation = owner.lock()) presentation->layOutNow();
    }

    Ref<UIView> hitTest(CGPoint point) override {
        const Ref<UIView> hit = UIView::hitTest(point);
        const auto presentation = owner.lock();
        // A hit on the container itself means that nothing of the screen lies there. The touch
        // goes to a view behind if the presentation names one. Otherwise a modal presentation
        // keeps it, and any other lets it fall through.
        if (hit.get() != this || !presentation) return hit;
        if (auto behind = presentation->viewBehind(point)) return behind;
        return presentation->isModal() ? hit : nullptr;
    }

    void touchesBegan(const UITouches& touches, const UIEvent&) override {
        // A touch that began on a view of the screen doesn't count as one outside, even if it ends
        // up here.
        isOutside = touches.front()->view().get() == this;
    }
    void touchesMoved(const UITouches&, const UIEvent&) override {}
    void touchesEnded(const UITouches&, const UIEvent&) override {
        const auto presentation = owner.lock();
        // The flag is cleared before the presentation hears of the tap, so one press can't count
        // twice.
        if (std::exchange(isOutside, false) && presentation) presentation->tappedOutside();
    }
    void touchesCancelled(const UITouches&, const UIEvent&) override { isOutside = false; }

    bool keyPressed(const UIKey& key) override {
        const auto presentation = owner.lock();
        if ((presentation && presentation->keyPressed(key)) || UIView::keyPressed(key)) return true;
        // What lies behind may still be in use, for keys as for fingers.
        if (!presentation || presentation->isModal()) return false;
        UIViewController* behind = presentation->presentedViewController()->presentingViewController();
        return behind && behind->keyPressed(key);
    }

    // Weak, since the presentation holds this container and a strong reference back would keep
    // both alive.
    const Weak<UIPresentationController> owner;
    const Ref<UIView> shade;

private:
    bool isOutside = false;
};

UIPresentationController::UIPresentationController(UIViewController& controller)
    : controller(&controller) {}

UIPresentationController::~UIPresentationController() = default;

void UIPresentationController::install(const Ref<UIView>& view) {
    container->addSubview(view);
}

void UIPresentationController::setDimming(double strength) {
    // `arrive` makes the container and `remove` takes it away, so this may be called only in
    // between.
    static_cast<Container&>(*container).shade->setAlpha(strength);
}

void UIPresentationController::layOutNow() {
    // `arrive` sets the flag after `install`, so a layout that comes earlier can't reach views
    // that don't exist yet.
    if (isInstalled) layOut(container->bounds(), isArrived);
}

bool UIPresentationController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape || hidesPresenter()) return false;
    // The key may still come from what lies below the topmost one.
    if (const auto above = presentedViewController()->presentedViewController())
        return above->presentationController()->keyPressed(key);
    // The key counts as used even if the screen refuses to close, and so goes no further.
    dismissByUser();
    return true;
}

// Arriving

void UIPresentationController::present(UIWindow& window, UIViewController& from, bool animated, Completion completion) {
    ScreenChange::whenOver(window, [self = Ref(this), screen = presentedViewController(), in = Ref(&window),
                                    caller = Ref(&from), animated, completion = std::move(completion)] {
        // There is one chain of screens. Whoever is no part of it presents in its name.
        const auto& root = in->rootViewController();
        // Checked here and not at the call, since the same screen may have been presented in the
        // meantime. Then nothing happens, and the completion isn't called.
        if (self->state == State::idle) self->arrive(*in, topmost(root ? root : caller), animated, completion);
    });
}

void UIPresentationController::arrive(UIWindow& window, const Ref<UIViewController>& presenter, bool animated,
                                      const Completion& completion) {
    const Ref<UIViewController> screen = presentedViewController();
    const auto change = ScreenChange::begin(window);
    MenuView::closeIn(window);
    state = State::arriving;
    // Noted before the new screen comes in; `leave` gives the keys back to this place.
    keysBelow = placeOfKeys(window);
    presenter->presented = screen;
    screen->presenter = presenter.get();

    container = make<Container>(window.bounds(), *this);
    // Views that the app has put beside its screens stay above them all.
    Ref<UIView> below = presenter->presenter ? presenter->presentation->container : presenter->view();
    // The container becomes a direct child of the window, so its neighbour must be one too.
    while (below->superview() && below->superview() != &window)
        below = below->superview();
    // What a screen has at the foot of the window is a part of it.
    const auto& parts = window.subviews();
    const auto foot = std::ranges::find(parts, window.keyboardArea().view());
    // Subviews run from back to front. If the foot comes after `below`, it lies over it, and the
    // container has to go above the foot instead.
    if (foot != parts.end() && std::ranges::find(parts, below) < foot) below = *foot;
    if (below->superview()) {
        window.insertSubviewAbove(container, *below);
    } else {
        window.addSubview(container);
    }
    MouseNotes::shared().screensDidChange();
    if (hidesPresenter()) presenter->beginAppearanceTransition(false, animated);
    screen->beginAppearanceTransition(true, animated);
    // Without animation, so that the views already stand where `move` sets out from and don't fly
    // in from an empty frame.
    UIView::performWithoutAnimation([&] {
        install(screen->view());
        isInstalled = true;
        layOutNow();
        container->layoutIfNeeded();
    });

    // The function holds the screens and the change until the movement is over. Screens below are
    // covered only then, because they can still be seen while the new one arrives.
    move(true, animated, [self = Ref(this), screen, presenter, change, completion] {
        self->state = State::shown;
        screen->endAppearanceTransition();
        if (self->hidesPresenter()) {
            presenter->endAppearanceTransition();
            self->coverScreensBelow();
        }
        change->end(completion);
    });
}

void UIPresentationController::move(bool isIn, bool animated, const Completion& completion) {
    // `layOut` reads this flag, so switching it and laying out inside an animation is the whole
    // movement.
    isArrived = isIn;
    const Ref<UIView> view = presentedViewController()->view();
    if (animated) {
        if (const auto special = animator(isIn)) {
            // An animator for arriving finds the view already in its final place. When leaving,
            // the layout is left as it is, so that the view doesn't jump away before the animator
            // starts.
            if (isIn) UIView::performWithoutAnimation([&] { layOutNow(); });
            const auto context = make<UIViewControllerContextTransitioning>(container, isIn ? nullptr : view,
                                                                            isIn ? view : nullptr, completion);
            return special->animateTransition(context);
        }
        return UIView::animate(duration, [&] { layOutNow(); }, [completion](bool) { completion(); });
    }
    UIView::performWithoutAnimation([&] {
        layOutNow();
        container->layoutIfNeeded();
    });
    completion();
}

// They stay in the window, since others may want to take pictures of them, but need not be painted.
void UIPresentationController::coverScreensBelow() {
    if (!container->superview()) return;
    for (const auto& view : container->superview()->subviews()) {
        // Subviews run from back to front, so whatever comes after the container lies above it and
        // stays visible.
        if (view == container) break;
        // Views that somebody else has hidden aren't noted, or uncovering would show them by
        // mistake.
        if (view->isHidden()) continue;
        view->setHidden(true);
        covered.push_back(view);
    }
}

void UIPresentationController::uncoverScreensBelow() {
    // The list is emptied first, so a second call changes nothing.
    for (const auto& view : std::exchange(covered, {}))
        view->setHidden(false);
}

// Leaving

void UIPresentationController::dismissByUser() {
    const Ref<UIViewController> screen = presentedViewController();
    if (state != State::shown || screen->isModalInPresentation) return;
    const auto asked = delegate.lock();
    if (asked && !asked->presentationControllerShouldDismiss(*this)) return;
    // Remembered until the end of `leave`, where the delegate hears only of closings that a person
    // has caused.
    isByUser = true;
    dismiss(true, {});
}

void UIPresentationController::dismiss(bool animated, Completion completion) {
    // Stored before the checks, so a call that comes while the screen is already leaving still has
    // its completion run at the end.
    if (completion) completions.push_back(std::move(completion));
    const Ref<UIWindow> window(container->window());
    if (state == State::leaving || !window) return;
    ScreenChange::whenOver(*window, [self = Ref(this), animated] {
        if (self->state == State::shown) self->leave(animated);
    });
}

void UIPresentationController::leave(bool animated) {
    const Ref<UIViewController> screen = presentedViewController(), presenter(screen->presenter);
    const auto change = ScreenChange::begin(*container->window());
    std::vector<Ref<UIViewController>> leaving;
    // Whatever was presented on top leaves too. In a chain of A, B and C, dismissing B collects B
    // and C, and A comes back.
    for (Ref<UIViewController> each = screen; each; each = each->presented)
        leaving.push_back(each);
    for (const auto& each : leaving) {
        each->presentation->state = State::leaving;
        // Done before anything moves, since the screens below come into sight during the movement.
        each->presentation->uncoverScreensBelow();
        each->beginAppearanceTransition(false, animated);
    }
    if (hidesPresenter()) presenter->beginAppearanceTransition(true, animated);

    // All go together; the last to arrive at its end finishes.
    const auto rest = std::make_shared<std::size_t>(leaving.size());
    const auto finish = [self = Ref(this), leaving, presenter, change, rest] {
        // The copies of this function share one count. With two screens leaving, the first call
        // brings it to 1 and returns, and the second brings it to 0 and finishes for both.
        if (--*rest > 0) return;
        std::vector<Completion> told;
        for (const auto& each : leaving) {
            each->presentation->remove();
            auto& more = each->presentation->completions;
            told.insert(told.end(), more.begin(), more.end());
            // Emptied once collected, so that a later presentation of the same screen doesn't run
            // them again.
            more.clear();
        }
        presenter->endAppearanceTransition();
        for (const auto& each : leaving)
            each->endAppearanceTransition();
        change->end([&] {
            returnKeysTo(self->keysBelow);
            const auto hears = self->delegate.lock();
            if (std::exchange(self->isByUser, false) && hears) hears->presentationControllerDidDismiss(*self);
            // They run after all screens are removed and idle, so a completion finds the chain in
            // order and may present again.
            for (const Completion& completion : told)
                completion();
        });
    };
    // Without animation `move` calls `finish` before it returns, which is why the count was set in
    // full beforehand.
    for (const auto& each : leaving)
        each->presentation->move(false, animated, finish);
}

void UIPresentationController::remove() {
    const Ref<UIViewController> screen = presentedViewController();
    state = State::idle;
    // Cleared before the views go, so that a layout caused by their removal does nothing.
    isInstalled = false;
    // This link has to go first, as it is reached through the one cleared next.
    screen->presenter->presented = nullptr;
    screen->presenter = nullptr;
    screen->view()->removeFromSuperview();
    std::exchange(container, nullptr)->removeFromSuperview();
    MouseNotes::shared().screensDidChange();
}
