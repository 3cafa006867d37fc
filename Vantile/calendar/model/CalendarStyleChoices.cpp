#include "Vantile/calendar/model/CalendarStyleChoices.h"

#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

QString title(CalendarOutlineStyle style) {
    return localized("calendar.outline." + rawValue(style));
}

QString title(CalendarGridStyle style) {
    const bool isShort = style == CalendarGridStyle::weekdayOnly;
    return localized("calendar.grid." + (isShort ? QString("weekday") : rawValue(style)));
}

Ref<UIImage> symbolImage(CalendarBackgroundSelection shape) {
    using enum CalendarBackgroundSelection;
    static constexpr CaseTable<CalendarBackgroundSelection, const char*> names{{circle, "circle.fill"},
                                                                               {circleOutline, "circle"},
                                                                               {square, "square.fill"},
                                                                               {squareOutline, "square"},
                                                                               {seal, "seal.fill"},
                                                                               {sealOutline, "seal"},
                                                                               {heart, "suit.heart.fill"},
                                                                               {heartOutline, "suit.heart"},
                                                                               {xmark, "xmark"},
                                                                               {xmarkCircle, "xmark.circle"},
                                                                               {none, nullptr}};
    const char* name = names[shape];
    return name ? UIImage::system(name) : nullptr;
}

bool isFilled(CalendarBackgroundSelection shape) {
    using enum CalendarBackgroundSelection;
    switch (shape) {
    case circle:
    case square:
    case seal:
    case heart:
        return true;
    case circleOutline:
    case squareOutline:
    case sealOutline:
    case heartOutline:
    case xmark:
    case xmarkCircle:
    case none:
        break;
    }
    return false;
}
