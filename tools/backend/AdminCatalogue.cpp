// What the admin console does with tags, galleries and feeds.

#include "tools/backend/Call.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Requests call some members otherwise than records do. What is not translated is called in English what it is called
// here, since people see translations only.
Calls::Handler withStoredNames(const Calls::Handler& handler) {
    // The handler is captured by value because the returned function lives on in the table, long
    // after the argument is gone.
    return [handler](Call& call) {
        QJsonObject body = call.body;
        if (body.contains(u"translations")) body[u"translationsMap"] = body.take(u"translations");
        // A body without an id is a new record and gets {"en": name} when it brings no
        // translations. An update gets that only if it sends empty translations. One that does not
        // mention them leaves the stored ones alone.
        const bool isNew = !body.contains(u"id");
        if ((isNew || body.contains(u"translationsMap")) && body[u"translationsMap"].toObject().isEmpty())
            body[u"translationsMap"] = QJsonObject{{u"en"_s, body[u"name"]}};
        const QJsonObject range = body.take(u"dateRange").toObject();
        // {"from": a, "to": b} is stored as the array [a, b], so the order matters.
        if (!range.isEmpty()) body[u"timeCustomFilter"] = QJsonArray{range[u"from"], range[u"to"]};
        // The handler sees the translated body in a call of its own, and the caller's body stays
        // as it came.
        Call stored = call.with(body);
        return handler(stored);
    };
}

Answer createTag(Call& call) {
    // One more than the highest number in use: 3 and 7 give 8, an empty list gives 1. Gaps are not
    // filled.
    qint64 last = 0;
    for (const auto& tag : call.records[u"tags"_s])
        last = std::max(last, tag[u"identifier"].toInteger());
    return create("tags", {{u"identifier"_s, last + 1}})(call);
}

// There is no translator here: the other languages get the text as it is.
Calls::Handler translate(const char* list) {
    return [list](Call& call) {
        QJsonArray& records = call.records[QString::fromLatin1(list)];
        const qsizetype place = placeOf(records, call.body[u"id"].toString());
        QJsonObject record = records[place].toObject();
        QJsonObject translations = record.value(u"translationsMap").toObject();
        for (const QString& language : {u"en"_s, u"ru"_s, u"de"_s, u"es"_s}) {
            // Texts that exist stay unless overwrite is set. Without a sourceText the name of the
            // record is taken.
            if (call.body[u"overwrite"].toBool() || !translations.contains(language))
                translations[language] = call.body[u"sourceText"].toString(record.value(u"name").toString());
        }
        record[u"translationsMap"] = translations;
        // `record` is a copy, so it has to be put back at its place.
        records[place] = record;
        return Answer{QJsonObject{{u"translationsMap"_s, translations}}};
    };
}

// Turns the gallery's settings into a search request and runs the handler registered for that
// path, so the preview goes by the same rules as the search itself.
Answer preview(Call& call) {
    QJsonObject search = call.body;
    QString path = u"projects/search"_s;
    if (call.body[u"filterMode"] == u"vector"_s) {
        path = u"search/semantic"_s;
        search[u"query"] = call.body[u"vectorQuery"];
    } else {
        search[u"sort"] = call.body[u"projectSort"];
        search[u"filter"] = QJsonObject{{u"tags"_s, call.body[u"filterTags"].toArray()},
                                        {u"combineTags"_s, call.body[u"combineTags"].toArray()},
                                        {u"projectIds"_s, call.body[u"projectIds"].toArray()}};
    }
    Call inner = call.with(search);
    const Answer found = (*Calls::find(path))(inner);
    QJsonArray projects;
    // A search may answer with a plain list or with an object that has the list in "items". Both
    // are read here.
    for (const auto& each : found.data.isArray() ? found.data.toArray() : found.data[u"items"].toArray()) {
        QJsonObject project = shown(each.toObject());
        project.remove(u"score");
        projects.append(project);
    }
    return {projects, found.meta};
}

// Says how many were worked on, which is all that happens here.
Answer process(Call& call) {
    return {QJsonObject{{u"processed"_s, call.body[u"ids"].toArray().size()}}};
}

// Tags and galleries pass through withStoredNames() when created or updated. Feed configs do not,
// so their members are stored under the names in the request.
const Calls calls{
    {"admin/tags/create", withStoredNames(createTag)},
    {"admin/tags/update", withStoredNames(updateById("tags"))},
    {"admin/tags/delete", removeById("tags")},
    {"admin/tags/autoTranslate", translate("tags")},
    {"admin/tags/retranslate", process},

    {"admin/galleries/create", withStoredNames(create("galleries"))},
    {"admin/galleries/update", withStoredNames(updateById("galleries"))},
    {"admin/galleries/delete", removeById("galleries")},
    {"admin/galleries/preview", preview},
    {"admin/galleries/autoTranslate", translate("galleries")},
    {"admin/galleries/retranslate", process},
    {"admin/galleries/reembed", process},

    {"admin/feed/configs/getAll", [](Call& call) { return Answer{call.records[u"feedConfigs"_s]}; }},
    {"admin/feed/configs/create", create("feedConfigs")},
    {"admin/feed/configs/update", updateById("feedConfigs")},
    {"admin/feed/configs/delete", removeById("feedConfigs")},
};

} // namespace
