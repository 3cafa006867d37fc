/*
 * Sets one PickerColumn for each component side by side, with a band across the middle row, and
 * passes their questions on to the delegate. The delegate is held weakly, so each use locks it
 * first and does without it if it is gone. `reloadAllComponents` keeps `columns` and `widths`
 * equally long, which the layout relies on.
 */
#include "platform/ui/UIPickerView.h"

#include "platform/ui/PickerColumn.h"

#include <numeric>

namespace {

constexpr double height = 216, bandRadius = 10;

} // namespace

UIPickerView::UIPickerView(const CGRect& frame)
    : UIView(frame)
    , band(make<UIView>()) {
    band->setBackgroundColor(UIColor::gray(1, 0.08));
    band->layer()->setCornerRadius(bandRadius);
    band->setUserInteractionEnabled(false);
    addSubview(band);
}

void UIPickerView::reloadAllComponents() {
    const auto told = delegate.lock();
    const int count = told ? told->numberOfComponents(*this) : 0;
    // Only surplus columns go; the others are kept and filled again. Without a delegate the count
    // is 0 and all of them go.
    while (int(columns.size()) > count) {
        columns.back()->removeFromSuperview();
        columns.pop_back();
    }
    widths.clear();
    for (int i = 0; i < count; ++i) {
        if (i == int(columns.size())) {
            const auto column = make<PickerColumn>();
            // The index stays right for the life of the column, since columns are added and
            // removed only at the end.
            column->onChange = weakly(this, [i](UIPickerView& self) {
                if (const auto delegate = self.delegate.lock()) delegate->didSelectRow(self, self.selectedRow(i), i);
            });
            columns.push_back(column);
            addSubview(column);
        }
        widths.push_back(told->widthForComponent(*this, i));
        reloadComponent(i);
    }
    setNeedsLayout();
}

void UIPickerView::reloadComponent(int component) {
    const auto told = delegate.lock();
    if (!told || component < 0 || component >= int(columns.size())) return;
    // Holds the picker weakly, because the picker owns the column that gets this function. Once
    // picker or delegate is gone, rows come out empty.
    const auto content = [picker = Weak<UIPickerView>(this), component](int row, const Ref<UIView>& reusable) {
        const auto self = picker.lock();
        const auto asked = self ? self->delegate.lock() : nullptr;
        if (!asked) return PickerColumn::Row();
        if (const auto view = asked->viewForRow(*self, row, component, reusable))
            return PickerColumn::Row{.view = view};
        if (const auto title = asked->attributedTitleForRow(*self, row, component))
            return PickerColumn::Row{.title = *title};
        return PickerColumn::Row{.title = NSAttributedString(asked->titleForRow(*self, row, component))};
    };
    columns[std::size_t(component)]->setRows(told->numberOfRows(*this, component),
                                             told->rowHeightForComponent(*this, component), content);
}

int UIPickerView::selectedRow(int component) const {
    return component >= 0 && component < int(columns.size()) ? columns[std::size_t(component)]->selectedRow() : -1;
}

void UIPickerView::selectRow(int row, int component, bool animated) {
    if (component >= 0 && component < int(columns.size())) columns[std::size_t(component)]->selectRow(row, animated);
}

CGSize UIPickerView::intrinsicContentSize() const {
    return {noIntrinsicMetric, height};
}

CGSize UIPickerView::sizeThatFits(CGSize size) const {
    return {size.width, height};
}

void UIPickerView::layoutSubviews() {
    const CGRect& own = bounds();
    double rowHeight = 0;
    for (const auto& column : columns)
        rowHeight = std::max(rowHeight, column->rowHeight());
    band->setFrame({own.minX(), own.midY() - rowHeight / 2, own.width(), rowHeight});
    // Widths are shares. In 300 points, shares of 1 and 2 give a unit of 100 and columns of 100
    // and 200. The tiny lower bound prevents a division by zero.
    const double unit = own.width() / std::max(std::accumulate(widths.begin(), widths.end(), 0.0), 1e-9);
    double left = own.minX();
    for (std::size_t i = 0; i < columns.size(); ++i) {
        columns[i]->setFrame({left, own.minY(), widths[i] * unit, own.height()});
        left += widths[i] * unit;
    }
}
