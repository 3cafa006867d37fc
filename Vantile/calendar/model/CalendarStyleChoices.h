#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/RawValue.h"

class QString;
class UIImage;

enum class CalendarYearPosition { inline_, above, below };
constexpr auto rawTexts(CalendarYearPosition) {
    return std::array{"inline", "above", "below"};
}

enum class CalendarOutlineStyle { single, double_, thin, thick, dashed, dotted };
constexpr auto rawTexts(CalendarOutlineStyle) {
    return std::array{"single", "double", "thin", "thick", "dashed", "dotted"};
}

enum class CalendarGridStyle { none, full, weekdayOnly, horizontal, vertical, circles, squares };
constexpr auto rawTexts(CalendarGridStyle) {
    return std::array{"none", "full", "weekdayOnly", "horizontal", "vertical", "circles", "squares"};
}

// The shape behind a marked day.
enum class CalendarBackgroundSelection {
    circle,
    circleOutline,
    square,
    squareOutline,
    seal,
    sealOutline,
    heart,
    heartOutline,
    xmark,
    xmarkCircle,
    none,
};
constexpr auto rawTexts(CalendarBackgroundSelection) {
    return std::array{"circle", "circleOutline", "square", "squareOutline", "seal", "sealOutline",
                      "heart",  "heartOutline",  "xmark",  "xmarkCircle",   "none"};
}

// In the person's language.
QString title(CalendarOutlineStyle style);
QString title(CalendarGridStyle style);

Ref<UIImage> symbolImage(CalendarBackgroundSelection shape);
// Whether the number lies on it, and not on the calendar as those of the other days.
bool isFilled(CalendarBackgroundSelection shape);
