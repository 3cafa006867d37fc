#include "Vantile/layers/LayerCell.h"

#include "PellamFoundation/Transforms.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

namespace {

// What was changed about the element.
std::vector<SmallToolbarType::Kind> changes(const EditorPreviewModel& element) {
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    const auto sticker = as<Sticker>(element.item.get());
    const auto font = as<Font>(element.item.get());
    const auto turned = decomposed(element.transform).rotation;
    const std::pair<SmallToolbarType::Kind, bool> all[] = {
        {SmallToolbarType::blur, settings.blurIsEnabled},
        {SmallToolbarType::noise, settings.noiseIsEnabled},
        {SmallToolbarType::filter, settings.filterIsEnabled},
        {SmallToolbarType::shadow, settings.shadowEnabled},
        {SmallToolbarType::opacity, settings.alpha != 1},
        {SmallToolbarType::color, (sticker && sticker->tintColor.get()) || (font && font->tintColor.get())},
        {SmallToolbarType::outline, settings.outlineEnabled},
        {SmallToolbarType::glass, settings.glassinessIsEnabled},
        {SmallToolbarType::path, settings.pathIsEnabled},
        {SmallToolbarType::textBackground, settings.textBackgroundIsEnabled},
        {SmallToolbarType::rotate, turned[0] != 0 || turned[1] != 0},
        {SmallToolbarType::crop, sticker && (sticker->cropInfo.get() || sticker->transformation.get())},
        {SmallToolbarType::compositionFilter, settings.compositionFilterIsEnabled}};
    std::vector<SmallToolbarType::Kind> on;
    for (const auto& [kind, isOn] : all) {
        if (isOn) on.push_back(kind);
    }
    return on;
}

template <class Pack, class Member>
QString packName(const Ref<Member>& member, const char* otherwise) {
    const Ref<Pack> pack = member->pack.lock();
    return pack ? pack->localizedName() : localized(QString::fromLatin1(otherwise));
}

} // namespace

LayerCell::LayerCellType LayerCell::cellType() const {
    const Ref<ItemIdentifiable> item = element->item;
    return as<Backdrop>(item)    ? LayerCellType::backdrop
           : as<ImageItem>(item) ? LayerCellType::asset
                                 : LayerCellType::layer;
}

void LayerCell::show(const Ref<EditorPreviewModel>& next, int level) {
    element = next;
    setLevel(level);
    hideButton->setHidden(cellType() != LayerCellType::layer);
    lockButton->setHidden(cellType() == LayerCellType::backdrop);
    follow({element, element->additionalInfo.get(), element->item.get()});
}

Ref<BaseAdditionalInfo> LayerCell::settings() const {
    return element ? element->additionalInfo.get() : nullptr;
}

void LayerCell::update() {
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    titleLabel->setText(title());
    const auto sticker = as<Sticker>(element->item.get());
    const bool isPhoto = cellType() != LayerCellType::layer || (sticker && sticker->stickerID == u"photoSticker");
    showPicture(settings.subtitles.get() ? UIImage::named(QStringLiteral("subtitleComponentIcon"))
                                         : element->thumbnailFinalImage(),
                isPhoto ? Fit::fill : Fit::whole, settings.cornerRadius);
    lockButton->setSelected(settings.isLocked);
    hideButton->setSelected(settings.isHidden);
    contentView()->setAlpha(settings.isHidden ? 0.5 : 1);
    showInfo(changes(*element));
    showMask(settings);
}

QString LayerCell::title() const {
    const Ref<ItemIdentifiable> item = element->item;
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    if (cellType() == LayerCellType::asset) return localized(QStringLiteral("editor.background")).toUpper();
    if (as<Drawing>(item)) return localized(QStringLiteral("viewer.drawing"));
    const Ref<ItemModel> entry = item->itemModel();
    if (const auto background = as<BackgroundModel>(entry))
        return localized(QStringLiteral("editor.backdrop")).toUpper() + QLatin1Char(' ') +
               packName<BackgroundPackModel>(background, "stickers.color_gradient");
    if (settings.subtitles.get()) return localized(QStringLiteral("viewer.fonts_subtitles"));
    if (as<FontModel>(entry)) return QString(settings.finalText).replace(u'\n', u' ');
    const auto sticker = as<StickerModel>(entry);
    if (!sticker) return {};
    if (settings.calendar.get()) return localized(QStringLiteral("viewer.calendar"));
    if (sticker->id == u"photoSticker") return localized(QStringLiteral("viewer.photo"));
    if (sticker->id == u"symbolSticker") return localized(QStringLiteral("viewer.symbol"));
    return packName<StickerPackModel>(sticker, "viewer.photo");
}

void LayerCell::toggleLocked() {
    const Ref<ItemAdditionalInfo> settings = element->additionalInfo;
    settings->isLocked = !settings->isLocked;
}

void LayerCell::toggleHidden() {
    const Ref<ItemAdditionalInfo> settings = element->additionalInfo;
    settings->isHidden = !settings->isHidden;
}
