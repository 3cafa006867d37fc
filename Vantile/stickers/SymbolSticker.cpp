#include "Vantile/stickers/SymbolSticker.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QString>

namespace {

constexpr double side = 1536;

} // namespace

Ref<UIImage> renderSymbolStickerImage(const QString& name, UIImageSymbolWeight weight) {
    const Ref<UIImage> image = UIGraphicsImageRenderer({side, side}, 1).image([&](CGContext& context) {
        const Ref<UIImage> symbol = UIImage::system(name, {side, weight});
        if (!symbol) return;
        const CGRect whole(0, 0, side, side);
        symbol->withTintColor(UIColor::white(), UIImageRenderingMode::alwaysOriginal)
            ->draw(context, aspectFitRect(whole, symbol->size().width / symbol->size().height));
    });
    const Ref<UIImage> trimmed = trimmingTransparentBorders(image, true).image;
    return trimmed ? trimmed : image;
}

QString title(UIImageSymbolWeight weight) {
    switch (weight) {
        using enum UIImageSymbolWeight;
    case ultraLight:
        return localized("Weight.UltraLight");
    case thin:
        return localized("Weight.Thin");
    case light:
        return localized("Weight.Light");
    case regular:
        return localized("Weight.Regular");
    case medium:
        return localized("Weight.Medium");
    case semibold:
        return localized("Weight.Semibold");
    case bold:
        return localized("Weight.Bold");
    case heavy:
        return localized("Weight.Heavy");
    case black:
        return localized("Weight.Black");
    case unspecified:
        break;
    }
    return localized("Weight.Unspecified");
}
