#pragma once

#include "platform/foundation/RawValue.h"

class QString;

// How typed text is shown.
enum class TextCase : int { normal, uppercase, lowercase };
constexpr auto allCases(TextCase) {
    return std::array{TextCase::normal, TextCase::uppercase, TextCase::lowercase};
}

QString cased(const QString& text, TextCase textCase);
