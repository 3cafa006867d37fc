#include "Vantile/rendering/TextPictures.h"

#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/AnimatedImageCreator.h"
#include "Vantile/rendering/StyledText.h"
#include "Vantile/rendering/makeImageCreator.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

Ref<UIImage> TextPictures::text(const Ref<Font>& font, const ItemAdditionalInfo& settings, double scale) const {
    const auto creator = makeImageCreator(font);
    creator->pathInfo = settings.pathInfo;
    creator->textBackgroundInfo = settings.textBackgroundInfo;
    creator->isAutomatic = settings.automaticFontSize;
    // Pictures of letters have one size.
    if (as<TextFontModel>(creator->model)) creator->mappingLetterSize *= scale;
    creator->letterSize = creator->mappingLetterSize * settings.fontSize;
    const NSAttributedString text = cased(attributedText(settings, *creator, creator->letterSize), settings.textCase);
    if (text.isEmpty()) return nullptr;
    const auto moving = as<AnimatedImageCreator>(creator);
    if (moving) return moving->makeMovingImage(text);
    const Ref<UIImage> image = creator->makeImage(text, false);
    if (!image || !settings.hasOpenLetters()) return image;
    creator->textBackgroundInfo = {};
    const Ref<UIImage> letters = creator->makeImage(text, false);
    return UIGraphicsImageRenderer(image->size(), image->scale()).image([&](CGContext& context) {
        const CGRect area({}, image->size());
        image->draw(context, area);
        letters->draw(context, area, CGBlendMode::destinationOut);
    });
}
