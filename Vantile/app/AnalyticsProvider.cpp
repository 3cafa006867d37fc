#include "Vantile/app/AnalyticsProvider.h"

#include "platform/foundation/Analytics.h"

void AnalyticsProvider::reportEvent(const QString& event, const QString& key, const std::optional<QString>& value,
                                    std::optional<double> number) {
    Value content = value ? Value(*value) : number ? Value(*number) : Value("");
    if (value && number) {
        Value::Member members[] = {{*value, *number}};
        content = Value::object(members);
    }
    ::reportEvent(event, {{key, content}});
}
