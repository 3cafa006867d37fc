#pragma once

#include "PellamComponents/PassThroughView.h"
#include "platform/ui/UIGestureRecognizer.h"

class FontSizeView;
class UILongPressGestureRecognizer;

// The left edge of the page. Its panel looks out halfway, and comes in as long as a hand is at it.
class EditorSidebarView final : public PassThroughView, public UIGestureRecognizerDelegate {
public:
    using PassThroughView::PassThroughView;

    // Where there is room beside the page, the panel is always whole.
    bool isWhole = false;
    // In place of the one before.
    void setSidebarView(const Ref<FontSizeView>& view);

    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }

private:
    void pressed(UILongPressGestureRecognizer& press);
    void expand() { move(true); }
    void collapse() { move(false); }
    void move(bool isActive);

    Weak<FontSizeView> sidebarView;
};
