/*
 * Maps the requests and replies of the admin summaries to their keys in the message, and posts the
 * content, quality and search requests. A fields method works in both directions: depending on the
 * coder it is given, it writes the members or fills them. Parents hand the coder on to their
 * nested types, so one call on the outermost type covers the whole tree. The methods at the end
 * post a request as admin and pass the answer through dataOf, so callers get the bare summary.
 */
#include "Vantile/admin/AdminStatsSummaries.h"

using namespace Qt::StringLiterals;

void AdminStatsAPI::OverviewRequest::fields(Coder& c) {
    // Called on the members themselves and not through a key, so period and filter put their keys
    // on the same level as topLimit. Their keys must therefore differ from the names below, and
    // giving either one a key of its own would change the shape of the body.
    period.fields(c);
    filter.fields(c);
    c.optional("topLimit", topLimit);
    c.optional("queryMode", queryMode);
    c.optional("qualityRules", qualityRules);
}

// Each rule is an object of its own, which keeps the two minAgeDays apart: one travels as
// qualityRules.lowPerformers.minAgeDays, the other as qualityRules.tagless.minAgeDays.
void AdminStatsAPI::OverviewRequest::QualityRules::fields(Coder& c) {
    c.optional("lowPerformers", lowPerformers);
    c.optional("tagless", tagless);
}

// The limits can be left empty one by one, so a caller may set maxDownloads to 5 and nothing else.
// QualitySummaryResponse::Rules reads the same type, so a key changed here changes that reply too.
void AdminStatsAPI::OverviewRequest::QualityRules::LowPerformers::fields(Coder& c) {
    c.optional("minAgeDays", minAgeDays);
    c.optional("windowDays", windowDays);
    c.optional("maxDownloads", maxDownloads);
    c.optional("maxFavorites", maxFavorites);
}

void AdminStatsAPI::OverviewRequest::QualityRules::Tagless::fields(Coder& c) {
    c.optional("minAgeDays", minAgeDays);
}

void AdminStatsAPI::OverviewResponse::fields(Coder& c) {
    c.required("generatedAt", generatedAt);
    c.required("appliedFilters", appliedFilters);
    c.required("kpis", kpis);
    c.required("series", series);
    c.required("highlights", highlights);
    c.required("quality", quality);
}

void AdminStatsAPI::OverviewResponse::AppliedFilters::fields(Coder& c) {
    c.required("timeRange", timeRange);
    c.required("projectType", projectType);
    c.required("includeTest", includeTest);
    // Three states: true, false and not given. It has to stay optional, since reading a missing
    // value as false would claim a filter that was not applied.
    c.optional("paid", paid);
}

// downloads and favorites are objects of four numbers each, while the two project figures are bare
// numbers, so the four cannot be handled alike.
void AdminStatsAPI::OverviewResponse::KPIs::fields(Coder& c) {
    c.required("downloads", downloads);
    c.required("favorites", favorites);
    c.required("publishedProjects", publishedProjects);
    c.required("activeProjects", activeProjects);
}

// The four numbers are taken as they come. delta and deltaPct are not worked out from the other
// two here, so changing current on a decoded object leaves them as they were.
void AdminStatsAPI::OverviewResponse::MetricDelta::fields(Coder& c) {
    c.required("current", current);
    c.required("previous", previous);
    c.required("delta", delta);
    c.required("deltaPct", deltaPct);
}

// The list has a key of its own, so the points are found at series.daily and not directly at
// series.
void AdminStatsAPI::OverviewResponse::Series::fields(Coder& c) {
    c.required("daily", daily);
}

void AdminStatsAPI::OverviewResponse::DailyPoint::fields(Coder& c) {
    c.required("date", date);
    c.required("downloads", downloads);
    c.required("favorites", favorites);
}

void AdminStatsAPI::OverviewResponse::Highlights::fields(Coder& c) {
    c.required("topProjects", topProjects);
    c.required("topTags", topTags);
    c.required("topQueries", topQueries);
}

void AdminStatsAPI::OverviewResponse::Quality::fields(Coder& c) {
    c.required("lowPerformerCount", lowPerformerCount);
    c.required("taglessCount", taglessCount);
}

void AdminStatsAPI::ContentSummaryRequest::fields(Coder& c) {
    period.fields(c);
    filter.fields(c);
    c.optional("topLimit", topLimit);
    c.optional("trendingLimit", trendingLimit);
    c.optional("tagLimit", tagLimit);
    c.optional("recentDays", recentDays);
}

void AdminStatsAPI::ContentSummaryResponse::fields(Coder& c) {
    c.required("generatedAt", generatedAt);
    // Filters, KPIs, series and quality are the overview's own types, so the methods above decide
    // their keys here as well. Only inventory and highlights have types that belong to this reply.
    c.required("appliedFilters", appliedFilters);
    c.required("kpis", kpis);
    c.required("series", series);
    c.required("inventory", inventory);
    c.required("highlights", highlights);
    c.required("quality", quality);
}

// publishedProjects and activeProjects also occur in kpis. The two places are read separately and
// not compared, so they agree only if the backend sends them equal.
void AdminStatsAPI::ContentSummaryResponse::Inventory::fields(Coder& c) {
    c.required("totalProjects", totalProjects);
    c.required("publishedProjects", publishedProjects);
    c.required("activeProjects", activeProjects);
    c.required("newPublishedProjects", newPublishedProjects);
    c.required("scheduledProjects", scheduledProjects);
    c.required("overdueScheduledProjects", overdueScheduledProjects);
    c.required("paidProjects", paidProjects);
    c.required("freeProjects", freeProjects);
    c.required("withPreviewProjects", withPreviewProjects);
    c.required("withoutPreviewProjects", withoutPreviewProjects);
}

