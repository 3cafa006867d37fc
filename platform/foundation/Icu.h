#pragma once

#include "platform/foundation/Locale.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

#include <map>
#include <memory>
#include <mutex>

// For the source files that ask ICU. No other header includes this one.

inline QString fromICU(const icu::UnicodeString& text) {
    return QString(reinterpret_cast<const QChar*>(text.getBuffer()), text.length());
}

// Shares the letters of the text, which has to outlive the result.
inline icu::UnicodeString toICU(const QString& text) {
    return icu::UnicodeString(false, reinterpret_cast<const char16_t*>(text.utf16()), static_cast<int>(text.size()));
}

inline icu::Locale toICU(const Locale& locale) {
    return icu::Locale(locale.identifier().toLatin1().constData());
}

// Formatters are dear to make and cheap to use: one set for each locale, made when it is first needed and kept.
template <class Formatters>
class PerLocale {
public:
    const Formatters& operator[](const Locale& locale) {
        const std::lock_guard lock(mutex);
        auto& formatters = made[locale.identifier()];
        if (!formatters) formatters = std::make_unique<const Formatters>(toICU(locale));
        return *formatters;
    }

private:
    std::mutex mutex;
    std::map<QString, std::unique_ptr<const Formatters>> made;
};
