#include "platform/ui/UIContextMenuInteraction.h"

#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

namespace {

// What stands on the screen stays there, and a picture of it floats.
Ref<UIView> floating(const UITargetedPreview& preview, const UIView& window) {
    const CGRect& bounds = preview.view->bounds();
    const auto view = make<UIView>(CGRect({}, bounds.size));
    view->setUserInteractionEnabled(false);
    view->setBackgroundColor(preview.backgroundColor);
    const Ref<UIView> content = preview.view->window() ? preview.view->snapshotView() : preview.view;
    content->setCenter({bounds.width() / 2, bounds.height() / 2});
    view->addSubview(content);
    if (preview.visiblePath) {
        const auto shape = make<CAShapeLayer>();
        shape->setPath(preview.visiblePath);
        view->layer()->setMask(shape);
    }
    view->setCenter(preview.container->convertTo(&window, preview.center));
    return view;
}

} // namespace

UIContextMenuInteraction::UIContextMenuInteraction(const Weak<UIContextMenuInteractionDelegate>& delegate)
    : delegate(delegate)
    , hold(make<UILongPressGestureRecognizer>(this, &UIContextMenuInteraction::held)) {
    hold->delegate = this;
}

void UIContextMenuInteraction::willMoveToView(UIView*) {
    if (view()) view()->removeGestureRecognizer(hold);
}

void UIContextMenuInteraction::didMoveToView(UIView* view) {
    if (view) view->addGestureRecognizer(hold);
}

bool UIContextMenuInteraction::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    found = configurationAt(recognizer.locationIn(view()));
    return found != nullptr;
}

void UIContextMenuInteraction::held(UILongPressGestureRecognizer& recognizer) {
    if (recognizer.state() == UIGestureRecognizer::State::began)
        open(std::exchange(found, nullptr), recognizer.locationIn(view()));
}

bool UIContextMenuInteraction::openMenu(CGPoint location) {
    return open(configurationAt(location), location);
}

Ref<UIContextMenuConfiguration> UIContextMenuInteraction::configurationAt(CGPoint location) {
    const auto asked = delegate.lock();
    return asked && view() ? asked->configurationForMenu(*this, location) : nullptr;
}

bool UIContextMenuInteraction::open(const Ref<UIContextMenuConfiguration>& configuration, CGPoint location) {
    const auto asked = delegate.lock();
    const Ref<UIView> on(view());
    if (!asked || !on || !on->window()) return false;
    const auto menu = configuration && configuration->makeMenu ? configuration->makeMenu() : nullptr;
    if (!menu) return false;
    on->window()->cancelTouches();
    const auto preview = asked->previewForHighlightingMenu(*this, *configuration);
    asked->willDisplayMenu(*this, *configuration);
    auto end = weakly(this, [configuration](UIContextMenuInteraction& self) {
        const auto told = self.delegate.lock();
        if (!told) return;
        told->previewForDismissingMenu(self, *configuration);
        told->willEndMenu(self, *configuration);
    });
    const auto opened = MenuView::open(menu, *on, CGRect(location, {}), end);
    if (!opened) end();
    if (preview && opened) opened->showPreview(floating(*preview, *on->window()));
    return true;
}