void AdminStatsAPI::ContentSummaryResponse::Highlights::fields(Coder& c) {
    c.required("topProjects", topProjects);
    c.required("trendingProjects", trendingProjects);
    c.required("topTags", topTags);
    c.required("latestPublished", latestPublished);
}

// Takes a filter but no period, which is why the reply has an AppliedFilters of its own without a
// timeRange.
void AdminStatsAPI::QualitySummaryRequest::fields(Coder& c) {
    filter.fields(c);
    c.optional("sampleLimit", sampleLimit);
    c.optional("qualityRules", qualityRules);
}

void AdminStatsAPI::QualitySummaryResponse::fields(Coder& c) {
    c.required("generatedAt", generatedAt);
    c.required("appliedFilters", appliedFilters);
    c.required("rules", rules);
    c.required("counts", counts);
    c.required("samples", samples);
}

void AdminStatsAPI::QualitySummaryResponse::AppliedFilters::fields(Coder& c) {
    c.required("projectType", projectType);
    c.required("includeTest", includeTest);
    c.optional("paid", paid);
}

// Both rules are required here though optional in the request. The limits inside them stay
// optional, so a reader still has to check each one before using it.
void AdminStatsAPI::QualitySummaryResponse::Rules::fields(Coder& c) {
    c.required("lowPerformers", lowPerformers);
    c.required("tagless", tagless);
}

// Samples uses the same five keys, with lists in place of numbers. A further check needs its key
// in both if it is to have a count and examples.
void AdminStatsAPI::QualitySummaryResponse::Counts::fields(Coder& c) {
    c.required("lowPerformers", lowPerformers);
    c.required("tagless", tagless);
    c.required("missingPreview", missingPreview);
    c.required("missingAuthor", missingAuthor);
    c.required("overdueScheduled", overdueScheduled);
}

// The request can carry a sampleLimit, so take totals from Counts and not from the length of these
// lists.
void AdminStatsAPI::QualitySummaryResponse::Samples::fields(Coder& c) {
    c.required("lowPerformers", lowPerformers);
    c.required("tagless", tagless);
    c.required("missingPreview", missingPreview);
    c.required("missingAuthor", missingAuthor);
    c.required("overdueScheduled", overdueScheduled);
}

// Neither period nor filter goes along; recentDays is the one setting of time.
void AdminStatsAPI::SearchSummaryRequest::fields(Coder& c) {
    c.optional("popularLimit", popularLimit);
    c.optional("recentLimit", recentLimit);
    c.optional("modelLimit", modelLimit);
    c.optional("recentDays", recentDays);
}

void AdminStatsAPI::SearchSummaryResponse::fields(Coder& c) {
    c.required("generatedAt", generatedAt);
    c.required("window", window);
    c.required("cache", cache);
    c.required("modelBreakdown", modelBreakdown);
    c.required("highlights", highlights);
}

void AdminStatsAPI::SearchSummaryResponse::Window::fields(Coder& c) {
    c.required("from", from);
    c.required("to", to);
    c.required("recentDays", recentDays);
}

void AdminStatsAPI::SearchSummaryResponse::Cache::fields(Coder& c) {
    c.required("totalQueries", totalQueries);
    c.required("totalHits", totalHits);
    c.required("queriesTouchedRecently", queriesTouchedRecently);
    c.required("newQueriesRecently", newQueriesRecently);
    c.optional("latestHitAt", latestHitAt);
}

void AdminStatsAPI::SearchSummaryResponse::ModelBreakdownItem::fields(Coder& c) {
    c.required("modelName", modelName);
    c.required("dimension", dimension);
    c.required("queries", queries);
    c.required("totalHits", totalHits);
    c.optional("latestHitAt", latestHitAt);
}

// The name alone would not tell apart two entries for one model: "m" with dimension 768 gives
// "m-768", with 1536 it gives "m-1536". The id is built on each call and is not among the fields,
// so it is neither sent nor read.
QString AdminStatsAPI::SearchSummaryResponse::ModelBreakdownItem::id() const {
    return modelName + u'-' + QString::number(dimension);
}

void AdminStatsAPI::SearchSummaryResponse::Highlights::fields(Coder& c) {
    c.required("popular", popular);
    c.required("recent", recent);
}

// postAsAdmin yields the data together with its meta, and dataOf keeps the data alone. The type in
// angle brackets decides how the answer is decoded, so it has to fit the path.
auto AdminStatsAPI::contentSummary(const ContentSummaryRequest& request) const -> Task<ContentSummaryResponse> {
    return dataOf(client.postAsAdmin<ContentSummaryResponse>(u"admin/stats/content/summary"_s, request));
}

auto AdminStatsAPI::qualitySummary(const QualitySummaryRequest& request) const -> Task<QualitySummaryResponse> {
    return dataOf(client.postAsAdmin<QualitySummaryResponse>(u"admin/stats/quality/summary"_s, request));
}

auto AdminStatsAPI::searchSummary(const SearchSummaryRequest& request) const -> Task<SearchSummaryResponse> {
    return dataOf(client.postAsAdmin<SearchSummaryResponse>(u"admin/stats/search/summary"_s, request));
}
