#include "Vantile/rendering/UIBackdropView.h"

#include "Vantile/items/GlassinessInfo.h"
#include "platform/layers/CABackdropLayer.h"

using namespace Qt::StringLiterals;

UIBackdropView::UIBackdropView()
    : UIView({}, make<CABackdropLayer>())
    , info(make<GlassinessInfo>(GlassinessInfo::MaterialType::materialDark)) {
    layer()->name = u"backdrop"_s;
    applyGlassinessInfo();
}

UIBackdropView::~UIBackdropView() = default;

void UIBackdropView::setGlassinessInfo(const Ref<GlassinessInfo>& info, double scale) {
    this->info = info;
    this->scale = scale;
    applyGlassinessInfo();
}

// Clear glass is smooth, but hardly hides anything.
void UIBackdropView::applyGlassinessInfo() {
    constexpr double usualValue = 0.075, usualBlur = 2;
    const bool isClear = info->materialType == GlassinessInfo::MaterialType::materialClearGlass;
    std::vector filters = isClear ? std::vector{CAFilter::gaussianBlur(usualBlur * info->materialValue / usualValue)}
                                  : info->backdropFilters();
    for (CAFilter& filter : filters)
        filter.blurRadius *= scale;
    layer()->setFilters(std::move(filters));
}
