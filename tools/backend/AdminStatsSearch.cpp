// What people search for.

#include "tools/backend/Stats.h"

#include <QSet>

#include <cmath>
#include <map>
#include <numeric>

using namespace Qt::StringLiterals;

namespace {

// The larger model is for whole sentences.
bool needsLargeModel(const QString& words) {
    // Spaces are counted, not words: "red cat sofa" has two and stays with the smaller model, "red
    // cat on sofa" has three and gets the larger one.
    return words.count(u' ') > 2;
}

// Searches are spread evenly over a day, and the last one was as long ago as two are apart.
QDateTime lastHit(qint64 daysAgo, qint64 hits) {
    const QDateTime midnight(currentTime().date().addDays(-daysAgo), QTime(0, 0), Qt::UTC);
    // A past day has its full 86,400 seconds. Today has just those gone by since midnight UTC, so
    // that no search lies in the future.
    const qint64 seconds = daysAgo ? 24 * 3600 : midnight.secsTo(currentTime());
    // Three hits on a past day are 21,600 seconds apart, which puts the last at 18:00. The added 1
    // also rules out a division by zero.
    return midnight.addSecs(seconds - seconds / (hits + 1));
}

// One query, added up over all lines that differ just in case or in other respects than the text.
// An index in `days` is a number of days ago.
struct Query {
    QString words;
    std::vector<qint64> days; // today comes first
};

// With what some replies leave out.
QJsonArray queries(const Call& call) {
    std::map<QString, Query> found; // whatever the case of their letters
    for (const Numbers::Line& line : call.records.numbers().lines) {
        if (line.what != u"searches") continue;
        Query& query = found[line.of.toLower()];
        // The spelling met first is the one shown.
        if (query.words.isEmpty()) query.words = line.of;
        // Must come before the addition, which writes into `days` and stops at the shorter range.
        // Adding {2, 3, 4} to {1, 0} first makes it {1, 0, 0}, then {3, 3, 4}. It never shrinks,
        // so a shorter line leaves older days as they are.
        query.days.resize(std::max(query.days.size(), size_t(line.days.size())));
        std::ranges::transform(line.days, query.days, query.days.begin(), std::plus<>());
    }
    QJsonArray items;
    for (const auto& [normalized, query] : found) {
        const auto last = std::ranges::find_if(query.days, [](qint64 hits) { return hits > 0; });
        // Queries without a hit are dropped here, so both `last` and `first` point at a real day
        // below.
        if (last == query.days.end()) continue;
        const bool isLarge = needsLargeModel(normalized);
        // Searches from the oldest day, with any count but 0 taken as true. For {0, 2, 0, 5, 0}
        // the latest hit was 1 day ago, and this finds the 5, which `rend - first - 1` turns into
        // 3 days ago.
        const auto first = std::ranges::find_if(query.days.rbegin(), query.days.rend(), std::identity());
        items.append(QJsonObject{{u"query"_s, query.words},
                                 {u"normalizedQuery"_s, normalized},
                                 {u"hitCount"_s, std::accumulate(query.days.begin(), query.days.end(), qint64(0))},
                                 {u"lastHitAt"_s, lastHit(last - query.days.begin(), *last).toString(Qt::ISODate)},
                                 {u"firstHitDaysAgo"_s, qint64(query.days.rend() - first - 1)},
                                 {u"modelName"_s, isLarge ? u"clip-large"_s : u"clip-multilingual"_s},
                                 {u"dimension"_s, isLarge ? 768 : 512}});
    }
    call.records.fill(items);
    return items;
}

qint64 hits(const QJsonValue& query) {
    return query[u"hitCount"].toInteger();
}

// Works as a sort key because ISO times in UTC, as `lastHit` gives them, sort as text in order of
// time.
QString latest(const QJsonValue& query) {
    return query[u"lastHitAt"].toString();
}

// Meant as the last step before a reply: it removes `firstHitDaysAgo`, which `summary` still needs
// for its count of new queries.
QJsonArray listed(QJsonArray queries, qint64 limit) {
    queries = firstOf(queries, limit);
    // Each element is a reference into the array, so the assignment at the end changes the list.
    // That list is this function's own copy.
    for (auto query : queries) {
        QJsonObject row = query.toObject();
        row.remove(u"firstHitDaysAgo");
        row.remove(u"copyOf");
        query = row;
    }
    return queries;
}

Answer topQueries(Call& call) {
    // Any other mode, or none, ranks by number of hits.
    const bool isRecent = call.body[u"mode"] == u"recent"_s;
    const QJsonArray all = queries(call);
    return {QJsonObject{
        {u"items"_s, listed(isRecent ? ranked(all, latest) : ranked(all, hits), numberOf(call, "limit", 20))}}};
}

QSet<QString> projectsFor(const Call& call, const QString& words) {
    Call search = call.with({{u"query"_s, words}});
    // As a set, so that a project counts once and two results can be intersected.
    QSet<QString> ids;
    for (const auto& project : (*Calls::find(u"search/semantic"_s))(search).data[u"items"].toArray())
        ids.insert(project[u"_id"].toString());
    return ids;
}

// Two queries are alike when they find the same projects.
Answer similarQueries(Call& call) {
    const QString words = call.body[u"query"].toString().trimmed();
    const auto wanted = projectsFor(call, words);
    // Stands if the query was never counted; otherwise its own entry replaces it in the loop.
    QJsonObject base{{u"query"_s, words},
                     {u"normalizedQuery"_s, words.toLower()},
                     {u"hitCount"_s, 0},
                     {u"modelName"_s, u"clip-multilingual"_s},
                     {u"dimension"_s, 512}};
    QJsonArray items;
    // Each candidate costs a search of its own, so the list is cut first, after ranking by hits.
    for (const auto& each : listed(ranked(queries(call), hits), numberOf(call, "maxCandidates", 500))) {
        QJsonObject query = each.toObject();
        if (query[u"normalizedQuery"] == words.toLower()) {
            base = query;
            continue;
        }
        query.remove(u"modelName"); // it is that of the base
        query.remove(u"dimension");
        const auto found = projectsFor(call, query[u"query"].toString());
        const double both = double((QSet(found) & wanted).size());
        if (both == 0) continue;
        // Cosine similarity of the two sets, above 0 and at most 1. With 4 and 9 projects found
        // and 3 in common it is 3 / 6 = 0.5. Neither size can be 0 here, since something is
        // shared.
        query[u"score"] = both / std::sqrt(double(found.size()) * double(wanted.size()));
        items.append(query);
    }
    const auto score = [](const QJsonValue& query) { return query[u"score"].toDouble(); };
    return {QJsonObject{{u"base"_s, base}, {u"items"_s, firstOf(ranked(items, score), numberOf(call, "limit", 20))}}};
}

Answer summary(Call& call) {
    const qint64 days = numberOf(call, "recentDays", 30);
    const Period period = lastDays(call, days);
    const QJsonArray all = queries(call);
    const auto total = [](const QJsonArray& list) {
        return std::accumulate(list.begin(), list.end(), qint64(0),
                               [](qint64 sum, const QJsonValue& query) { return sum + hits(query); });
    };
    QJsonArray models;
    // The two dimensions that `queries` assigns; a new model there needs its dimension here.
    for (const int dimension : {512, 768}) {
        const QJsonArray own =
            filtered(all, [&](const QJsonValue& query) { return query[u"dimension"].toInt() == dimension; });
        // Needed because the first element is read below.
        if (own.isEmpty()) continue;
        models.append(QJsonObject{{u"modelName"_s, own[0][u"modelName"]},
                                  {u"dimension"_s, dimension},
                                  {u"queries"_s, own.size()},
                                  {u"totalHits"_s, total(own)},
                                  {u"latestHitAt"_s, latest(ranked(own, latest)[0])}});
    }
    QJsonObject window = period.json();
    window[u"recentDays"] = days;
    const auto isTouched = [&](const QJsonValue& query) { return !isOlder(query, u"lastHitAt", days); };
    // With 30 days, first hits from 0 to 29 days ago are new. A query first made 40 days ago and
    // again today is touched, but not new.
    const auto isNew = [&](const QJsonValue& query) { return query[u"firstHitDaysAgo"].toInteger() < days; };
    const QJsonArray popular = ranked(all, hits);
    // Const matters: reading element 0 of an empty const array gives an undefined value.
    const QJsonArray recent = ranked(all, latest);
    return {
        QJsonObject{{u"generatedAt"_s, now()},
                    {u"window"_s, window},
                    {u"cache"_s, QJsonObject{{u"totalQueries"_s, all.size()},
                                             {u"totalHits"_s, total(all)},
                                             {u"queriesTouchedRecently"_s, filtered(all, isTouched).size()},
                                             {u"newQueriesRecently"_s, filtered(all, isNew).size()},
                                             {u"latestHitAt"_s, recent[0][u"lastHitAt"]}}},
                    {u"modelBreakdown"_s, firstOf(models, numberOf(call, "modelLimit", 5))},
                    {u"highlights"_s, QJsonObject{{u"popular"_s, listed(popular, numberOf(call, "popularLimit", 8))},
                                                  {u"recent"_s, listed(recent, numberOf(call, "recentLimit", 8))}}}}};
}

const Calls calls{
    {"admin/stats/search/summary", summary},
    {"admin/stats/search/topQueries", topQueries},
    {"admin/stats/search/similarQueries", similarQueries},
};

} // namespace
