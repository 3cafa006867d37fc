#pragma once

#include "platform/foundation/Value.h"

#include <vector>

// What people do, by name: reportEvent("Permissions", {{"Photos", "Denied"}}). Nothing leaves this computer; the last
// thousand events wait in memory for whoever takes them.
struct AnalyticsEvent {
    QString name;
    Value parameters;

    bool operator==(const AnalyticsEvent&) const = default;
};

void reportEvent(const QString& name, std::vector<Value::Member> parameters = {});
std::vector<AnalyticsEvent> takeReportedEvents();
