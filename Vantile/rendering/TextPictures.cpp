#include "Vantile/rendering/TextPictures.h"

#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/StaticImageCreator.h"
#include "Vantile/rendering/StyledText.h"
#include "Vantile/rendering/makeImageCreator.h"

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
    // On a page letters that move stand still. A film of them is an export of its own.
    const auto letters = as<StaticImageCreator>(creator);
    return letters ? letters->StaticImageCreator::makeImage(text, false) : creator->makeImage(text, false);
}
