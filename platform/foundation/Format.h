#pragma once

#include "platform/foundation/Locale.h"

#include <concepts>
#include <cstdint>
#include <variant>
#include <vector>

struct FormatArgument : std::variant<bool, std::int64_t, std::uint64_t, double, QString> {
    FormatArgument(bool flag)
        : variant(flag) {}
    FormatArgument(std::signed_integral auto number)
        : variant(std::int64_t{number}) {}
    FormatArgument(std::unsigned_integral auto number)
        : variant(std::uint64_t{number}) {}
    FormatArgument(std::floating_point auto number)
        : variant(double{number}) {}
    FormatArgument(const QString& text)
        : variant(text) {}
    FormatArgument(const char* text)
        : variant(QString::fromUtf8(text)) {}
};

// Fills the placeholders of a translated text: "%@", "%d", "%.1f", "%2$@", "%%". Whatever the translation asks for,
// only the given arguments are read: when a placeholder does not fit its argument, all of them are filled in plainly,
// and one without an argument stays as it is. Digits and the decimal mark are those of the locale.
QString format(const QString& text, const std::vector<FormatArgument>& arguments,
               const Locale& locale = Locale::current());
