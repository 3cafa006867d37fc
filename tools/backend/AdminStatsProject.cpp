// All about one project.

#include "tools/backend/Stats.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

// Answers one admin call with everything known about a single project. `detail` looks the record
// up through another registered call and hands it to helpers that each build one section of the
// reply. Numbers of use come from `Uses`, galleries are found by running a project search for each
// of them, and recent work is traced from the project to its uploads and from these to tasks. The
// call stays const in the helpers, so nested calls run on changed copies.
QJsonObject find(const Call& call, const QString& id) {
    // A named copy is needed: handlers take a non-const `Call&`, as `detail` does, and `call` is
    // const here.
    Call get = call.with({{u"id"_s, id}});
    // The path has to be registered, because the result of `find` is dereferenced at once. Data
    // that is not an object becomes an empty one.
    return (*Calls::find(u"admin/projects/get"_s))(get).data.toObject();
}

// The members that the record has, under the same names.
QJsonObject taken(const QJsonValue& record, std::initializer_list<const char*> members) {
    QJsonObject result;
    for (const char* member : members) {
        const QJsonValue value = record[QLatin1String(member)];
        // Missing and null are treated alike and leave no key behind. False, 0 and an empty string
        // are values and are kept.
        if (!value.isUndefined() && !value.isNull()) result[QLatin1String(member)] = value;
    }
    return result;
}

// A record without text in `updatedAt` falls back to its creation time, and one with neither gives
// an empty string. `operations` also uses this as its sort key.
QString updatedAt(const QJsonValue& record) {
    return record[u"updatedAt"].toString(record[u"createdAt"].toString());
}

QJsonObject summary(const Call& call, const QJsonObject& project, const Period& period, const QJsonArray& days) {
    // About 27 years, which stands for all time.
    constexpr qint64 allDays = 10'000;
    const Uses ever(call, lastDays(call, allDays));
    const Uses uses(call, period);
    const auto isActive = [](const QJsonValue& day) {
        // A missing number reads as 0, so one favorite without a download is enough to make a day
        // active.
        return day[u"downloads"].toInt() + day[u"favorites"].toInt() > 0;
    };
    // The averages divide by the length of the period, not by the active days: 30 downloads in a
    // period of 10 days give 3.0 even if all fell on one day. The casts keep the fraction.
    return {{u"downloadsInRange"_s, uses.downloads(project)},
            {u"favoritesInRange"_s, uses.favorites(project)},
            {u"downloadsAllTime"_s, ever.downloads(project)},
            {u"favoritesAllTime"_s, ever.favorites(project)},
            {u"activeDays"_s, filtered(days, isActive).size()},
            {u"averageDailyDownloads"_s, double(uses.downloads(project)) / double(period.days.count)},
            {u"averageDailyFavorites"_s, double(uses.favorites(project)) / double(period.days.count)}};
}

QJsonArray languages(const Call& call, const QJsonObject& project, const Period& period) {
    // Many lines can share a language, and the set makes sure that each is counted and listed
    // once.
    QSet<QString> names;
    for (const Numbers::Line& line : call.records.numbers().lines)
        names.insert(line.language);
    QJsonArray found;
    for (const QString& name : std::as_const(names)) {
        const Uses uses(call, period, name);
        // Languages without any use of this project are left out. One with favorites but no
        // downloads stays, and is ranked with 0.
        if (uses.downloads(project) + uses.favorites(project) == 0) continue;
        found.append(QJsonObject{
            {u"lang"_s, name}, {u"downloads"_s, uses.downloads(project)}, {u"favorites"_s, uses.favorites(project)}});
    }
    return ranked(found, [](const QJsonValue& language) { return language[u"downloads"].toInteger(); });
}

QJsonArray tags(const Call& call, const QJsonObject& project) {
    QJsonArray found;
    for (const auto& identifier : project[u"tags"].toArray()) {
        QJsonObject tag;
        for (const auto& record : call.records[u"tags"_s]) {
            // The search goes on after a match, so the last record with this identifier wins.
            if (record[u"identifier"] == identifier) tag = taken(record, {"name", "emoji", "hidden"});
        }
        // Set after the search, because a match replaces the whole object. A tag without a record
        // is still listed, with its id alone.
        tag[u"tagId"] = identifier;
        found.append(tag);
    }
    return found;
}

