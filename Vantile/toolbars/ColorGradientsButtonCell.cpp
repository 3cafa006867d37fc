#include "Vantile/toolbars/ColorGradientsButtonCell.h"

#include "gradients/Tinting.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, swatchSize = 22, swatchScale = 2, symbolSize = 18;

Ref<UIImage> swatch(const Gradient& gradient) {
    constexpr int pixels = int(swatchSize * swatchScale);
    const CGRect all(0, 0, pixels, pixels);
    CGContext context(pixels, pixels);
    context.clip(CGPath::oval(all.insetBy(1, 1)));
    gradientImage(gradient.type, gradient.color, all)->draw(context, all);
    return make<UIImage>(context.makeImage(), swatchScale)->withRenderingMode(UIImageRenderingMode::alwaysOriginal);
}

UIButtonConfiguration wide() {
    UIButtonConfiguration look = UIButtonConfiguration::quiet();
    look.font = UIFont::system(16, UIFont::Weight::medium);
    return look;
}

} // namespace

ColorGradientsButtonCell::ColorGradientsButtonCell()
    : button(make<UIButton>(wide())) {
    button->setTitle(localized("segment.colors_picker") + u" / "_s + localized("segment.gradients_picker"));
    button->on(UIControlEvents::touchUpInside, weakly(this, [](ColorGradientsButtonCell& self) {
                   if (self.onTap) self.onTap();
               }));
    contentView()->addSubview(button);
    setTintGradient(std::nullopt);
}

void ColorGradientsButtonCell::setTintGradient(const std::optional<Gradient>& gradient) {
    button->setImage(gradient ? swatch(*gradient) : UIImage::system(u"paintpalette"_s, {symbolSize}));
}

void ColorGradientsButtonCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    button->setFrame(contentView()->bounds().insetBy(margin, 0));
}
