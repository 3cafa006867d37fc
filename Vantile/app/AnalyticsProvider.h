#pragma once

#include <QString>

#include <optional>

namespace AnalyticsProvider {

// One thing that a person did: {key: ""}, {key: value}, {key: number} or {key: {value: number}}.
void reportEvent(const QString& event, const QString& key, const std::optional<QString>& value = {},
                 std::optional<double> number = {});

} // namespace AnalyticsProvider