QJsonObject quality(const QJsonObject& project) {
    // Flags come out in the order of this table: a project without author and tags gets
    // "missingAuthor", then "tagless".
    const std::pair<const char*, bool> flaws[]{{"missingPreview", lacks(project, u"previewUrl")},
                                               {"missingAuthor", lacks(project, u"author")},
                                               {"tagless", project[u"tags"].toArray().isEmpty()},
                                               {"overdueScheduled", isOverdue(project)}};
    QJsonArray flags;
    for (const auto& [name, is] : flaws) {
        if (is) flags.append(QLatin1String(name));
    }
    return {{u"hasPreview"_s, !lacks(project, u"previewUrl")}, {u"hasAuthor"_s, !lacks(project, u"author")},
            {u"isPublished"_s, isPublished(project)},          {u"hasScheduledAt"_s, !lacks(project, u"scheduledAt")},
            {u"isOverdueScheduled"_s, isOverdue(project)},     {u"flags"_s, flags}};
}

// The galleries that show the project, with the layouts and promotions that show one of these.
QJsonObject relations(const Call& call, const QJsonObject& project, qint64 limit) {
    QJsonArray galleries;
    // Names of the matching galleries by id. The first loop fills this and the next two read it,
    // so the galleries have to come first.
    QHash<QString, QString> names;
    for (const auto& gallery : call.records[u"galleries"_s]) {
        // The search decides what a gallery shows, not the id list in its record. This costs one
        // nested call for each gallery.
        Call search = call.with({{u"galleryId"_s, gallery[u"_id"]}, {u"projectType"_s, project[u"projectType"]}});
        const QJsonArray inside = (*Calls::find(u"projects/searchBySource"_s))(search).data.toArray();
        if (std::ranges::none_of(inside, [&](const auto& each) { return each[u"_id"] == project[u"_id"]; })) continue;
        names[gallery[u"_id"].toString()] = gallery[u"name"].toString();
        QJsonObject row = taken(gallery, {"name", "emoji", "filterMode"});
        row[u"galleryId"] = gallery[u"_id"];
        // A gallery that doesn't say is taken as published, while `pin` and `test` default to
        // false.
        row[u"published"] = gallery[u"published"].toBool(true);
        row[u"pin"] = gallery[u"pin"].toBool();
        row[u"test"] = gallery[u"test"].toBool();
        row[u"projectIdsCount"] = gallery[u"projectIds"].toArray().size();
        row[u"filterTagsCount"] = gallery[u"filterTags"].toArray().size();
        row[u"updatedAt"] = updatedAt(gallery);
        galleries.append(row);
    }

    QJsonArray layouts;
    for (const auto& layout : call.records[u"feedConfigs"_s]) {
        QJsonArray matched;
        for (const auto& slot : layout[u"contentLayout"].toArray()) {
            QJsonArray ids = slot[u"config"][u"ids"].toArray();
            // A slot can name galleries in `ids` or one in `id`, so both go into one list. Without
            // an `id` this adds a null, which reads as empty text below.
            ids.append(slot[u"config"][u"id"]);
            for (const auto& id : std::as_const(ids)) {
                // A gallery that sits in two slots is added twice.
                if (slot[u"type"] == u"gallery"_s && names.contains(id.toString())) matched.append(id);
            }
        }
        if (matched.isEmpty()) continue;
        QJsonObject row = taken(layout, {"name", "lang", "isActive", "main", "test"});
        row[u"feedConfigId"] = layout[u"_id"];
        row[u"matchedGalleryIds"] = matched;
        row[u"updatedAt"] = updatedAt(layout);
        layouts.append(row);
    }

    QJsonArray promotions;
    for (const auto& promotion : call.records[u"promotions"_s]) {
        const QString gallery = promotion[u"galleryId"].toString();
        // Checked before `names[gallery]` is read below, since that operator would insert an
        // unknown key.
        if (!names.contains(gallery)) continue;
        QJsonObject row = taken(promotion, {"galleryId", "position", "priority", "isActive", "sourceType", "holidayKey",
                                            "name", "startDate", "endDate", "dateRanges"});
        row[u"promotionId"] = promotion[u"_id"];
        row[u"galleryName"] = names[gallery];
        row[u"updatedAt"] = updatedAt(promotion);
        promotions.append(row);
    }
    // Counts are taken before the limit is applied: 25 galleries with a limit of 20 are still
    // counted as 25.
    return {{u"counts"_s, QJsonObject{{u"galleries"_s, galleries.size()},
                                      {u"feedConfigs"_s, layouts.size()},
                                      {u"promotions"_s, promotions.size()}}},
            {u"galleries"_s, firstOf(galleries, limit)},
            {u"feedConfigs"_s, firstOf(layouts, limit)},
            {u"promotions"_s, firstOf(promotions, limit)}};
}

