#pragma once

#include <QString>

#include <initializer_list>
#include <optional>
#include <utility>
#include <vector>

// The header lines of a request or a reply, in order. Names are the same in any letter case.
class HTTPHeaders {
public:
    using Field = std::pair<QString, QString>;

    HTTPHeaders() = default;
    HTTPHeaders(std::initializer_list<Field> fields);

    std::optional<QString> value(const QString& name) const;
    // Replaces an earlier value of that name.
    void set(const QString& name, const QString& value);
    // Adds to an earlier value of that name, behind a comma.
    void append(const QString& name, const QString& value);

    auto begin() const { return fields.begin(); }
    auto end() const { return fields.end(); }

    bool operator==(const HTTPHeaders&) const = default;

private:
    Field* find(const QString& name);

    std::vector<Field> fields;
};
