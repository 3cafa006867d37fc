#include "Vantile/rendering/makeImageCreator.h"

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/AnimatedImageCreator.h"

Ref<ImageCreator> makeImageCreator(const Ref<Font>& font) {
    const auto straight = make<PathInfo>();
    const TextBackgroundInfo noPlate;
    if (as<AnimatedImageFontModel>(font->font.get())) return make<AnimatedImageCreator>(font, straight, noPlate);
    if (as<ImageFontModel>(font->font.get())) return make<StaticImageCreator>(font, straight, noPlate);
    return make<TextImageCreator>(font, straight, noPlate);
}
