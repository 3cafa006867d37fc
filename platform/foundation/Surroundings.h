#pragma once

#include "platform/foundation/Locale.h"
#include "platform/foundation/TimeZone.h"

#include <memory>

// What the desktop says about the person in front of it.
struct Surroundings {
    Locale locale;
    QStringList preferredLanguages;
    TimeZone timeZone;

    static std::shared_ptr<const Surroundings> current();
};
