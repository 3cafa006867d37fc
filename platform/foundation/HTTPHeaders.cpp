#include "platform/foundation/HTTPHeaders.h"

#include <algorithm>

using namespace Qt::StringLiterals;

HTTPHeaders::HTTPHeaders(std::initializer_list<Field> fields) {
    for (const auto& [name, value] : fields)
        set(name, value);
}

HTTPHeaders::Field* HTTPHeaders::find(const QString& name) {
    const auto found = std::find_if(fields.begin(), fields.end(), [&](const Field& field) {
        return field.first.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == fields.end() ? nullptr : &*found;
}

std::optional<QString> HTTPHeaders::value(const QString& name) const {
    const auto* field = const_cast<HTTPHeaders*>(this)->find(name);
    return field ? std::optional(field->second) : std::nullopt;
}

void HTTPHeaders::set(const QString& name, const QString& value) {
    if (auto* field = find(name)) {
        field->second = value;
    } else {
        fields.emplace_back(name, value);
    }
}

void HTTPHeaders::append(const QString& name, const QString& value) {
    auto* field = find(name);
    set(name, field ? field->second + u", "_s + value : value);
}
