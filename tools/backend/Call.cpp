/*
 * Keeps the table from call paths to handlers, and the parts that handlers are built from: paging,
 * dates and the usual reading and changing of records. A Calls object fills the table while it is
 * constructed, and find looks there when a request comes. The functions that make handlers only
 * remember the name of a list; the list itself is fetched from the records of the call at hand.
 */
#include "tools/backend/Call.h"

#include <QUuid>

using namespace Qt::StringLiterals;

namespace {

// Created at first use, because the Calls objects of other files are constructed at program start
// in no fixed order and need the table to exist.
QMap<QString, Calls::Handler>& table() {
    static QMap<QString, Calls::Handler> table;
    return table;
}

// A null removes the member: {"id": "x", "name": null} deletes the name. The date is set last, so
// changes can't supply their own.
void merge(QJsonObject& record, const QJsonObject& changes) {
    for (auto each = changes.begin(); each != changes.end(); ++each) {
        if (each.key() == u"id") continue;
        if (each.value().isNull()) {
            record.remove(each.key());
        } else {
            record[each.key()] = each.value();
        }
    }
    record[u"updatedAt"] = now();
}

} // namespace

Calls::Calls(std::initializer_list<std::pair<const char*, Handler>> calls) {
    for (const auto& [path, handler] : calls)
        table()[QString::fromLatin1(path)] = handler;
}

const Calls::Handler* Calls::find(const QString& path) {
    const auto found = table().constFind(path);
    return found == table().constEnd() ? nullptr : &*found;
}

Answer page(const Call& call, const QJsonArray& all) {
    // The offset is bounded first, so that the upper bound of the limit can't be negative. Of 10
    // records, offset 8 and limit 5 give 2 records and no more to come. Without a limit the whole
    // rest is returned, and the meta names the bounded values.
    const qsizetype offset = std::clamp<qsizetype>(call.body[u"offset"].toInteger(), 0, all.size());
    const qsizetype limit = std::clamp<qsizetype>(call.body[u"limit"].toInteger(all.size()), 0, all.size() - offset);
    QJsonArray part;
    for (qsizetype i = 0; i < limit; ++i)
        part.append(all[offset + i]);
    return {part,
            {{u"total"_s, all.size()},
             {u"limit"_s, limit},
             {u"offset"_s, offset},
             {u"hasMore"_s, offset + limit < all.size()}}};
}

QString now() {
    return currentTime().toString(Qt::ISODate);
}

void stamp(QJsonObject& record, std::initializer_list<const char*> dates) {
    for (const char* date : dates)
        record[QLatin1String(date)] = now();
}

QJsonObject shown(QJsonObject project) {
    project.remove(u"words");
    return project;
}

qsizetype placeOf(const QJsonArray& list, const QString& id) {
    for (qsizetype i = 0; i < list.size(); ++i) {
        if (list[i][u"_id"].toString() == id) return i;
    }
    throw Refusal{404, u"not_found"_s, u"There is no record with the id "_s + id};
}

Calls::Handler getById(const char* list) {
    return [list](Call& call) {
        const QJsonArray& records = call.records[QString::fromLatin1(list)];
        return Answer{records[placeOf(records, call.body[u"id"].toString())]};
    };
}

Calls::Handler create(const char* list, const QJsonObject& defaults) {
    return [list, defaults](Call& call) {
        QJsonObject record{{u"_id"_s, QUuid::createUuid().toString(QUuid::WithoutBraces)}, {u"createdAt"_s, now()}};
        // The defaults go first, so the body overrides them, or removes one with a null.
        merge(record, defaults);
        merge(record, call.body);
        call.records[QString::fromLatin1(list)].prepend(record);
        return Answer{record};
    };
}

Calls::Handler updateById(const char* list) {
    return [list](Call& call) {
        QJsonArray& records = call.records[QString::fromLatin1(list)];
        const qsizetype place = placeOf(records, call.body[u"id"].toString());
        // This is a copy, so it has to be written back to its place below.
        QJsonObject record = records[place].toObject();
        merge(record, call.body);
        records[place] = record;
        return Answer{record};
    };
}

Calls::Handler removeById(const char* list) {
    return [list](Call& call) {
        QJsonArray& records = call.records[QString::fromLatin1(list)];
        records.removeAt(placeOf(records, call.body[u"id"].toString()));
        return Answer{QJsonObject{{u"deleted"_s, true}}};
    };
}
