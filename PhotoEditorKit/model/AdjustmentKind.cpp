/*
 * Keeps the title, symbol and range of the adjustments in one table, which the three functions
 * below look up by kind. Only the symbol for warmth also depends on the system.
 */
#include "PhotoEditorKit/model/AdjustmentKind.h"

#include "platform/foundation/CaseTable.h"
#include "platform/foundation/ProcessInfo.h"

#include <QString>

using namespace Qt::StringLiterals;

namespace {

using enum AdjustmentKind;

struct Description {
    const char* title;
    const char* icon;
    // Two-sided unless a row says otherwise, so only kinds that start at 0 carry a `false`.
    bool isTwoSided = true;
};

// A new kind needs a row here as well as a name in rawTexts.
constexpr CaseTable<AdjustmentKind, Description> descriptions{
    {auto_, {"Auto", "wand.and.stars", false}},
    {exposure, {"Exposure", "plusminus.circle"}},
    {brilliance, {"Brilliance", "swirl.circle.righthalf.filled.inverse"}},
    {highlights, {"Highlights", "circle.lefthalf.striped.horizontal.inverse"}},
    {shadows, {"Shadows", "circle.lefthalf.filled.righthalf.striped.horizontal.inverse"}},
    {contrast, {"Contrast", "circle.righthalf.filled"}},
    {brightness, {"Brightness", "sun.min"}},
    {blackPoint, {"Black Point", "smallcircle.filled.circle"}},
    {saturation, {"Saturation", "circle.fill"}},
    {vibrance, {"Vibrance", "circle.fill"}},
    {warmth, {"Warmth", "thermometer.medium"}},
    {tint, {"Tint", "drop.halffull"}},
    {sharpness, {"Sharpness", "righttriangle.fill", false}},
    {definition, {"Definition", "righttriangle.split.diagonal", false}},
    {noiseReduction, {"Noise Reduction", "circle.bottomrighthalf.pattern.checkered", false}},
    {vignette, {"Vignette", "circle.dotted.circle"}},
};

} // namespace

QString title(AdjustmentKind kind) {
    return QString::fromLatin1(descriptions[kind].title);
}

QString icon(AdjustmentKind kind) {
    const bool isOldSystem = ProcessInfo::processInfo().operatingSystemVersion < OperatingSystemVersion{16};
    // Systems before 16 get another symbol name than the table's.
    if (kind == AdjustmentKind::warmth && isOldSystem) return u"thermometer"_s;
    return QString::fromLatin1(descriptions[kind].icon);
}

AdjustmentRange range(AdjustmentKind kind) {
    // AdjustmentValues::setValue clamps to this range: exposure may go from -100 to 100, sharpness
    // only from 0 to 100.
    return {descriptions[kind].isTwoSided ? -100.0 : 0.0, 100};
}
