#pragma once

#include "platform/ui/UIScrollView.h"

#include <functional>
#include <map>

class FocusRing;
class UILabel;

// A wheel of texts. The one that rests in the middle is chosen.
class PickerColumn : public UIScrollView, public UIScrollViewDelegate {
public:
    static constexpr double rowHeight = 34;

    PickerColumn();
    ~PickerColumn() override;

    // Told when a person has turned the wheel and it rests on another row.
    std::function<void()> onChange;

    void setRows(int count, std::function<QString(int row)> title);
    int numberOfRows() const { return count; }
    int selectedRow() const { return selected; }
    void selectRow(int row, bool animated);

    void layoutSubviews() override;
    bool canBecomeFirstResponder() const override { return true; }
    bool becomeFirstResponder() override;
    bool resignFirstResponder() override;
    bool keyPressed(const UIKey& key) override;

private:
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override;
    void scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(UIScrollView&) override { settle(); }
    void scrollViewDidEndScrollingAnimation(UIScrollView&) override { settle(); }

    double offsetOf(int row) const;
    int rowAt(double offset) const;
    void turnTo(int row);
    void settle();

    std::function<QString(int)> title;
    int count = 0;
    int selected = 0;
    // Those in sight.
    std::map<int, Ref<UILabel>> labels;
    std::unique_ptr<FocusRing> focusRing;
};
