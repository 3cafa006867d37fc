// How the backend itself is doing.

#include "tools/backend/Stats.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Counts the stored records into one summary for the operations page. summary() picks the records
// that are in scope and hands them to one function for each section, and most sections rest on
// count() and states(). promotions() is different: it asks the promotion calls by their paths, so
// its figures follow the same date rules as those answers. The limit and recentDays of the body
// are read where they are needed, each time with its default.
qint64 count(const QJsonArray& list, const std::function<bool(const QJsonValue&)>& isCounted) {
    return std::ranges::count_if(list, isCounted);
}

// "total", and how many are in each state.
QJsonObject states(const QJsonArray& list) {
    QJsonObject counts{{u"total"_s, list.size()}};
    for (const QString& state : {u"pending"_s, u"processing"_s, u"failed"_s, u"succeeded"_s})
        counts[state] = count(list, [&](const QJsonValue& each) { return each[u"status"] == state; });
    return counts;
}

bool hasFailed(const QJsonValue& each) {
    return each[u"status"] == u"failed"_s;
}

QString updatedAt(const QJsonValue& each) {
    return each[u"updatedAt"].toString();
}

// Groups by the text of a member, in the order in which the texts come first.
QStringList valuesOf(const QJsonArray& list, QStringView member) {
    QStringList values;
    for (const auto& each : list)
        values.append(each[member].toString());
    values.removeDuplicates();
    return values;
}

QJsonArray having(const QJsonArray& list, QStringView member, const QString& value) {
    return filtered(list, [&](const QJsonValue& each) { return each[member] == value; });
}

QJsonObject latency(const QJsonArray& uploads) {
    std::vector<double> times;
    for (const auto& upload : uploads) {
        const auto time = [&](QStringView key) { return QDateTime::fromString(upload[key].toString(), Qt::ISODate); };
        // Only uploads that have finished are measured, since the others have no end to measure
        // to.
        if (!lacks(upload, u"processingFinishedAt"))
            times.push_back(double(time(u"processingStartedAt").msecsTo(time(u"processingFinishedAt"))));
    }
    // below() picks by position, so the times have to be in order first.
    std::ranges::sort(times);
    const auto below = [&](double part) {
        // Takes the nearest rank, a time that was really measured. With 100, 200, 300 and 400, the
        // part 0.5 gives ceil(2) - 1 = 1 and so 200, and 0.95 gives ceil(3.8) - 1 = 3 and so 400.
        // The rank is at least 1 when there are times, so the index can't fall below 0.
        return times.empty() ? 0 : times[size_t(std::ceil(part * double(times.size()))) - 1];
    };
    double sum = 0;
    for (const double time : times)
        sum += time;
    // The divisor is at least 1, so that no finished upload gives an average of 0 and not a
    // division of zero by zero.
    return {{u"average"_s, sum / double(std::max<size_t>(times.size(), 1))},
            {u"p50"_s, below(0.5)},
            {u"p95"_s, below(0.95)}};
}

// The limit shortens only the list of recent uploads; the counts and the latency are taken over
// all that were passed in.
QJsonObject uploads(const Call& call, const QJsonArray& all) {
    QJsonArray recent;
    for (const auto& upload : firstOf(ranked(all, updatedAt), numberOf(call, "limit", 6))) {
        QJsonObject row{{u"uploadId"_s, upload[u"_id"]}};
        for (const char* key : {"kind", "status", "attempts", "createdAt", "updatedAt", "processingStartedAt",
                                "processingFinishedAt", "result"}) {
            // Members that an upload lacks stay out of its row, so one that hasn't started yet
            // shows no processing times.
            if (!upload[QLatin1String(key)].isUndefined()) row[QLatin1String(key)] = upload[QLatin1String(key)];
        }
        if (!lacks(upload[u"project"], u"targetProjectId"))
            row[u"targetProjectId"] = upload[u"project"][u"targetProjectId"];
        if (!lacks(upload[u"error"], u"message")) row[u"errorMessage"] = upload[u"error"][u"message"];
        recent.append(row);
    }
    QJsonObject result = states(all);
    // Narrower than the "failed" that states() gives, which counts failures of any age. The
    // default of 30 has to match the one in the scope of summary(), or the scope would name other
    // days than those counted.
    result[u"recentFailed"] = count(all, [&](const QJsonValue& upload) {
        return hasFailed(upload) && !isOlder(upload, u"updatedAt", numberOf(call, "recentDays", 30));
    });
    result[u"latencyMs"] = latency(all);
    result[u"recent"] = recent;
    return result;
}

QJsonObject tasks(const Call& call, const QJsonArray& all) {
    QJsonArray types;
    for (const QString& type : valuesOf(all, u"taskType")) {
        QJsonObject row = states(having(all, u"taskType", type));
        row[u"taskType"] = type;
        types.append(row);
    }
    QJsonObject result = states(all);
    result[u"byTaskType"] = types;
    // Filters before it ranks and cuts. Cutting first would leave only those failures that happen
    // to be among the latest tasks. These are whole records, not short rows as for uploads.
    result[u"recentFailures"] = firstOf(ranked(filtered(all, hasFailed), updatedAt), numberOf(call, "limit", 6));
    return result;
}

