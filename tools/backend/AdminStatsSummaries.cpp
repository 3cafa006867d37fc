// The catalogue at a glance.

#include "tools/backend/Stats.h"

using namespace Qt::StringLiterals;

namespace {

// What another call answers to this filter, with other members in the body.
QJsonValue report(const Call& call, const char* path, const QJsonObject& changes) {
    // Starts from the caller's body, so that its filters hold for the other report too. Members in
    // `changes` replace those of the same name.
    QJsonObject body = call.body;
    for (auto each = changes.begin(); each != changes.end(); ++each)
        body[each.key()] = each.value();
    Call other = call.with(body);
    // Found while a call is answered, so the tables of the other files need not be built before
    // this one. The path has to be registered, as the result is dereferenced.
    return (*Calls::find(u"admin/stats/"_s + QLatin1String(path)))(other).data;
}

QJsonObject appliedFilters(const Call& call) {
    QJsonObject filters{{u"projectType"_s, call.body[u"projectType"].toString(u"template"_s)},
                        {u"includeTest"_s, call.body[u"includeTest"].toBool()}};
    // Has no default: it is echoed just when it was sent, so that no filter can be told from
    // false.
    if (call.body.contains(u"paid")) filters[u"paid"] = call.body[u"paid"];
    return filters;
}

QJsonObject change(qint64 current, qint64 previous) {
    const qint64 delta = current - previous;
    // Growth from 0 is measured against the current value, at least 1: from 0 to 5 is 100 percent
    // and from 0 to 0 is 0, with no division by zero. From 8 to 12 is 50 percent.
    const double base = double(previous ? previous : std::max<qint64>(current, 1));
    return {{u"current"_s, current},
            {u"previous"_s, previous},
            {u"delta"_s, delta},
            {u"deltaPct"_s, 100 * double(delta) / base}};
}

Answer content(Call& call) {
    const QJsonArray all = countedProjects(call);
    const QJsonArray published = filtered(all, isPublished);
    const Period period = periodOf(call);
    const Uses uses(call, period);
    // The window of the same length just before: 30 days that end today are compared with the 30
    // days before them.
    const Uses before(call, lastDays(call, period.days.count, period.days.ago + period.days.count));
    qint64 downloads = 0;
    qint64 favorites = 0;
    qint64 downloadsBefore = 0;
    qint64 favoritesBefore = 0;
    // Adds up all counted projects, published or not, whereas the active ones are counted among
    // the published.
    for (const auto& project : all) {
        downloads += uses.downloads(project);
        favorites += uses.favorites(project);
        downloadsBefore += before.downloads(project);
        favoritesBefore += before.favorites(project);
    }

    const auto count = [](const QJsonArray& projects, const auto& isCounted) {
        return qint64(filtered(projects, isCounted).size());
    };
    // Returns the number of uses, and anything but 0 counts as active.
    const auto isActive = [&](const QJsonValue& project) { return uses.downloads(project) + uses.favorites(project); };
    const auto isNew = [&](const QJsonValue& project) {
        return !isOlder(project, u"publishedAt", numberOf(call, "recentDays", 30));
    };
    const qint64 active = count(published, isActive);
    const qint64 paid = count(all, [](const QJsonValue& project) { return project[u"paid"].toBool(); });
    // Those with a preview are the rest, so the two numbers in the inventory add up to the total.
    const qint64 blind = count(all, [](const QJsonValue& project) { return lacks(project, u"previewUrl"); });
    const QJsonArray latest =
        ranked(published, [](const QJsonValue& project) { return project[u"publishedAt"].toString(); });

    QJsonObject filters = appliedFilters(call);
    filters[u"timeRange"] = timeRangeOf(call);
    // The nested reports see the same filters as this one. Each highlight gets a limit of its own
    // in place of one in the body, and the two quality counts use `total`, which paging doesn't
    // change.
    return {QJsonObject{
        {u"generatedAt"_s, now()},
        {u"appliedFilters"_s, filters},
        {u"kpis"_s, QJsonObject{{u"downloads"_s, change(downloads, downloadsBefore)},
                                {u"favorites"_s, change(favorites, favoritesBefore)},
                                {u"publishedProjects"_s, published.size()},
                                {u"activeProjects"_s, active}}},
        {u"series"_s, series(call, period, all)},
        {u"inventory"_s,
         QJsonObject{
             {u"totalProjects"_s, all.size()},
             {u"publishedProjects"_s, published.size()},
             {u"activeProjects"_s, active},
             {u"newPublishedProjects"_s, count(published, isNew)},
             {u"scheduledProjects"_s,
              count(all, [](const QJsonValue& project) { return !lacks(project, u"scheduledAt"); })},
             {u"overdueScheduledProjects"_s, count(all, isOverdue)},
             {u"paidProjects"_s, paid},
             {u"freeProjects"_s, all.size() - paid},
             {u"withPreviewProjects"_s, all.size() - blind},
             {u"withoutPreviewProjects"_s, blind},
         }},
        {u"quality"_s, QJsonObject{{u"lowPerformerCount"_s, report(call, "projects/lowPerformers", {})[u"total"]},
                                   {u"taglessCount"_s, report(call, "projects/tagless", {})[u"total"]}}},
        {u"highlights"_s,
         QJsonObject{
             {u"topProjects"_s, report(call, "projects/top", {{u"limit"_s, numberOf(call, "topLimit", 8)}})[u"items"]},
             {u"trendingProjects"_s,
              report(call, "projects/trending", {{u"limit"_s, numberOf(call, "trendingLimit", 6)}})[u"items"]},
             {u"topTags"_s, report(call, "tags/top", {{u"limit"_s, numberOf(call, "tagLimit", 6)}})[u"items"]},
             {u"latestPublished"_s, shownAll(firstOf(latest, numberOf(call, "topLimit", 8)))},
         }},
    }};
}

// The members of `rules` where the body has none.
QJsonObject with(QJsonObject rules, const QJsonValue& changes) {
    // Anything that isn't an object becomes an empty one and leaves the defaults alone.
    const QJsonObject object = changes.toObject();
    // Sent members win: `maxDownloads` 3 replaces the 10 and the other defaults stay. Members
    // without a default are passed on too.
    for (auto each = object.begin(); each != object.end(); ++each)
        rules[each.key()] = each.value();
    return rules;
}

Answer quality(Call& call) {
    const qint64 limit = numberOf(call, "sampleLimit", 5);
    // The same defaults as in the report itself. The content summary sends no rules and relies on
    // those, so the two places have to agree for equal counts.
    const QJsonObject low =
        with({{u"minAgeDays"_s, 14}, {u"windowDays"_s, 30}, {u"maxDownloads"_s, 10}, {u"maxFavorites"_s, 2}},
             call.body[u"qualityRules"][u"lowPerformers"]);
    const QJsonObject tagless = with({{u"minAgeDays"_s, 0}}, call.body[u"qualityRules"][u"tagless"]);

    QJsonObject counts;
    QJsonObject samples;
    // Files count and sample under one name, so that both objects in the reply have the same keys.
    const auto add = [&](const QString& name, qint64 count, const QJsonValue& sample) {
        counts[name] = count;
        samples[name] = sample;
    };
    const auto addReport = [&](const QString& name, QJsonObject rules) {
        // `rules` is a copy, so this limit doesn't show up among the rules in the reply.
        rules[u"limit"] = limit;
        // The name is also the end of the report's path, so it can't be changed freely. The
        // temporary text behind `qPrintable` lives until the call returns.
        const QJsonValue found = report(call, qPrintable(u"projects/"_s + name), rules);
        // The count is the report's total, since the items are cut to the sample.
        add(name, found[u"total"].toInteger(), found[u"items"]);
    };
    // For checks without a report of their own. They are counted in full, and just the sample is
    // converted for the reply.
    const auto addThose = [&](const QString& name, const auto& isMeant) {
        const QJsonArray found = filtered(countedProjects(call), isMeant);
        add(name, found.size(), shownAll(firstOf(found, limit)));
    };
    addReport(u"lowPerformers"_s, low);
    addReport(u"tagless"_s, tagless);
    addThose(u"missingPreview"_s, [](const QJsonValue& project) { return lacks(project, u"previewUrl"); });
    addThose(u"missingAuthor"_s, [](const QJsonValue& project) { return lacks(project, u"author"); });
    addThose(u"overdueScheduled"_s, isOverdue);
    return {QJsonObject{{u"generatedAt"_s, now()},
                        {u"appliedFilters"_s, appliedFilters(call)},
                        {u"rules"_s, QJsonObject{{u"lowPerformers"_s, low}, {u"tagless"_s, tagless}}},
                        {u"counts"_s, counts},
                        {u"samples"_s, samples}}};
}

// Clients reach the two summaries by these paths.
const Calls calls{
    {"admin/stats/content/summary", content},
    {"admin/stats/quality/summary", quality},
};

} // namespace
