#pragma once

#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/items/ItemTextAttributes.h"
#include "Vantile/items/TextBackgroundInfo.h"
#include "Vantile/items/TextCase.h"

#include <QString>

#include <optional>

class BlurInfo;
class CalendarInfo;
class CompositionFilterInfo;
class FilterInfo;
class GlassinessInfo;
class NoiseInfo;
class PathInfo;
class Subtitles;

// The settings of one element: the common ones, its text, and the effects that its picture goes through.
class ItemAdditionalInfo final : public BaseAdditionalInfo {
public:
    ItemAdditionalInfo();
    ~ItemAdditionalInfo() override;

    // Never absent, like the other effects below. They are replaced as a whole.
    Published<Ref<GlassinessInfo>> glassinessInfo;

    Published<bool> outlineEnabled = false;
    static constexpr double usualOutlineSize = 0.05;
    Published<double> outlineSize = usualOutlineSize;
    bool hasNewOutline() const { return !outlineEnabled && outlineSize == usualOutlineSize; }
    Published<Gradient> outlineColor = Gradient(UIColor::white());

    Published<TextBackgroundInfo> textBackgroundInfo;
    Published<QString> finalText;   // as shown: the current text in its case
    Published<QString> currentText; // as typed
    Published<bool> automaticFontSize = true;
    Published<double> fontSize = 1;
    Published<TextCase> textCase = TextCase::normal;
    // Parts of the text with a colour or a font of their own.
    Published<std::vector<ItemTextAttributes>> attributes;

    Published<bool> isLocked = false;
    Published<bool> isHidden = false;

    // What makes the element one of subtitles, or a calendar.
    Published<Ref<Subtitles>> subtitles;
    Published<Ref<CalendarInfo>> calendar;
    // Of old projects, until their style is brought up to date: neither stored nor copied.
    Published<std::optional<UIColor>> subtitlesAccentColor;

    Published<Ref<BlurInfo>> blurInfo;
    Published<Ref<NoiseInfo>> noiseInfo;
    Published<Ref<FilterInfo>> filterInfo;
    Published<Ref<PathInfo>> pathInfo;
    Published<Ref<CompositionFilterInfo>> compositionFilter;

    Published<bool> blurIsEnabled = false;
    Published<bool> noiseIsEnabled = false;
    Published<bool> filterIsEnabled = false;
    Published<bool> glassinessIsEnabled = false;
    Published<bool> compositionFilterIsEnabled = false;
    Published<bool> pathIsEnabled = false;
    Published<bool> textBackgroundIsEnabled = false;

    // Everything, with objects of its own. A `detached` copy needs no file of its source.
    Ref<ItemAdditionalInfo> copy(bool detached) const;
    // Takes over everything. Both then share one mask.
    void copySettings(const ItemAdditionalInfo& other);
    // Takes over the look: neither text, words of subtitles, mask and times, nor whether it is locked or hidden. How
    // letters are set is only about texts.
    void copyStyle(const ItemAdditionalInfo& other, bool areTexts);

    // Glass has the shape of all that is drawn. Letters on a plate are only seen as holes in it.
    bool hasOpenLetters() const;
    // Whether a picture of the text that was made with the other settings still fits.
    bool isSameText(const ItemAdditionalInfo& other) const;

    QString description() const override;
    void fields(Coder& c) override;

private:
    void updateFinalText();
    void copyParts(const ItemAdditionalInfo& other);
    void copyLetters(const ItemAdditionalInfo& other);
    void copyEffects(const ItemAdditionalInfo& other);
};
