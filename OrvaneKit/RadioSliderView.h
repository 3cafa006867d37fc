#pragma once

#include "platform/ui/UICollectionView.h"

class RollingNumberView;

// A dial in a row: ticks run under a mark, and the value there stands above them. It goes in steps of five.
class RadioSliderView final : public UIView, public UICollectionViewDelegate, public UICollectionViewDataSource {
public:
    // Where the dial stands at first.
    enum class InitialPosition { min, mid, max };

    explicit RadioSliderView(const CGRect& frame = {});
    ~RadioSliderView() override;

    // A tick for each whole number of the range.
    void setIntervalRange(int lower, int upper);
    void setInitialPosition(InitialPosition position);
    void setInitialValue(int value);
    void setTextFont(const UIFont& font);
    void setTextColor(const UIColor& color);

    std::function<void(double value)> onValueChange;

    void layoutSubviews() override;

private:
    class Tick;

    int numberOfItems(UICollectionView&, int) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    void scrollViewDidScroll(UIScrollView&) override;
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override;

    int middle() const { return numberOfTicks / 2; }
    // The scroll offset that brings a tick under the mark.
    double offsetOf(int item) const;
    void scrollToInitialPosition();
    void highlightNearest();
    void readValue();

    const Ref<UICollectionView> ticks;
    const Ref<UIView> mark;
    const Ref<RollingNumberView> number;
    int lower = 0, upper = 100;
    int numberOfTicks = 21;
    InitialPosition start = InitialPosition::max;
    std::optional<int> startValue;
    CGSize placedFor;
    std::optional<IndexPath> highlighted;
    double latest = -1;
};
