#include "Vantile/rendering/UIBackdropView.h"

#include "Vantile/items/GlassinessInfo.h"
#include "platform/layers/CABackdropLayer.h"

UIBackdropView::UIBackdropView()
    : UIView({}, make<CABackdropLayer>())
    , info(make<GlassinessInfo>(GlassinessInfo::MaterialType::materialDark)) {
    layer()->name = QStringLiteral("backdrop");
    applyGlassinessInfo();
}

UIBackdropView::~UIBackdropView() = default;

void UIBackdropView::setGlassinessInfo(const Ref<GlassinessInfo>& info) {
    this->info = info;
    applyGlassinessInfo();
}

// Clear glass is known by its bright rim.
void UIBackdropView::applyGlassinessInfo() {
    const bool isClear = info->materialType == GlassinessInfo::MaterialType::materialClearGlass;
    const double usualValue = 0.075, usualBlur = 2;
    layer()->setFilters(isClear ? std::vector{CAFilter::gaussianBlur(usualBlur * info->materialValue / usualValue)}
                                : info->backdropFilters());
    layer()->setBorderWidth(isClear ? 1 : 0);
    layer()->setBorderColor(UIColor::white().withAlphaComponent(0.6));
}