// A queue has the tasks that name it.
QJsonObject queues(const QJsonArray& tasks) {
    QJsonArray items;
    for (const QString& name : valuesOf(tasks, u"queue")) {
        const QJsonObject counts = states(having(tasks, u"queue", name));
        items.append(QJsonObject{{u"name"_s, name},
                                 {u"paused"_s, false},
                                 {u"waiting"_s, counts[u"pending"]},
                                 {u"active"_s, counts[u"processing"]},
                                 {u"delayed"_s, 0},
                                 {u"failed"_s, counts[u"failed"]},
                                 {u"completed"_s, counts[u"succeeded"]},
                                 {u"prioritized"_s, 0}});
    }
    return {{u"generatedAt"_s, now()}, {u"enabled"_s, true}, {u"items"_s, items}};
}

QJsonObject reviews(const QJsonArray& all) {
    // Looks at the latest send status only. A refused batch leaves "failed" there and a later
    // reply overwrites it with "sent", so sendFailed drops again once a retry succeeds.
    const auto isSent = [&](const QString& status) {
        return count(all, [&](const QJsonValue& each) { return each[u"enrichment"][u"send"][u"status"] == status; });
    };
    const auto has = [&](const QString& part) {
        return count(all, [&](const QJsonValue& each) { return each[u"enrichment"][part].isObject(); });
    };
    return {
        {u"total"_s, all.size()},
        {u"unanswered"_s, count(all, [](const QJsonValue& each) { return !each[u"review"][u"response"].isObject(); })},
        {u"withAi"_s, has(u"ai"_s)},
        {u"drafts"_s, has(u"draft"_s)},
        {u"sendQueued"_s, isSent(u"queued"_s)},
        {u"sendFailed"_s, isSent(u"failed"_s)}};
}

// The flags are counted apart from each other, so one layout can be in several counts and they
// needn't add up to the total.
QJsonObject layouts(const QJsonArray& all) {
    const auto are = [&](const QString& flag) {
        return count(all, [&](const QJsonValue& layout) { return layout[flag].toBool(); });
    };
    return {{u"total"_s, all.size()},
            {u"active"_s, are(u"isActive"_s)},
            {u"main"_s, are(u"main"_s)},
            {u"test"_s, are(u"test"_s)}};
}

QJsonObject promotions(const Call& call, const QString& type) {
    // Runs another handler within this one, on a Call with a body of its own, so that filters
    // meant for the summary don't reach it. The result of find() is used unchecked, so the path
    // has to be one that is registered.
    const auto asked = [&](const char* path, const QJsonObject& body) {
        Call other = call.with(body);
        return (*Calls::find(u"promotions/"_s + QLatin1String(path)))(other).data;
    };
    const QJsonArray all = asked("list", {{u"projectType"_s, type}}).toArray();
    const QJsonArray current =
        asked("list", {{u"projectType"_s, type}, {u"activeOnly"_s, true}, {u"currentOnly"_s, true}}).toArray();
    const QJsonArray soon = asked("upcoming", {{u"projectType"_s, type}, {u"days"_s, 7}}).toArray();
    // Counts promotions and not pairs: two that clash with each other make 2. Passing the
    // promotion's own id as excludeId is what keeps it from being found as its own conflict.
    const auto clashes = [&](const QJsonValue& promotion) {
        return promotion[u"isActive"].toBool(true) &&
               asked("checkConflicts", {{u"excludeId"_s, promotion[u"_id"]},
                                        {u"position"_s, promotion[u"position"]},
                                        {u"startDate"_s, promotion[u"startDate"]},
                                        {u"endDate"_s, promotion[u"endDate"]}})[u"hasConflicts"]
                   .toBool();
    };
    return {{u"total"_s, all.size()},
            {u"activeNow"_s, current.size()},
            {u"upcoming7d"_s, count(soon, [&](const QJsonValue& each) { return !current.contains(each); })},
            {u"conflicts"_s, count(all, clashes)}};
}

Answer summary(Call& call) {
    const QString type = call.body[u"projectType"].toString(u"template"_s);
    // A record without a projectType counts as "template", the same default as for the request.
    const auto isOfType = [&](const QJsonValue& each) { return each[u"projectType"].toString(u"template"_s) == type; };
    // An upload has its type and platform inside its project. The platform narrows the uploads
    // alone, and tasks, queues and reviews are counted whatever the type.
    const QJsonArray ownUploads = filtered(call.records[u"uploads"_s], [&](const QJsonValue& upload) {
        return isOfType(upload[u"project"]) && (call.body[u"platform"].isUndefined() ||
                                                call.body[u"platform"] == upload[u"project"][u"targetPlatform"]);
    });
    const QJsonArray& allTasks = call.records[u"tasks"_s];
    return {QJsonObject{
        {u"generatedAt"_s, now()},
        {u"scope"_s, QJsonObject{{u"projectType"_s, type}, {u"recentDays"_s, numberOf(call, "recentDays", 30)}}},
        {u"services"_s, QJsonObject{{u"mongodbReady"_s, true},
                                    {u"redisReady"_s, true},
                                    {u"bullmqEnabled"_s, true},
                                    {u"clipConfigured"_s, true},
                                    {u"qdrantConfigured"_s, true},
                                    {u"qdrantReady"_s, true},
                                    {u"openaiConfigured"_s, true},
                                    {u"openaiReady"_s, false}}},
        {u"uploads"_s, uploads(call, ownUploads)},
        {u"backgroundTasks"_s, tasks(call, allTasks)},
        {u"queues"_s, queues(allTasks)},
        {u"reviews"_s, reviews(call.records[u"reviews"_s])},
        {u"feedConfigs"_s, layouts(filtered(call.records[u"feedConfigs"_s], isOfType))},
        {u"promotions"_s, promotions(call, type)}}};
}

const Calls calls{{"admin/stats/ops/summary", summary}};

} // namespace
