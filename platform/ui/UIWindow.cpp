#include "platform/ui/UIWindow.h"

#include "platform/foundation/HeldKey.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/UndoManager.h"
#include "platform/ui/KeyboardArea.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/ScreenChange.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIPresentationController.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UIViewController.h"

#include <algorithm>
#include <ranges>

namespace {

Weak<UIWindow> keyWindow;

// A held key goes on moving things. What opens, closes, adds or deletes is done once.
bool isForOnce(const UIKey& key) {
    using enum UIKey::Code;
    if (key.code != character)
        return key.code == enter || key.code == escape || key.code == menu || key.code == backspace ||
               key.code == deleteForward;
    return key.control ? !key.isShortcut(u'z') && !key.isShortcut(u'y') : key.characters == QLatin1String(" ");
}

// Space also presses buttons.
bool isLetter(const UIKey& key) {
    return key.code == UIKey::Code::character && !key.control && !key.alt && key.characters != QLatin1String(" ");
}

// What stands in the window by itself, such as a toast.
bool liesAbove(const UIView& view, const UIView& screen) {
    for (const auto& part : view.window()->subviews() | std::views::reverse) {
        if (screen.isDescendantOf(*part)) return false;
        if (view.isDescendantOf(*part)) return true;
    }
    return false;
}

// A screen that makes way for the next has had its key already.
Ref<UIResponder> unlessLeaving(const Ref<UIResponder>& focused) {
    for (const UIResponder* above = focused.get(); above; above = above->nextResponder()) {
        const auto* screen = dynamic_cast<const UIViewController*>(above);
        const auto* stack = screen ? dynamic_cast<const UINavigationController*>(screen->parent()) : nullptr;
        if (stack && stack->topViewController().get() != screen) return stack->topViewController();
    }
    return focused;
}

// A button may hide once it has begun something. A hidden field may only stand for letters that are seen elsewhere.
bool isHiddenControl(const Ref<UIResponder>& focused) {
    const UIView* view = dynamic_cast<const UIView*>(focused.get());
    if (!view || focused->textInput()) return false;
    while (view && !view->isHidden())
        view = view->superview();
    return view;
}

} // namespace

UIWindow::UIWindow()
    : UIView(UIScreen::main().bounds())
    , keyboard(std::make_unique<KeyboardArea>(*this)) {
    keyWindow = Weak<UIWindow>(this);
    enterWindow(this);
    setClipsToBounds(true);
}

UIWindow::~UIWindow() {
    const auto below = subviews();
    for (const auto& child : below)
        child->removeFromSuperview();
}

Ref<UIWindow> UIWindow::key() {
    return keyWindow.lock();
}

void UIWindow::setRootViewController(const Ref<UIViewController>& controller) {
    if (root == controller) return;
    // It lives until what it presents has gone, which may have to wait for a change under way.
    if (root && root->presentedViewController()) root->dismiss(false, [leaving = root] {});
    if (root && root->isViewLoaded()) root->view()->removeFromSuperview();
    root = controller;
    if (!root) return;
    root->view()->setFrame(bounds());
    root->view()->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    insertSubview(root->view(), 0);
}

void UIWindow::endEditing(const UIView& within) {
    const Ref<UIResponder> editing = firstResponder();
    for (const UIResponder* each = editing.get(); each; each = each->nextResponder()) {
        // A controller goes with its view.
        if (each != &within && each != within.controller) continue;
        editing->resignFirstResponder();
        return;
    }
}

void UIWindow::sendTouches(const std::vector<TouchStep>& steps, double time) {
    const MainLoop::Turn turn;
    if (!steps.empty() && steps.front().phase == UITouch::Phase::began) {
        endKeyboardFocus(*this);
        pressed = steps.front().location;
    }
    dispatcher.send(steps, time);
}

bool UIWindow::keyPressed(const UIKey& key) {
    if (key.code == UIKey::Code::tab && !key.control && !key.alt) return moveKeyboardFocus(*this, key.shift);
    if (key.code == UIKey::Code::menu) {
        const Ref<UIView> focused = as<UIView>(firstResponder()),
                          screen = foremostScreen() ? foremostScreen()->view() : nullptr;
        const Ref<UIView> about = focused ? focused : screen;
        return about && openMenuAt(about->convertTo(this, {about->bounds().midX(), about->bounds().midY()}));
    }
    return UIView::keyPressed(key);
}

void UIWindow::cancelTouches() {
    const auto& touches = dispatcher.touches();
    const Ref<UndoManager> history = touches.empty() ? nullptr : touches.front()->view()->undoManager();
    if (!history) return dispatcher.cancelTouches();
    // What a gesture has changed by now would become a step when it ends.
    history->runWithoutStep([this] { dispatcher.cancelTouches(); });
}

bool UIWindow::isDragging() const {
    return std::ranges::any_of(dispatcher.touches(), [](const Ref<UITouch>& touch) {
        return !touch->isWheel() && touch->locationIn(nullptr) != touch->startInWindow();
    });
}

