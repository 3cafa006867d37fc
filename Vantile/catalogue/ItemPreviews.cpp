#include "Vantile/catalogue/ItemPreviews.h"

#include "Vantile/catalogue/model/RenderedItemImageCache.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/rendering/FontImageGenerator.h"
#include "Vantile/rendering/ItemImageGenerator.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/TextLayout.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>

namespace {

constexpr double letterSize = 30, widest = 148;

// The generator's letters are larger than lists show them. What scrolls is not to be scaled anew for each picture.
Ref<UIImage> reduced(const Ref<UIImage>& image) {
    constexpr double made = 50 * screenScale;
    const CGSize size = image->size() * image->scale() * (letterSize / made);
    const CGSize shown = size * std::min(1.0, widest / size.width);
    return UIGraphicsImageRenderer(shown).image([&](CGContext& context) { image->draw(context, {{}, shown}); });
}

// Small samples have no room between their lines.
Ref<Font> sampleFont(const Ref<FontModel>& model, const QString& text) {
    const auto font = make<Font>(model);
    constexpr double oneLine = 260;
    if (const double height = font->lineHeight(letterSize); text.contains(u'\n') && height > letterSize)
        font->lineSpacing = (letterSize / height - 1) * oneLine;
    return font;
}

// For a font that cannot write its own name.
Ref<UIImage> plainPicture(const QString& text) {
    const TextLayout layout(
        NSAttributedString(text, {.font = UIFont::system(letterSize / 2), .foregroundColor = UIColor::white()}));
    return UIGraphicsImageRenderer(layout.usedRect().size).image([&](CGContext& context) { layout.draw(context, {}); });
}

// Small pictures are read faster than a cell without one could be painted: those of whole packs and of lettering, and
// those of stickers once they were made.
bool isReadAtOnce(const ItemModel& item) {
    if (item.itemKey() == item.id) return true;
    const auto* sticker = dynamic_cast<const StickerModel*>(&item);
    const auto file = sticker && !sticker->isAnimated() ? sticker->thumbnailURL() : std::nullopt;
    return file && FileManager::fileExists(*file);
}

std::int64_t memoryOf(const UIImage& image) {
    const CGSize size = image.size() * image.scale();
    return std::int64_t(size.width * size.height * 4);
}

} // namespace

void loadItemPreview(const Object& view, const Ref<ItemModel>& item, const QString& text,
                     std::function<void(const Ref<UIImage>&)> show, bool isInToolbar) {
    const QString itemKey = item->itemKey(), viewKey = QString::number(quintptr(&view));
    if (const auto kept = renderedItemImageCache().object(itemKey); kept && kept->text == text) {
        show(kept->image);
        return;
    }
    const auto keep = [=](const Ref<UIImage>& image) {
        if (image) renderedItemImageCache().setObject(itemKey, {image, text}, memoryOf(*image));
        show(image);
    };
    const auto makePicture = [=] {
        if (isReadAtOnce(*item)) return keep(item->thumbnail(std::nullopt));
        ItemImageGenerator::shared().makeImage(viewKey, item, keep);
    };
    const auto font = as<FontModel>(item);
    if (!font || text.isEmpty()) return makePicture();
    using List = FontImageGenerator::List;
    FontImageGenerator::shared().makeImage(isInToolbar ? List::toolbar : List::catalogue, viewKey,
                                           sampleFont(font, text), text, [=](const Ref<UIImage>& image) {
                                               if (image) return keep(reduced(image));
                                               if (as<TextFontModel>(font)) return keep(plainPicture(text));
                                               makePicture();
                                           });
}
