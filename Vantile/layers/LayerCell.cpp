#include "Vantile/layers/LayerCell.h"

#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/elementTitle.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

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
    titleLabel->setText(elementTitle(*element));
    const auto sticker = as<Sticker>(element->item.get());
    const bool isPhoto = cellType() != LayerCellType::layer || (sticker && sticker->kind() == StickerKind::photo);
    showPicture(settings.subtitles.get() ? UIImage::named(u"subtitleComponentIcon"_s) : element->thumbnailFinalImage(),
                isPhoto ? Fit::fill : Fit::whole, settings.cornerRadius);
    lockButton->setSelected(settings.isLocked);
    hideButton->setSelected(settings.isHidden);
    contentView()->setAlpha(settings.isHidden ? 0.5 : 1);
    showInfo(changes(*element));
    showMask(settings);
}

void LayerCell::toggleLocked() {
    const Ref<ItemAdditionalInfo> settings = element->additionalInfo;
    settings->isLocked = !settings->isLocked;
}

void LayerCell::toggleHidden() {
    const Ref<ItemAdditionalInfo> settings = element->additionalInfo;
    settings->isHidden = !settings->isHidden;
}
