#include "platform/ui/UIProgressView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double height = 6;

} // namespace

UIProgressView::UIProgressView()
    : UIView({0, 0, 0, height})
    , bar(make<UIView>()) {
    setBackgroundColor(UIColor::gray(1, 0.16));
    layer()->setCornerRadius(height / 2);
    bar->setBackgroundColor(UIColor::named(u"systemYellow"_s));
    bar->layer()->setCornerRadius(height / 2);
    addSubview(bar);
}

void UIProgressView::setProgress(double progress, bool animated) {
    progress = std::clamp(progress, 0.0, 1.0);
    if (part == progress) return;
    part = progress;
    if (animated) {
        animate(0.25, [&] { layoutSubviews(); });
    } else {
        setNeedsLayout();
    }
}

CGSize UIProgressView::intrinsicContentSize() const {
    return {noIntrinsicMetric, height};
}

void UIProgressView::layoutSubviews() {
    const CGRect& own = bounds();
    bar->setFrame({own.minX(), own.minY(), own.width() * part, own.height()});
}
