#include "platform/ui/UIVisualEffectView.h"

#include "platform/layers/CABackdropLayer.h"

namespace {

CAFilter covering(const UIColor& color) {
    const double rest = 1 - color.alpha(), part = color.alpha();
    return CAFilter::colorMatrix({{{rest, 0, 0, 0, color.red() * part},
                                   {0, rest, 0, 0, color.green() * part},
                                   {0, 0, rest, 0, color.blue() * part},
                                   {0, 0, 0, rest, part}}});
}

} // namespace

UIVisualEffectView::UIVisualEffectView(const std::optional<UIBlurEffect>& effect)
    : UIView({}, make<CABackdropLayer>())
    , content(make<UIView>()) {
    content->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(content);
    setEffect(effect);
}

void UIVisualEffectView::setEffect(const std::optional<UIBlurEffect>& effect) {
    if (glass == effect) return;
    glass = effect;
    layer()->setFilters(glass ? std::vector{CAFilter::gaussianBlur(glass->radius()), covering(glass->tint())}
                              : std::vector<CAFilter>());
}
