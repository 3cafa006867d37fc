#include "Vantile/export/exportType.h"

#include "PellamFoundation/Transforms.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/MissingFileView.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

#include <algorithm>
#include <cmath>

namespace {

bool hasMovingLetters(const EditorPreviewModel& element) {
    const auto text = as<Font>(element.item.get());
    return text && as<AnimatedImageFontModel>(text->font.get());
}

bool moves(const Ref<EditorPreviewModel>& element) {
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    if (settings.isHidden || settings.shownFrom() > CMTime::zero) return false;
    if (hasMovingLetters(*element)) return true;
    const auto sticker = as<Sticker>(element->item.get());
    return sticker && isMoving(element->baseImage ? element->baseImage : sticker->image());
}

bool isTurnedInSpace(const EditorPreviewModel& element) {
    constexpr double noise = 1e-6;
    const auto rotation = decomposed(element.globalTransform()).rotation;
    return std::abs(rotation[0]) > noise || std::abs(rotation[1]) > noise;
}

// Ready-made texts lie in one, which has the tools of the strip as soon as they are added.
bool isDressedByFolder(const EditorPreviewModel& element) {
    const Ref<EditorGroupModel> folder = element.group.lock();
    if (!folder) return false;
    const GroupAdditionalInfo& look = *folder->additionalInfo.get();
    return look.maskIsEnabled || look.shadowEnabled || look.roundingIsEnabled || look.alphaIsEnabled;
}

Error clipError(const char* text, const char* textWithNumber, std::optional<int> number) {
    return {"editor", 1, number ? format(localized(textWithNumber), {*number}) : localized(text)};
}

} // namespace

Ref<EditorPreviewModel> loneElement(const EditorModel& page) {
    const auto& elements = page.previewModels.get();
    const bool isAlone = elements.size() == 1 && !page.backgroundModel.get() && !page.backdropModel.get();
    return isAlone ? elements.front() : nullptr;
}

ExportType exportType(const EditorModel& page) {
    const auto background = page.backgroundModel.get();
    if (background && as<VideoItem>(background->item.get())) return ExportType::video;
    const auto alone = loneElement(page);
    if (alone && hasMovingLetters(*alone)) return ExportType::gif;
    if (std::ranges::any_of(page.elementsAndLayers(), moves)) return ExportType::video;
    const bool isWhole = alone && !isTurnedInSpace(*alone) && !isDressedByFolder(*alone);
    return isWhole ? ExportType::sticker : ExportType::image;
}

std::optional<Error> missingClip(const EditorModel& page, std::optional<int> number) {
    const auto isMissing = [](const Ref<VideoItem>& clip) {
        return !clip->asset() || MissingFileView::isNeeded(*clip);
    };
    if (std::ranges::none_of(page.videoClips, isMissing)) return std::nullopt;
    return clipError("A video of this page can't be found. Put another one in its place.",
                     "export.clip_missing_on_page", number);
}

Error damagedClip(std::optional<int> number) {
    return clipError("export.clip_damaged", "export.clip_damaged_on_page", number);
}
