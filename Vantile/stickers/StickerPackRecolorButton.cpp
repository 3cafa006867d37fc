#include "Vantile/stickers/StickerPackRecolorButton.h"

#include "PellamFoundation/Rects.h"
#include "gradients/GradientLayers.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double diameter = 18;

} // namespace

StickerPackRecolorButton::StickerPackRecolorButton()
    : UIButton(UIButtonConfiguration::floatingIcon())
    , colorView(make<UIView>(CGRect(0, 0, diameter, diameter))) {
    setAccessibilityLabel(localized("viewer.fonts_color"));
    colorView->setUserInteractionEnabled(false);
    colorView->setClipsToBounds(true);
    colorView->layer()->setCornerRadius(diameter / 2);
    // Light colours, too, have an edge on the white disc.
    colorView->layer()->setBorderColor(UIColor::gray(0, 0.25));
    colorView->layer()->setBorderWidth(0.5);
    addSubview(colorView);
    show(std::nullopt);
}

void StickerPackRecolorButton::show(const std::optional<Gradient>& color) {
    if (swatch) std::exchange(swatch, nullptr)->removeFromSuperlayer();
    auto look = UIButtonConfiguration::floatingIcon();
    if (color) {
        look.material.reset();
        look.backgroundColor = UIColor::white();
        swatch = gradientLayer(color->type, color->color);
        swatch->setFrame(colorView->bounds());
        colorView->layer()->insertSublayer(swatch, 0);
    }
    setConfiguration(look);
    setImage(color ? nullptr : UIImage::system(u"paintpalette"_s));
    colorView->setHidden(!color);
}

void StickerPackRecolorButton::layoutSubviews() {
    UIButton::layoutSubviews();
    colorView->setCenter(::center(bounds()));
    bringSubviewToFront(colorView);
}
