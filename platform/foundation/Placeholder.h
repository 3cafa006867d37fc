#pragma once

#include "platform/foundation/Format.h"

#include <optional>

// One place in a format where an argument goes: "%2$+05.1f".
struct Placeholder {
    qsizetype begin = 0;
    qsizetype end = 0;
    std::size_t argumentIndex = 0;
    char16_t conversion = 0;
    QString flags;
    int width = 0;
    std::optional<int> precision;

    // In the order of the text. "%%" is one of them, without an argument.
    static std::vector<Placeholder> in(const QString& text);

    bool accepts(const FormatArgument& argument) const;
    QString fill(const FormatArgument& argument, const Locale& locale) const;
};

// The argument as it is, for a placeholder that expected something else.
QString plainText(const FormatArgument& argument);