// What was done to the project lately.
QJsonObject operations(const Call& call, const QJsonValue& id, qint64 days, qint64 limit) {
    QJsonArray uploads;
    // Ids that a task may refer to: the project itself and, after the loop, each of its uploads.
    QJsonArray entities{id};
    for (const auto& upload : call.records[u"uploads"_s]) {
        // An upload belongs to the project if it was aimed at it or resulted in it.
        if (upload[u"project"][u"targetProjectId"] != id && upload[u"result"][u"projectId"] != id) continue;
        // Has to come before the age check, so that a recent task of an old upload is found. With
        // 30 days, an upload last changed 40 days ago is left out, but its task from yesterday is
        // listed.
        entities.append(upload[u"_id"]);
        if (isOlder(upload, u"updatedAt", days)) continue;
        QJsonObject row = taken(upload, {"kind", "status", "attempts", "createdAt", "updatedAt", "processingStartedAt",
                                         "processingFinishedAt"});
        row[u"uploadId"] = upload[u"_id"];
        row[u"originalName"] = upload[u"file"][u"originalName"];
        // Name in the reply, the object to read from, and the member's name in there.
        const std::tuple<const char*, QJsonValue, const char*> nested[]{
            {"targetProjectId", upload[u"project"], "targetProjectId"},
            {"resultProjectId", upload[u"result"], "projectId"},
            {"errorMessage", upload[u"error"], "message"}};
        for (const auto& [name, object, member] : nested) {
            if (!lacks(object, QString::fromLatin1(member))) row[QLatin1String(name)] = object[QLatin1String(member)];
        }
        uploads.append(row);
    }
    const QJsonArray tasks = filtered(call.records[u"tasks"_s], [&](const QJsonValue& task) {
        return entities.contains(task[u"entityId"]) && !isOlder(task, u"updatedAt", days);
    });
    // The ranking reads `updatedAt` and `createdAt` from the rows, so both must stay among the
    // members taken above.
    return {{u"counts"_s, QJsonObject{{u"uploads"_s, uploads.size()}, {u"backgroundTasks"_s, tasks.size()}}},
            {u"uploads"_s, firstOf(ranked(uploads, updatedAt), limit)},
            {u"backgroundTasks"_s, firstOf(ranked(tasks, updatedAt), limit)}};
}

Answer detail(Call& call) {
    const QJsonObject project = find(call, call.body[u"projectId"].toString());
    const Period period = periodOf(call);
    const qint64 recentDays = numberOf(call, "recentActivityDays", 30);
    const qint64 limit = numberOf(call, "relatedLimit", 20);
    // Computed once and used twice, so the active days in the summary match the series in the
    // reply.
    const QJsonObject daily = series(call, period, {project});
    return {QJsonObject{
        {u"generatedAt"_s, now()},
        {u"appliedFilters"_s, QJsonObject{{u"projectId"_s, project[u"_id"]},
                                          {u"timeRange"_s, timeRangeOf(call)},
                                          {u"recentActivityDays"_s, recentDays},
                                          {u"relatedLimit"_s, limit}}},
        {u"project"_s, shown(project)},
        {u"summary"_s, summary(call, project, period, daily[u"daily"].toArray())},
        {u"series"_s, daily},
        {u"breakdowns"_s,
         QJsonObject{{u"languages"_s, languages(call, project, period)}, {u"tags"_s, tags(call, project)}}},
        {u"quality"_s, quality(project)},
        {u"relations"_s, relations(call, project, limit)},
        {u"operations"_s, operations(call, project[u"_id"], recentDays, limit)},
    }};
}

const Calls calls{{"admin/stats/projects/detail", detail}};

} // namespace
