#include "platform/ui/SectionIndexView.h"

#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UILabel.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double lineHeight = 15, margin = 4;

} // namespace

SectionIndexView::SectionIndexView(std::function<void(int)> chosen)
    : chosen(std::move(chosen)) {
    layer()->setCornerRadius(width / 2);
    // Above all cells.
    layer()->setZPosition(2);
}

void SectionIndexView::setTitles(const QStringList& titles) {
    if (all == titles) return;
    all = titles;
    setNeedsLayout();
}

void SectionIndexView::setColor(const std::optional<UIColor>& next) {
    color = next;
    showColors();
}

void SectionIndexView::setBackgrounds(const UIColor& atRest, const std::optional<UIColor>& whileTracking) {
    resting = atRest;
    tracking = whileTracking;
    showColors();
}

void SectionIndexView::tintColorDidChange() {
    showColors();
}

void SectionIndexView::showColors() {
    setBackgroundColor(latest ? tracking.value_or(UIColor::gray(1, 0.08)) : resting);
    for (const auto& line : subviews())
        static_cast<UILabel&>(*line).setTextColor(color.value_or(tintColor()));
}

// Where there is no room for all, dots stand for the titles between.
void SectionIndexView::layoutSubviews() {
    const int count = int(all.size());
    const int room = std::max(int((bounds().height() - 2 * margin) / lineHeight), 1);
    const bool isFull = count > room;
    // The first and the last line are titles.
    const int lines = !isFull ? count : room % 2 ? room : std::max(room - 1, 1);
    while (int(subviews().size()) > lines)
        subviews().back()->removeFromSuperview();
    while (int(subviews().size()) < lines) {
        const auto line = make<UILabel>();
        line->setFont(UIFont::system(11, UIFont::Weight::semibold));
        line->setTextAlignment(NSTextAlignment::center);
        addSubview(line);
    }
    length = lines * lineHeight;
    top = (bounds().height() - length) / 2;
    for (int i = 0; i < lines; ++i) {
        const int number = isFull && lines > 1 ? int(std::lround(double(i) * (count - 1) / (lines - 1))) : i;
        auto& line = static_cast<UILabel&>(*subviews()[std::size_t(i)]);
        line.setText(isFull && i % 2 ? u"•"_s : all[number]);
        line.setFrame({0, top + i * lineHeight, bounds().width(), lineHeight});
    }
    showColors();
}

Ref<UIView> SectionIndexView::hitTest(CGPoint point) {
    return UIView::hitTest(point) ? this : nullptr;
}

void SectionIndexView::touchesBegan(const UITouches& touches, const UIEvent&) {
    follow(touches);
}

void SectionIndexView::touchesMoved(const UITouches& touches, const UIEvent&) {
    follow(touches);
}

void SectionIndexView::touchesEnded(const UITouches&, const UIEvent&) {
    release();
}

void SectionIndexView::touchesCancelled(const UITouches&, const UIEvent&) {
    release();
}

void SectionIndexView::follow(const UITouches& touches) {
    if (all.isEmpty() || length <= 0) return;
    const double part = (touches.front()->locationIn(this).y - top) / length;
    const int number = std::clamp(int(std::floor(part * double(all.size()))), 0, int(all.size()) - 1);
    if (latest == number) return;
    if (latest) UISelectionFeedbackGenerator().selectionChanged();
    latest = number;
    showColors();
    chosen(number);
}

void SectionIndexView::release() {
    latest = std::nullopt;
    showColors();
}
