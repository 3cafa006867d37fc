#include "platform/ui/PickerColumn.h"

#include "platform/ui/FocusRing.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double textSize = 17;
// Of the strength of a text, for each row between it and the middle.
constexpr double fading = 0.25;

} // namespace

PickerColumn::PickerColumn() {
    delegate = this;
    decelerationRate = DecelerationRate::fast;
    showsVerticalScrollIndicator = false;
    alwaysBounceVertical = true;
    setAdjustsInsetForSafeArea(false);
    const auto tap = make<UITapGestureRecognizer>();
    tap->addAction(weakly(this, [](PickerColumn& self, UIGestureRecognizer& recognizer) {
        self.turnTo(int(std::floor(recognizer.locationIn(&self).y / self.height)));
    }));
    addGestureRecognizer(tap);
}

PickerColumn::~PickerColumn() = default;

void PickerColumn::setRows(int rows, double rowHeight, RowMaker maker) {
    count = rows;
    height = std::max(rowHeight, 1.0);
    makeRow = std::move(maker);
    for (const auto& [row, view] : views)
        view->removeFromSuperview();
    views.clear();
    reusable = nullptr;
    setContentSize({bounds().width(), count * height});
    selectRow(selected, false);
    setNeedsLayout();
}

double PickerColumn::offsetOf(int row) const {
    return row * height - contentInset().top;
}

int PickerColumn::rowAt(double offset) const {
    return std::clamp(int(std::round((offset + contentInset().top) / height)), 0, std::max(count - 1, 0));
}

void PickerColumn::selectRow(int row, bool animated) {
    selected = wanted = std::clamp(row, 0, std::max(count - 1, 0));
    setContentOffset({0, offsetOf(selected)}, animated);
}

void PickerColumn::turnTo(int row) {
    wanted = std::clamp(row, 0, std::max(count - 1, 0));
    setContentOffset({0, offsetOf(wanted)}, true);
}

void PickerColumn::settle() {
    const int row = rowAt(contentOffset().y);
    if (isTracking() || row == selected) return;
    selected = row;
    if (onChange) onChange();
}

void PickerColumn::scrollViewWillEndDragging(UIScrollView&, CGPoint, CGPoint& target) {
    wanted = rowAt(target.y);
    target.y = offsetOf(wanted);
}

void PickerColumn::scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) {
    if (!willDecelerate) settle();
}

Ref<UIView> PickerColumn::makeView(int row) {
    const Row content = makeRow(row, std::exchange(reusable, nullptr));
    hasOwnViews = content.view != nullptr;
    if (hasOwnViews) return content.view;
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(textSize).withMonospacedDigits());
    label->setTextAlignment(NSTextAlignment::center);
    label->setAttributedText(content.title);
    return label;
}

void PickerColumn::layoutSubviews() {
    const CGRect& own = bounds();
    const double margin = std::max((own.height() - height) / 2, 0.0);
    if (contentInset().top != margin) {
        setContentInset({margin, 0, margin, 0});
        setContentOffset({0, offsetOf(selected)});
    }
    const int first = std::max(int(std::floor(own.minY() / height)), 0);
    const int last = std::min(int(std::ceil(own.maxY() / height)), count) - 1;
    std::erase_if(views, [&](const auto& entry) {
        const bool isAway = entry.first < first || entry.first > last;
        if (isAway) entry.second->removeFromSuperview();
        if (isAway && hasOwnViews) reusable = entry.second;
        return isAway;
    });
    for (int row = first; row <= last; ++row) {
        Ref<UIView>& view = views[row];
        if (!view) addSubview(view = makeView(row));
        view->setFrame({0, row * height, own.width(), height});
        const double distance = std::abs(view->frame().midY() - own.midY()) / height;
        if (auto* label = dynamic_cast<UILabel*>(view.get()))
            label->setTextColor(UIColor::named(distance < 0.5 ? u"label"_s : u"systemGray"_s));
        view->setAlpha(std::max(1 - fading * distance, 0.0));
    }
}

bool PickerColumn::becomeFirstResponder() {
    if (!UIScrollView::becomeFirstResponder()) return false;
    constexpr double radius = 10;
    if (!focusRing) focusRing = std::make_unique<FocusRing>(*this, radius);
    return true;
}

bool PickerColumn::resignFirstResponder() {
    if (!UIScrollView::resignFirstResponder()) return false;
    focusRing = nullptr;
    return true;
}

bool PickerColumn::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    const int step = key.code == Code::up         ? -1
                     : key.code == Code::down     ? 1
                     : key.code == Code::pageUp   ? -5
                     : key.code == Code::pageDown ? 5
                     : key.code == Code::home     ? -count
                     : key.code == Code::end      ? count
                                                  : 0;
    if (step == 0 || !isFirstResponder()) return UIScrollView::keyPressed(key);
    goOn(step);
    return true;
}
