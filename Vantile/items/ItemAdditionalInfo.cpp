#include "Vantile/items/ItemAdditionalInfo.h"

#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/Described.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"

namespace {

template <class T>
Ref<T> copyOrNone(const Ref<T>& object) {
    return object ? object->copy() : nullptr;
}

// Keeps `flag` in step with an effect that is replaced as a whole.
template <class Info>
void watch(Published<Ref<Info>>& effect, Published<bool>& flag) {
    effect.didSet([&effect, &flag] {
        const bool isActive = effect->isActive();
        if (flag != isActive) flag = isActive;
    });
}

// Effects are replaced as a whole, never changed: settings may share them.
template <class Info>
const Ref<Info>& noEffect() {
    static const Ref<Info> none = make<Info>();
    return none;
}

template <class Info>
Ref<Info> ownEffect(const Ref<Info>& effect) {
    return BaseAdditionalInfo::OnlyStored::isSo() ? effect : copied(effect);
}

} // namespace

ItemAdditionalInfo::ItemAdditionalInfo()
    : glassinessInfo(noEffect<GlassinessInfo>())
    , blurInfo(noEffect<BlurInfo>())
    , noiseInfo(noEffect<NoiseInfo>())
    , filterInfo(noEffect<FilterInfo>())
    , pathInfo(noEffect<PathInfo>())
    , compositionFilter(noEffect<CompositionFilterInfo>()) {
    if (OnlyStored::isSo()) return;
    watch(glassinessInfo, glassinessIsEnabled);
    watch(blurInfo, blurIsEnabled);
    watch(noiseInfo, noiseIsEnabled);
    watch(filterInfo, filterIsEnabled);
    watch(pathInfo, pathIsEnabled);
    watch(compositionFilter, compositionFilterIsEnabled);
    textBackgroundInfo.didSet([this] {
        const bool hasPlate = textBackgroundInfo != TextBackgroundInfo();
        if (textBackgroundIsEnabled != hasPlate) textBackgroundIsEnabled = hasPlate;
    });
    currentText.didSet([this] { updateFinalText(); });
    textCase.didSet([this] { updateFinalText(); });
}

ItemAdditionalInfo::~ItemAdditionalInfo() = default;

void ItemAdditionalInfo::updateFinalText() {
    finalText = cased(currentText, textCase);
}

Ref<ItemAdditionalInfo> ItemAdditionalInfo::copy(bool detached) const {
    // What is only stored follows nothing: it takes the members as they are, in one go.
    const auto copy = OnlyStored::isSo() ? make<ItemAdditionalInfo>(*this) : make<ItemAdditionalInfo>();
    OnlyStored::isSo() ? copy->copyParts(*this) : copy->copySettings(*this);
    if (mask) copy->mask = as<Sticker>(EditorPreviewModel::copyItem(mask.get(), detached));
    return copy;
}

void ItemAdditionalInfo::copySettings(const ItemAdditionalInfo& other) {
    BaseAdditionalInfo::copySettings(other);
    currentText = other.currentText;
    copyLetters(other);
    copyEffects(other);
    isLocked = other.isLocked;
    isHidden = other.isHidden;
    copyParts(other);
}

void ItemAdditionalInfo::copyParts(const ItemAdditionalInfo& other) {
    subtitles = copyOrNone(other.subtitles.get());
    calendar = copyOrNone(other.calendar.get());
}

void ItemAdditionalInfo::copyStyle(const ItemAdditionalInfo& other, bool areTexts) {
    BaseAdditionalInfo::copyStyle(other);
    if (areTexts) copyLetters(other);
    copyEffects(other);
    if (subtitles && other.subtitles) subtitles->style = copyOrNone(other.subtitles->style.get());
}

void ItemAdditionalInfo::copyLetters(const ItemAdditionalInfo& other) {
    automaticFontSize = other.automaticFontSize;
    fontSize = other.fontSize;
    textCase = other.textCase;
    // What all letters have there, all have here.
    std::vector<ItemTextAttributes> parts = other.attributes;
    for (ItemTextAttributes& part : parts) {
        if (part.range == NSRange{0, other.currentText->size()}) part.range.length = currentText->size();
    }
    attributes = parts;
    textBackgroundInfo = other.textBackgroundInfo;
    pathInfo = ownEffect(other.pathInfo.get());
}

void ItemAdditionalInfo::copyEffects(const ItemAdditionalInfo& other) {
    outlineEnabled = other.outlineEnabled;
    outlineColor = other.outlineColor;
    outlineSize = other.outlineSize;
    blurInfo = ownEffect(other.blurInfo.get());
    noiseInfo = ownEffect(other.noiseInfo.get());
    filterInfo = ownEffect(other.filterInfo.get());
    glassinessInfo = ownEffect(other.glassinessInfo.get());
    compositionFilter = ownEffect(other.compositionFilter.get());
}

bool ItemAdditionalInfo::hasOpenLetters() const {
    return glassinessInfo->isActive() && !textBackgroundInfo->color.isClear();
}

bool ItemAdditionalInfo::isSameText(const ItemAdditionalInfo& other) const {
    return currentText == other.currentText && fontSize == other.fontSize && textCase == other.textCase &&
           attributes == other.attributes && automaticFontSize == other.automaticFontSize &&
           textBackgroundInfo == other.textBackgroundInfo && *pathInfo.get() == *other.pathInfo.get() &&
           hasOpenLetters() == other.hasOpenLetters();
}

QString ItemAdditionalInfo::description() const {
    const TextBackgroundInfo& plate = textBackgroundInfo;
    return QStringList{
        describedLine("Time", timeInitialized, startTime, endTime),
        describedLine("Text", currentText, textCase, attributes->size(), automaticFontSize, fontSize),
        describedLine("Outline", outlineEnabled, outlineColor, outlineSize),
        describedLine("Background", plate.color, plate.inset, plate.radius),
        describedLine("State", isLocked, isHidden, subtitles != nullptr, calendar != nullptr),
        describedLine("Effects", *glassinessInfo.get(), *blurInfo.get(), *noiseInfo.get(), *filterInfo.get(),
                      *compositionFilter.get(), *pathInfo.get()),
        BaseAdditionalInfo::description(),
    }
        .join(QLatin1Char('\n'));
}

void ItemAdditionalInfo::fields(Coder& c) {
    c.lenient("glassiness", glassinessInfo, glassinessInfo);
    c.lenient("outlineEnabled", outlineEnabled);
    c.lenient("outlineColor", outlineColor);
    c.lenient("outlineSize", outlineSize);
    c.lenient("textBackgroundInfo", textBackgroundInfo);
    c.lenient("automaticFontSize", automaticFontSize);
    c.lenient("fontSize", fontSize);
    c.required("currentText", currentText);
    c.lenient("textCase", textCase);
    c.lenient("attributes", attributes);
    c.required("isLocked", isLocked);
    c.lenient("isHidden", isHidden);
    c.lenientNullable("subtitles", subtitles);
    c.lenient("blurInfo", blurInfo, blurInfo);
    c.lenient("noiseInfo", noiseInfo, noiseInfo);
    c.lenient("filterInfo", filterInfo, filterInfo);
    c.lenient("pathInfo", pathInfo, pathInfo);
    c.lenient("compositionFilter", compositionFilter, compositionFilter);
    c.lenientNullable("calendar", calendar);
    BaseAdditionalInfo::fields(c);
}
