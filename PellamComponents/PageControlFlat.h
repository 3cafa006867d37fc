#pragma once

#include "platform/ui/UIView.h"

class UIScrollView;

// A dot for each page. That of the present one is longer, and passes into its neighbour while a finger drags the pages.
class PageControlFlat final : public UIView {
public:
    using UIView::UIView;

    int numberOfPages() const { return int(dots.size()); }
    int currentPage() const { return current; }

    // Once, when the view has its size: without enough room there are no dots. If the others have no colour of their
    // own, all have the same.
    void createView(int numberOfPages, int currentPage, const UIColor& currentColor,
                    const std::optional<UIColor>& disableColor);
    // Follows the pages.
    void scrollViewDidScroll(const UIScrollView& pages);

    void layoutSubviews() override { place(); }

private:
    void place();

    std::vector<Ref<UIView>> dots;
    int current = 0;
    // 1.5 is half way from the second page to the third.
    double position = 0;
    UIColor currentColor;
    std::optional<UIColor> disableColor;
};
