// Which projects and tags are used most and least.

#include "tools/backend/Stats.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Ranks and filters projects and tags by how much they were used. `usesIn` binds a period and
// returns a function from a project to its counts, both overall and in the requested language. The
// top lists turn these into rows with a `metric`, by which `top` filters and sorts, and `trending`
// compares the same metric in two windows. The reports on little used and untagged projects filter
// the records directly and answer one page along with the total.
struct Count {
    qint64 downloads = 0;
    qint64 favorites = 0;

    void operator+=(const Count& other) {
        downloads += other.downloads;
        favorites += other.favorites;
    }
};

// Everywhere, and in the language that the body names.
struct Use {
    Count all;
    Count own;

    QJsonObject json(const Call& call) const {
        // The metric comes from the requested language, the plain counts from all of them. With
        // 100 downloads, 8 of them in that language, the row has `metric` 8 and `downloads` 100.
        // Anything but "favorites" means downloads.
        QJsonObject item{{u"metric"_s, call.body[u"metric"] == u"favorites"_s ? own.favorites : own.downloads},
                         {u"downloads"_s, all.downloads},
                         {u"favorites"_s, all.favorites}};
        if (call.body.contains(u"lang")) {
            item[u"langDownloads"] = own.downloads;
            item[u"langFavorites"] = own.favorites;
        }
        return item;
    }
};

std::function<Use(const QJsonValue&)> usesIn(const Call& call, const Period& period) {
    const Uses all(call, period);
    const Uses own(call, period, call.body[u"lang"].toString());
    // Captures by value, because the returned function outlives both locals.
    return [=](const QJsonValue& project) {
        return Use{{all.downloads(project), all.favorites(project)}, {own.downloads(project), own.favorites(project)}};
    };
}

// The best of those that were used at all.
QJsonArray top(const Call& call, const QJsonArray& items) {
    // Filter and sort key in one: a metric of 0 counts as false and drops the item.
    const auto metric = [](const QJsonValue& item) { return item[u"metric"].toInteger(); };
    return firstOf(ranked(filtered(items, metric), metric), numberOf(call, "limit", 20));
}

Answer topProjects(Call& call) {
    const auto use = usesIn(call, periodOf(call));
    QJsonArray items;
    for (const auto& project : countedProjects(call)) {
        QJsonObject item = use(project).json(call);
        item[u"projectId"] = project[u"_id"];
        item[u"project"] = shown(project.toObject());
        items.append(item);
    }
    return {QJsonObject{{u"timeRange"_s, timeRangeOf(call)}, {u"items"_s, top(call, items)}}};
}

Answer topTags(Call& call) {
    // What the projects with one tag add up to, and how many of them there are.
    struct Tag {
        Use use;
        qint64 projects = 0;
    };
    const auto use = usesIn(call, periodOf(call));
    const QJsonArray excluded = call.body[u"excludeTagIds"].toArray();
    std::map<qint64, Tag> tags;
    for (const auto& project : countedProjects(call)) {
        const Use count = use(project);
        // Skipped before the tags are visited, so `uniqueProjects` counts just the projects with
        // some use in the period, in whatever language.
        if (count.all.downloads + count.all.favorites == 0) continue;
        for (const auto& identifier : project[u"tags"].toArray()) {
            if (excluded.contains(identifier)) continue;
            // The first visit creates a tag with zero counts. A project counts in full for each of
            // its tags: 10 downloads with two tags add 10 to both, so the sum over tags can exceed
            // the real total.
            Tag& tag = tags[identifier.toInteger()];
            tag.use.all += count.all;
            tag.use.own += count.own;
            ++tag.projects;
        }
    }
    QJsonArray items;
    for (const auto& [identifier, tag] : tags) {
        QJsonObject item = tag.use.json(call);
        item[u"tagId"] = identifier;
        item[u"uniqueProjects"] = tag.projects;
        for (const auto& record : call.records[u"tags"_s]) {
            // Without a matching record the item has no `tag` member, just the id.
            if (record[u"identifier"].toInteger() == identifier) item[u"tag"] = record;
        }
        items.append(item);
    }
    return {QJsonObject{{u"timeRange"_s, timeRangeOf(call)}, {u"items"_s, top(call, items)}}};
}

