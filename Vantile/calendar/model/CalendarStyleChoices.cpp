#include "Vantile/calendar/model/CalendarStyleChoices.h"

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
    static constexpr const char* names[] = {"circle.fill", "circle",          "square.fill", "square", "seal.fill",
                                            "seal",        "suit.heart.fill", "suit.heart",  "xmark",  "xmark.circle",
                                            nullptr};
    const char* name = names[static_cast<std::size_t>(shape)];
    return name ? UIImage::system(name) : nullptr;
}
