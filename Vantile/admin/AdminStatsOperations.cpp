/*
 * Describes the operations figures of the admin statistics to a Coder, key by key, and posts the
 * request that fetches their summary. The string keys are the contract with the server, so a C++
 * member can be renamed freely but its key cannot. Members held in std::optional go through
 * optional and the others through required, and the two must stay in step with the declarations.
 * Records that may arrive without an identifier get a substitute from id, which joins other
 * members and uses secondsText for the time part.
 */
#include "Vantile/admin/AdminStatsOperations.h"

#include "platform/foundation/NumberTexts.h"

using namespace Qt::StringLiterals;

// Supplies the time part of the fallback ids, here and in the id methods of the project detail.
// The interval since 1970 carries no time zone, so the same moment gives the same text wherever
// the client runs.
QString AdminStatsAPI::secondsText(Date date) {
    return shortest(date.timeIntervalSince1970());
}

void AdminStatsAPI::BackgroundTaskErrorInfo::fields(Coder& c) {
    c.required("message", message);
    // An error without a stack is still a complete error, so test stack before showing it.
    c.optional("stack", stack);
}

void AdminStatsAPI::BackgroundTaskItem::fields(Coder& c) {
    c.optional("taskId", taskId);
    c.required("taskType", taskType);
    c.required("entityType", entityType);
    c.required("entityId", entityId);
    c.required("queue", queue);
    c.optional("jobId", jobId);
    // Status is handed over as plain text, unlike the upload status, which is an enum. Comparisons
    // on it are string comparisons, and the compiler cannot point out a missing case.
    c.required("status", status);
    c.required("attempts", attempts);
    c.optional("startedAt", startedAt);
    c.optional("finishedAt", finishedAt);
    c.optional("error", error);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
}

// Prefers the server's taskId. Without one, a task of type "sync" on entity type "project" with
// entityId "42" becomes "sync-project-42-" followed by the text of its update time. Items that
// agree on these four parts share an id, and a new updatedAt gives the same task a new one.
QString AdminStatsAPI::BackgroundTaskItem::id() const {
    // value_or evaluates its argument first, so the joined text is built even when taskId is set.
    // A missing updatedAt is replaced by the fixed date 0 rather than the current time, which
    // keeps repeated calls on the same item equal.
    return taskId.value_or(
        QStringList{taskType, entityType, entityId, secondsText(updatedAt.value_or(Date::since1970(0)))}.join(u'-'));
}

void AdminStatsAPI::QueueStatsResponse::fields(Coder& c) {
    c.optional("generatedAt", generatedAt);
    c.required("enabled", enabled);
    c.required("items", items);
}

void AdminStatsAPI::QueueStatsResponse::Item::fields(Coder& c) {
    c.required("name", name);
    c.required("paused", paused);
    c.required("waiting", waiting);
    c.required("active", active);
    c.required("delayed", delayed);
    c.required("failed", failed);
    c.required("completed", completed);
    c.required("prioritized", prioritized);
    // The counters stay required whatever error holds, so an item can carry an error and numbers
    // together.
    c.optional("error", error);
}

// With four optional keys, a default-constructed request is complete and states no preference.
void AdminStatsAPI::OpsSummaryRequest::fields(Coder& c) {
    c.optional("projectType", projectType);
    c.optional("platform", platform);
    c.optional("recentDays", recentDays);
    c.optional("limit", limit);
}

void AdminStatsAPI::OpsSummaryResponse::fields(Coder& c) {
    c.required("generatedAt", generatedAt);
    c.required("scope", scope);
    c.required("services", services);
    c.required("uploads", uploads);
    c.required("backgroundTasks", backgroundTasks);
    c.required("queues", queues);
    c.required("reviews", reviews);
    c.required("feedConfigs", feedConfigs);
    c.required("promotions", promotions);
}

void AdminStatsAPI::OpsSummaryResponse::Scope::fields(Coder& c) {
    c.required("projectType", projectType);
    c.required("recentDays", recentDays);
}

