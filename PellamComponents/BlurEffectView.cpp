#include "PellamComponents/BlurEffectView.h"

void BlurEffectView::didMoveToSuperview() {
    UIVisualEffectView::didMoveToSuperview();
    changes =
        combineLatest(radius.publisher(), style.publisher()).sink([this](double radius, UIBlurEffect::Style style) {
            setupBlur(radius, style);
        });
}

void BlurEffectView::setupBlur(double radius, UIBlurEffect::Style style) {
    setEffect({});
    setEffect(UIBlurEffect{style});
    const auto between = [radius](double without, double with) { return without + (with - without) * radius; };
    const CAFilter none;
    std::vector<CAFilter> filters = layer()->filters();
    for (CAFilter& filter : filters) {
        filter.blurRadius = between(none.blurRadius, filter.blurRadius);
        for (std::size_t row = 0; row < none.matrix.size(); ++row)
            std::transform(none.matrix[row].begin(), none.matrix[row].end(), filter.matrix[row].begin(),
                           filter.matrix[row].begin(), between);
    }
    layer()->setFilters(filters);
}
