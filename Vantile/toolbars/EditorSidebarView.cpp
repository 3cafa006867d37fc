#include "Vantile/toolbars/EditorSidebarView.h"

#include "Vantile/toolbars/FontSizeView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"

void EditorSidebarView::setSidebarView(const Ref<FontSizeView>& view) {
    if (const auto former = sidebarView.lock()) former->removeFromSuperview();
    sidebarView = view;
    if (!view) return;
    const auto press = make<UILongPressGestureRecognizer>(this, &EditorSidebarView::pressed);
    press->minimumPressDuration = 0;
    press->cancelsTouchesInView = false;
    press->delegate = this;
    view->addGestureRecognizer(press);
    view->setAutoresizingMask(UIViewAutoresizing::flexibleTopMargin | UIViewAutoresizing::flexibleBottomMargin);
    addSubview(view);
    collapse();
}

void EditorSidebarView::pressed(UILongPressGestureRecognizer& press) {
    using State = UIGestureRecognizer::State;
    if (press.state() == State::began) {
        expand();
    } else if (press.state() > State::changed) {
        collapse();
    }
}

void EditorSidebarView::move(bool isActive) {
    const auto view = sidebarView.lock();
    if (!view) return;
    view->sidebarIsActive = isActive;
    UIView::animate(0.25, [&] { view->setCenter({isActive || isWhole ? bounds().midX() : 0, bounds().midY()}); });
}