// Whoever knows the way types or pastes a name, or goes to a button, while the screen for that is still coming. Nothing
// there hears it yet, so it waits, and so does what follows. Any other key may only have been pressed twice.
bool UIWindow::keepForNextScreen(const UIKey& key) {
    const bool isTab = key.code == UIKey::Code::tab && !key.control && !key.alt;
    const bool isText = isLetter(key) || key.isShortcut(u'v');
    if (!ScreenChange::isUnderWay(*this) || keyCatcher.lock() || HeldKey::isRepeating) return false;
    if (keysAhead.empty() && !isTab && (!isText || textInput())) return false;
    keysAhead.push_back(key);
    if (keysAhead.size() > 1) return true;
    ScreenChange::whenOver(*this, weakly(this, [](UIWindow& self) {
        for (const UIKey& each : std::exchange(self.keysAhead, {})) {
            // The screen has come by itself, and the words were for another one.
            if (isLetter(each) && !self.textInput()) return;
            self.sendKey(each);
        }
    }));
    return true;
}

bool UIWindow::sendKey(const UIKey& key) {
    const MainLoop::Turn turn;
    if (key.code == UIKey::Code::escape && dispatcher.isHolding()) return cancelTouches(), true;
    if (keepForNextScreen(key)) return true;
    // The Tab key goes on from there, any other is for the screen.
    if (key.code != UIKey::Code::tab && isHiddenControl(firstResponder())) firstResponder()->resignFirstResponder();
    const auto responder = keyTarget();
    UITextInput* text = textInput();
    if (!HeldKey::isRepeating) {
        keyedIn = Weak<UIResponder>(firstResponder());
    } else if (isForOnce(key) && !(text && keyedIn.lock() == firstResponder())) {
        return true;
    }
    if (text && key.code == UIKey::Code::character && !key.control && !key.alt && !key.characters.isEmpty()) {
        text->insertText(key.characters);
        return true;
    }
    const bool isSpace = key.code == UIKey::Code::character && key.characters == QLatin1String(" ");
    const bool isArrow = key.code == UIKey::Code::left || key.code == UIKey::Code::right ||
                         key.code == UIKey::Code::up || key.code == UIKey::Code::down;
    if (key.code != UIKey::Code::tab)
        expectOpening(*this, key.code == UIKey::Code::enter || isSpace,
                      isArrow || (key.code == UIKey::Code::character && !isSpace));
    const Ref<UIResponder> menu = keyCatcher.lock();
    const bool isTaken = responder ? responder->keyPressed(key) : keyPressed(key);
    const Ref<MenuView> opened = as<MenuView>(keyCatcher.lock());
    if (opened && opened != menu) opened->markFirst();
    const bool isPlain = !key.control && !key.alt && !key.shift;
    return isTaken || (isArrow && isPlain && !text && enterExpected(*this));
}

bool UIWindow::programMayEnd() const {
    std::vector<Ref<UIViewController>> screens;
    for (Ref<UIViewController> screen = root; screen; screen = screen->presentedViewController())
        screens.push_back(screen);
    return std::ranges::all_of(screens | std::views::reverse,
                               [](const Ref<UIViewController>& screen) { return screen->programMayEnd(); });
}

Ref<UIViewController> UIWindow::foremostScreen() const {
    Ref<UIViewController> screen = root;
    while (screen && screen->presentedViewController())
        screen = screen->presentedViewController();
    return screen;
}

Ref<UIViewController> UIWindow::foremostPage() const {
    const Ref<UIViewController> screen = foremostScreen();
    const auto stack = as<UINavigationController>(screen);
    return stack && stack->topViewController() ? stack->topViewController() : screen;
}

Ref<UIResponder> UIWindow::keyTarget() const {
    if (auto menu = keyCatcher.lock()) return menu;
    const Ref<UIViewController> screen = foremostScreen(), page = foremostPage();
    const Ref<UIResponder> focused = firstResponder();
    if (!focused) return page;
    const Ref<UIView> view = as<UIView>(focused);
    if (view && screen && liesAbove(*view, *screen->view())) return focused;
    // A screen that is out of reach behind another hears nothing.
    for (Ref<UIViewController> each = screen; each && each->presentingViewController();
         each = each->presentingViewController()) {
        const auto& presentation = each->presentationController();
        for (const UIResponder* above = focused.get(); above; above = above->nextResponder()) {
            if (above == presentation->containerView().get()) return unlessLeaving(focused);
        }
        if (presentation->isModal()) return page;
    }
    return unlessLeaving(focused);
}

UITextInput* UIWindow::textInput() {
    const auto responder = keyTarget();
    return responder && responder.get() != this ? responder->textInput() : nullptr;
}

bool UIWindow::openMenuAt(CGPoint place) {
    const MainLoop::Turn turn;
    for (Ref<UIView> view = hitTest(place); view; view = view->superview()) {
        if (view->openMenu(view->convertFrom(this, place))) return true;
    }
    return false;
}

// Two steps, since the undo step of the turn closes first.
void UIWindow::scheduleLayout() {
    if (std::exchange(isLayoutScheduled, true)) return;
    MainLoop::atEndOfTurn(weakly(this, [](UIWindow& window) {
        MainLoop::atEndOfTurn(weakly(&window, [](UIWindow& self) {
            self.isLayoutScheduled = false;
            self.layoutIfNeeded();
        }));
    }));
}
