#include "PhotoEditorKit/model/AdjustmentKind.h"

#include "platform/foundation/ProcessInfo.h"

#include <QString>

namespace {

struct Description {
    const char* title;
    const char* icon;
    bool isTwoSided = true;
};

constexpr Description descriptions[] = {
    {"Auto", "wand.and.stars", false},
    {"Exposure", "plusminus.circle"},
    {"Brilliance", "swirl.circle.righthalf.filled.inverse"},
    {"Highlights", "circle.lefthalf.striped.horizontal.inverse"},
    {"Shadows", "circle.lefthalf.filled.righthalf.striped.horizontal.inverse"},
    {"Contrast", "circle.righthalf.filled"},
    {"Brightness", "sun.min"},
    {"Black Point", "smallcircle.filled.circle"},
    {"Saturation", "circle.fill"},
    {"Vibrance", "circle.fill"},
    {"Warmth", "thermometer.medium"},
    {"Tint", "drop.halffull"},
    {"Sharpness", "righttriangle.fill", false},
    {"Definition", "righttriangle.split.diagonal", false},
    {"Noise Reduction", "circle.bottomrighthalf.pattern.checkered", false},
    {"Vignette", "circle.dotted.circle"},
};
static_assert(std::size(descriptions) == rawTexts(AdjustmentKind()).size());

const Description& description(AdjustmentKind kind) {
    return descriptions[static_cast<std::size_t>(kind)];
}

} // namespace

QString title(AdjustmentKind kind) {
    return QString::fromLatin1(description(kind).title);
}

QString icon(AdjustmentKind kind) {
    const bool isOldSystem = ProcessInfo::processInfo().operatingSystemVersion < OperatingSystemVersion{16};
    if (kind == AdjustmentKind::warmth && isOldSystem) return QStringLiteral("thermometer");
    return QString::fromLatin1(description(kind).icon);
}

AdjustmentRange range(AdjustmentKind kind) {
    return {description(kind).isTwoSided ? -100.0 : 0.0, 100};
}
