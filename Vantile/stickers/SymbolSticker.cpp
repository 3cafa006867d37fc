#include "Vantile/stickers/SymbolSticker.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QString>

#include <array>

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
    static constexpr std::array keys{"Unspecified", "UltraLight", "Thin", "Light", "Regular",
                                     "Medium",      "Semibold",   "Bold", "Heavy", "Black"};
    return localized(QStringLiteral("Weight.") + QLatin1String(keys[std::size_t(weight)]));
}
