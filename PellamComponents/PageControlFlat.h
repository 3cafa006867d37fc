#pragma once

#include "platform/ui/UIControl.h"

class UIScrollView;

// A dot for each page. That of the present one is longer, and passes into its neighbour while a finger drags the pages.
// A tap beside it, or an arrow key, goes on or back by one page and tells so.
class PageControlFlat final : public UIControl {
public:
    using UIControl::UIControl;

    int numberOfPages() const { return int(dots.size()); }
    int currentPage() const { return current; }

    // Once, when the view has its size: without enough room there are no dots. If the others have no colour of their
    // own, all have the same.
    void createView(int numberOfPages, int currentPage, const UIColor& currentColor,
                    const std::optional<UIColor>& disableColor);
    // Follows the pages.
    void scrollViewDidScroll(const UIScrollView& pages);

    void layoutSubviews() override { place(); }
    bool keyPressed(const UIKey& key) override;

protected:
    void endTracking(const UITouch* touch) override;

private:
    void place();
    void turnTo(int page);

    std::vector<Ref<UIView>> dots;
    int current = 0;
    // 1.5 is half way from the second page to the third.
    double position = 0;
    // The pages move the dots once they have got there.
    bool followsPages = false;
    UIColor currentColor;
    std::optional<UIColor> disableColor;
};

// Calls back with the page that a person has chosen by the dots.
void onChange(PageControlFlat& dots, std::function<void(int page)> callback);