void AdminStatsAPI::OpsSummaryResponse::Services::fields(Coder& c) {
    c.required("mongodbReady", mongodbReady);
    c.required("redisReady", redisReady);
    c.required("bullmqEnabled", bullmqEnabled);
    c.required("clipConfigured", clipConfigured);
    c.required("qdrantConfigured", qdrantConfigured);
    c.required("qdrantReady", qdrantReady);
    c.required("openaiConfigured", openaiConfigured);
    c.required("openaiReady", openaiReady);
}

void AdminStatsAPI::OpsSummaryResponse::Uploads::fields(Coder& c) {
    c.required("total", total);
    c.required("pending", pending);
    c.required("processing", processing);
    c.required("failed", failed);
    c.required("succeeded", succeeded);
    c.required("recentFailed", recentFailed);
    // Latency is a nested object with its own keys, so average, p50 and p95 do not sit beside the
    // upload counters.
    c.required("latencyMs", latencyMs);
    c.required("recent", recent);
}

void AdminStatsAPI::OpsSummaryResponse::Uploads::Latency::fields(Coder& c) {
    c.required("average", average);
    c.required("p50", p50);
    c.required("p95", p95);
}

void AdminStatsAPI::OpsSummaryResponse::Uploads::RecentItem::fields(Coder& c) {
    c.optional("uploadId", uploadId);
    c.required("kind", kind);
    c.required("status", status);
    c.required("attempts", attempts);
    c.required("createdAt", createdAt);
    c.required("updatedAt", updatedAt);
    c.optional("processingStartedAt", processingStartedAt);
    c.optional("processingFinishedAt", processingFinishedAt);
    c.optional("targetProjectId", targetProjectId);
    c.optional("errorMessage", errorMessage);
    c.optional("result", result);
}

// Falls back to the raw text of kind, a hyphen and the creation time. Using createdAt rather than
// updatedAt keeps the id steady while the upload moves through its states.
QString AdminStatsAPI::OpsSummaryResponse::Uploads::RecentItem::id() const {
    return uploadId.value_or(rawValue(kind) + u'-' + secondsText(createdAt));
}

void AdminStatsAPI::OpsSummaryResponse::Reviews::fields(Coder& c) {
    c.required("total", total);
    c.required("unanswered", unanswered);
    c.required("withAi", withAi);
    c.required("drafts", drafts);
    c.required("sendQueued", sendQueued);
    c.required("sendFailed", sendFailed);
}

void AdminStatsAPI::OpsSummaryResponse::FeedConfigs::fields(Coder& c) {
    c.required("total", total);
    c.required("active", active);
    c.required("main", main);
    c.required("test", test);
}

void AdminStatsAPI::OpsSummaryResponse::Promotions::fields(Coder& c) {
    c.required("total", total);
    c.required("activeNow", activeNow);
    c.required("upcoming7d", upcoming7d);
    c.required("conflicts", conflicts);
}

void AdminStatsAPI::OpsSummaryResponse::BackgroundTasks::fields(Coder& c) {
    c.required("total", total);
    c.required("pending", pending);
    c.required("processing", processing);
    c.required("failed", failed);
    c.required("succeeded", succeeded);
    // The totals above and this breakdown are read independently; nothing here adds the rows up or
    // checks them against the totals.
    c.required("byTaskType", byTaskType);
    c.required("recentFailures", recentFailures);
}

void AdminStatsAPI::OpsSummaryResponse::BackgroundTasks::TaskTypeItem::fields(Coder& c) {
    c.required("taskType", taskType);
    c.required("total", total);
    c.required("pending", pending);
    c.required("processing", processing);
    c.required("failed", failed);
    c.required("succeeded", succeeded);
}

// The trailing return type lets Task<OpsSummaryResponse> be written without the AdminStatsAPI
// prefix, since names after the parameter list are looked up in the class. The body has no
// co_await, so this is an ordinary function that returns the Task it gets from dataOf.
auto AdminStatsAPI::opsSummary(const OpsSummaryRequest& request) const -> Task<OpsSummaryResponse> {
    return dataOf(client.postAsAdmin<OpsSummaryResponse>(u"admin/stats/ops/summary"_s, request));
}
