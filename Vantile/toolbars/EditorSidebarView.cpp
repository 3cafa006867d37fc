#include "Vantile/toolbars/EditorSidebarView.h"

#include "Vantile/toolbars/FontSizeView.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

void EditorSidebarView::setSidebarView(const Ref<FontSizeView>& view) {
    if (const auto former = sidebarView.lock()) former->removeFromSuperview();
    sidebarView = view;
    if (!view) return;
    for (const Ref<UIGestureRecognizer>& gesture :
         std::vector<Ref<UIGestureRecognizer>>{make<UITapGestureRecognizer>(this, &EditorSidebarView::handleGesture),
                                               make<UIPanGestureRecognizer>(this, &EditorSidebarView::handleGesture)}) {
        gesture->delegate = this;
        view->addGestureRecognizer(gesture);
    }
    view->setAutoresizingMask(UIViewAutoresizing::flexibleTopMargin | UIViewAutoresizing::flexibleBottomMargin);
    addSubview(view);
    collapse();
}

void EditorSidebarView::handleGesture(UIGestureRecognizer& gesture) {
    using State = UIGestureRecognizer::State;
    if (gesture.state() == State::began) {
        expand();
    } else if (gesture.state() > State::changed) {
        collapse();
    }
}

void EditorSidebarView::move(bool isActive) {
    const auto view = sidebarView.lock();
    if (!view) return;
    view->sidebarIsActive = isActive;
    UIView::animate(0.25, [&] { view->setCenter({isActive ? bounds().midX() : 0, bounds().midY()}); });
}
