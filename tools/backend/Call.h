#pragma once

#include "tools/backend/Records.h"

#include <QByteArray>
#include <QJsonValue>

#include <functional>
#include <initializer_list>
#include <optional>
#include <utility>

// One call below "api/v2/".
struct Call {
    QString path;
    const QJsonObject body;               // asking a variable one for a missing member would add it
    QMap<QByteArray, QByteArray> headers; // names in small letters
    Records& records;

    Call with(const QJsonObject& other) const { return {path, other, headers, records}; }
};

// What goes into the envelope. A missing `data` is a success without data.
struct Answer {
    QJsonValue data = QJsonValue::Undefined;
    QJsonObject meta = {};
};

// Becomes an envelope with an error.
struct Refusal {
    int status;
    QString code;
    QString message;
};

// What the server can answer. A file lists its calls in a table of its own, and nothing else needs to know:
//
//     const Calls calls{
//         {"tags/search", [](Call& call) { return page(call, call.records["tags"]); }},
//         {"admin/tags/delete", removeById("tags")},
//     };
//
// A path without an entry is answered from the file data/<path>.json, whose whole content is the data.
class Calls {
public:
    using Handler = std::function<Answer(Call&)>;

    Calls(std::initializer_list<std::pair<const char*, Handler>> calls);

    static const Handler* find(const QString& path);
};

// The part that "offset" and "limit" ask for, with what the meta says about the rest.
Answer page(const Call& call, const QJsonArray& all);

// For records that have an "_id". The body names one by "id"; create and update take the other members as they are, and
// a new record has the defaults too.
Calls::Handler getById(const char* list);
Calls::Handler create(const char* list, const QJsonObject& defaults = {});
Calls::Handler updateById(const char* list);
Calls::Handler removeById(const char* list);

// As records have it.
QString now();
void stamp(QJsonObject& record, std::initializer_list<const char*> dates);

// A project as replies show it. Stored ones also have the words that searches go by.
QJsonObject shown(QJsonObject project);

// A project whose day comes while the server runs is published then.
void publishDue(Call& call);

// Where the record stands; a Refusal when there is none.
qsizetype placeOf(const QJsonArray& list, const QString& id);