// Projects that are used more than in the window before. They have to be new, but there in both windows.
Answer trending(Call& call) {
    const qint64 windowDays = numberOf(call, "windowDays", 7);
    const qint64 newSinceDays = numberOf(call, "newSinceDays", 60);
    const Period recent = lastDays(call, windowDays);
    // Equally long and moved back by its own length, so with 7 days it covers the week before the
    // recent one.
    const Period previous = lastDays(call, windowDays, windowDays);
    // Hides the function `now` in here, which is why the reply below calls `::now()`.
    const auto now = usesIn(call, recent);
    const auto before = usesIn(call, previous);
    QJsonArray items;
    for (const auto& project : countedProjects(call)) {
        // Read through `json`, so that the metric and language in the body apply here too.
        const qint64 is = now(project).json(call)[u"metric"].toInteger();
        const qint64 was = before(project).json(call)[u"metric"].toInteger();
        // With the defaults a project must be older than 13 days, to have been there in both
        // windows, but not older than 60. It needs 5 recent uses and real growth. Dropping those
        // with 0 before also keeps the divisions below valid.
        if (!isPublished(project) || isOlder(project, u"publishedAt", newSinceDays) ||
            !isOlder(project, u"publishedAt", 2 * windowDays - 1) || is < numberOf(call, "minRecent", 5) || is <= was ||
            was == 0)
            continue;
        // The root in the score lets size count along with growth. From 4 to 12 the ratio is 3 and
        // the score 8 / 2 = 4; from 100 to 300 the ratio is again 3, but the score 200 / 10 = 20.
        items.append(QJsonObject{{u"projectId"_s, project[u"_id"]},
                                 {u"recent"_s, is},
                                 {u"previous"_s, was},
                                 {u"delta"_s, is - was},
                                 {u"ratio"_s, double(is) / double(was)},
                                 {u"score"_s, double(is - was) / std::sqrt(double(was))},
                                 {u"project"_s, shown(project.toObject())}});
    }
    const auto score = [](const QJsonValue& item) { return item[u"score"].toDouble(); };
    return {QJsonObject{{u"asOf"_s, ::now()},
                        {u"windows"_s, QJsonObject{{u"recent"_s, recent.json()},
                                                   {u"previous"_s, previous.json()},
                                                   {u"tzOffsetMinutes"_s, numberOf(call, "tzOffsetMinutes", 0)},
                                                   {u"windowDays"_s, windowDays},
                                                   {u"newSinceDays"_s, newSinceDays}}},
                        {u"items"_s, firstOf(ranked(items, score), numberOf(call, "limit", 20))}}};
}

Answer lowPerformers(Call& call) {
    const qint64 windowDays = numberOf(call, "windowDays", 30);
    const Period period = lastDays(call, windowDays);
    // Counts all languages; `lang` and `metric` in the body have no effect on this report.
    const Uses uses(call, period);
    QJsonArray items;
    for (const auto& project : countedProjects(call)) {
        // Both maxima are inclusive: with the defaults, 10 downloads and 2 favorites still make a
        // low performer, 11 downloads don't. The minimum age spares projects that had little time
        // to be used.
        if (!isPublished(project) || !isOlder(project, u"publishedAt", numberOf(call, "minAgeDays", 14)) ||
            uses.downloads(project) > numberOf(call, "maxDownloads", 10) ||
            uses.favorites(project) > numberOf(call, "maxFavorites", 2))
            continue;
        QJsonObject item{{u"projectId"_s, project[u"_id"]},
                         {u"downloads"_s, uses.downloads(project)},
                         {u"favorites"_s, uses.favorites(project)},
                         {u"project"_s, shown(project.toObject())}};
        if (!lacks(project, u"publishedAt")) item[u"publishedAt"] = project[u"publishedAt"];
        items.append(item);
    }
    QJsonObject window = period.json();
    window[u"tzOffsetMinutes"] = numberOf(call, "tzOffsetMinutes", 0);
    window[u"windowDays"] = windowDays;
    // The total counts all matches, not just the page, and other summaries rely on it.
    return {QJsonObject{
        {u"asOf"_s, now()}, {u"window"_s, window}, {u"items"_s, page(call, items).data}, {u"total"_s, items.size()}}};
}

Answer tagless(Call& call) {
    // Filters the plain records and converts only the requested page for the reply.
    const QJsonArray found = filtered(countedProjects(call), [&](const QJsonValue& project) {
        return project[u"tags"].toArray().isEmpty() && isOlder(project, u"createdAt", numberOf(call, "minAgeDays", 0));
    });
    return {QJsonObject{{u"items"_s, shownAll(page(call, found).data.toArray())}, {u"total"_s, found.size()}}};
}

// The content and quality summaries look these up by path, so a renamed path has to be changed
// there as well.
const Calls calls{
    {"admin/stats/projects/top", topProjects},
    {"admin/stats/projects/trending", trending},
    {"admin/stats/projects/lowPerformers", lowPerformers},
    {"admin/stats/projects/tagless", tagless},
    {"admin/stats/tags/top", topTags},
};

} // namespace
