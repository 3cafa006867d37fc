#include "platform/ui/UIContextMenuInteraction.h"

#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

namespace {

// It was pressed until now.
void settle(CALayer& layer) {
    layer.removeAllAnimations();
    for (const Ref<CALayer>& each : layer.sublayers())
        settle(*each);
}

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
    if (preview && preview->isRaised) settle(*preview->view->layer());
    const Ref<UIView> picture = preview ? floating(*preview, *on->window()) : nullptr;
    const bool isRaised = picture && preview->isRaised;
    CGRect about(location, {});
    if (isRaised) {
        // In the middle below it.
        const double height = picture->bounds().height() * MenuView::raisedScale + 2 * MenuView::gapBelowRaised;
        const CGPoint middle = picture->center();
        about = on->window()->convertTo(
            on.get(), CGRect(middle.x - MenuView::width / 2, middle.y - height / 2, MenuView::width, height));
    }
    const auto opened = MenuView::open(menu, *on, about, end);
    if (!opened) end();
    if (picture && opened) opened->showPreview(picture, isRaised);
    return true;
}
