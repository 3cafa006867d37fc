#pragma once

#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/WheelTarget.h"

#include <functional>
#include <map>

class FocusRing;
class UILabel;

// A wheel of texts. The one that rests in the middle is chosen.
class PickerColumn : public UIScrollView, public UIScrollViewDelegate, public WheelTarget {
public:
    // The view goes before the title.
    struct Row {
        NSAttributedString title = {};
        Ref<UIView> view = nullptr;
    };
    // May use a view again that has left sight.
    using RowMaker = std::function<Row(int row, const Ref<UIView>& reusable)>;

    PickerColumn();
    ~PickerColumn() override;

    // Told when a person has turned the wheel and it rests on another row.
    std::function<void()> onChange;

    void setRows(int count, double height, RowMaker makeRow);
    double rowHeight() const { return height; }
    int numberOfRows() const { return count; }
    int selectedRow() const { return selected; }
    void selectRow(int row, bool animated);

    void layoutSubviews() override;
    bool canBecomeFirstResponder() const override { return true; }
    bool becomeFirstResponder() override;
    bool resignFirstResponder() override;
    bool keyPressed(const UIKey& key) override;
    // The next key or notch may come while it still turns.
    void goOn(int rows) override { turnTo(wanted + rows); }

private:
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override;
    void scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(UIScrollView&) override { settle(); }
    void scrollViewDidEndScrollingAnimation(UIScrollView&) override { settle(); }

    double offsetOf(int row) const;
    int rowAt(double offset) const;
    void turnTo(int row);
    void settle();

    Ref<UIView> makeView(int row);

    RowMaker makeRow;
    double height = 1;
    int count = 0;
    int selected = 0;
    // Where it turns to.
    int wanted = 0;
    // The rows in sight.
    std::map<int, Ref<UIView>> views;
    // Whether the rows bring views, of which one that is out of sight may serve again.
    bool hasOwnViews = false;
    Ref<UIView> reusable;
    std::unique_ptr<FocusRing> focusRing;
};
