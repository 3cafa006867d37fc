/*
 * Turns the time range and filter in a call's body into periods, lists of projects and counts. A
 * Period holds the same span twice: as days counted back from today, which Numbers understands,
 * and as two moments in UTC, which replies show. Days begin at midnight in the caller's time zone,
 * so dates pass through dayOf and beginOf on the way in and out.
 */
#include "tools/backend/Stats.h"

using namespace Qt::StringLiterals;

namespace {

QString text(const QDateTime& moment) {
    return moment.toString(Qt::ISODate);
}

qint64 timeZone(const Call& call) {
    return call.body[u"tzOffsetMinutes"].toInteger();
}

// The offset is added to UTC: with 120 minutes, 23:00 UTC on 8 May is already 9 May.
QDate dayOf(const Call& call, const QDateTime& moment) {
    return moment.addSecs(timeZone(call) * 60).date();
}

// The reverse of dayOf: with 120 minutes, 9 May begins at 22:00 UTC on 8 May.
QDateTime beginOf(const Call& call, const QDate& day) {
    return QDateTime(day, QTime(0, 0), Qt::UTC).addSecs(-timeZone(call) * 60);
}

} // namespace

QJsonObject Period::json() const {
    return {{u"from"_s, text(from)}, {u"to"_s, text(to)}};
}

// On 9 May, 7 days with ago 0 run from the start of 3 May until now; with ago 7 they run from the
// start of 26 April to the last second of 2 May.
Period lastDays(const Call& call, qint64 count, qint64 ago) {
    const QDate last = dayOf(call, currentTime()).addDays(-ago);
    return {{count, ago},
            beginOf(call, last.addDays(1 - count)),
            ago == 0 ? currentTime() : beginOf(call, last.addDays(1)).addSecs(-1)};
}

Period periodOf(const Call& call) {
    const QString mode = call.body[u"timeRange"].toString(u"today"_s);
    // A mode that is not known here counts as one day, like "today".
    if (mode != u"custom")
        return lastDays(call, mode == u"week" ? 7 : mode == u"month" ? 30 : mode == u"year" ? 365 : 1);
    const auto day = [&](QStringView end) {
        return dayOf(call, QDateTime::fromString(call.body[u"dateRange"][end].toString(), Qt::ISODate));
    };
    // The two ends may come in either order. The braces matter: this form of minmax returns
    // values, while the one with two arguments would return references to temporaries.
    const auto [from, to] = std::minmax({day(u"from"), day(u"to")});
    const qint64 ago = std::max<qint64>(to.daysTo(dayOf(call, currentTime())), 0);
    // Both ends count: 3 to 5 May are 3 days, and on 9 May they lie 4 days back.
    return lastDays(call, from.daysTo(to) + 1, ago);
}

QJsonObject timeRangeOf(const Call& call) {
    QJsonObject range = periodOf(call).json();
    range[u"tzOffsetMinutes"] = timeZone(call);
    range[u"mode"] = call.body[u"timeRange"].toString(u"today"_s);
    return range;
}

qint64 numberOf(const Call& call, const char* member, qint64 usual) {
    return call.body[QLatin1String(member)].toInteger(usual);
}

QString countedId(const QJsonValue& project) {
    return project[u"copyOf"].toString(project[u"_id"].toString());
}

// A body without a platform leaves the text empty, which sums takes as all platforms.
Uses::Uses(const Call& call, const Period& period, const QString& language) {
    const QString platform = call.body[u"platform"].toString();
    downloadCounts = call.records.numbers().sums(u"downloads"_s, period.days, platform, language);
    favoriteCounts = call.records.numbers().sums(u"favorites"_s, period.days, platform, language);
}

QJsonObject series(const Call& call, const Period& period, const QJsonArray& projects) {
    // A project that is listed with two copies counts three times, so that the series agrees with
    // the sum of Uses over the same list.
    QHash<QString, qint64> copies;
    for (const auto& project : projects)
        ++copies[countedId(project)];
    const auto count = [&](const QString& what, qint64 ago) {
        qint64 sum = 0;
        for (const Numbers::Line& line : call.records.numbers().lines) {
            // `value` gives 0 for a day beyond the end of a line, and for a project that is not in
            // the list.
            if (line.what == what && (call.body[u"platform"].isUndefined() || call.body[u"platform"] == line.platform))
                sum += line.days.value(ago) * copies.value(line.of);
        }
        return sum;
    };
    QJsonArray days;
    // Counts down so that the oldest day comes first: for 7 days up to today, ago runs from 6 to
    // 0.
    for (qint64 i = period.days.count - 1; i >= 0; --i) {
        const qint64 ago = period.days.ago + i;
        days.append(QJsonObject{{u"date"_s, text(lastDays(call, 1, ago).from)},
                                {u"downloads"_s, count(u"downloads"_s, ago)},
                                {u"favorites"_s, count(u"favorites"_s, ago)}});
    }
    return {{u"daily"_s, days}};
}

QJsonArray countedProjects(const Call& call) {
    const QJsonObject& body = call.body;
    const QString type = body[u"projectType"].toString(u"template"_s);
    QJsonArray found;
    for (const QString& list : {u"projects"_s, u"components"_s, u"drafts"_s}) {
        for (const auto& project : call.records[list]) {
            // A project that names no platforms counts as one for iOS, and one without a type as a
            // template. Test projects have to be asked for, while "paid" sorts out only when the
            // body has it.
            const QJsonArray platforms = project[u"availablePlatforms"].toArray({u"ios"_s});
            if (project[u"projectType"].toString(u"template"_s) == type &&
                (!body.contains(u"platform") || platforms.contains(body[u"platform"])) &&
                (body[u"includeTest"].toBool() || !project[u"test"].toBool()) &&
                (!body.contains(u"paid") || body[u"paid"].toBool() == project[u"paid"].toBool()))
                found.append(project);
        }
    }
    return found;
}

bool isPublished(const QJsonValue& project) {
    return project[u"published"].toBool();
}

bool isOverdue(const QJsonValue& project) {
    // Dates are compared as text. An empty one would come before any other, so a project without a
    // day has to be ruled out first.
    return !lacks(project, u"scheduledAt") && project[u"scheduledAt"].toString() <= now();
}

bool isOlder(const QJsonValue& record, QStringView date, qint64 days) {
    return record[date].toString() <= text(currentTime().addDays(-days));
}

bool lacks(const QJsonValue& record, QStringView text) {
    return record[text].toString().isEmpty();
}

QJsonArray firstOf(const QJsonArray& list, qint64 limit) {
    QJsonArray first;
    // A negative limit gives an empty list, and one beyond the end gives the whole list.
    std::copy_n(list.begin(), std::clamp<qint64>(limit, 0, list.size()), std::back_inserter(first));
    return first;
}

QJsonArray shownAll(QJsonArray projects) {
    // `projects` is the function's own copy, so the caller's list keeps its full records.
    for (auto project : projects)
        project = shown(project.toObject());
    return projects;
}
