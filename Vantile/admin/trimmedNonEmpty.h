#pragma once

#include <QString>

#include <optional>

// What is left without the blanks around it; none if that is nothing.
inline std::optional<QString> trimmedNonEmpty(const std::optional<QString>& text) {
    const QString trimmed = text.value_or(QString()).trimmed();
    return trimmed.isEmpty() ? std::nullopt : std::optional(trimmed);
}
