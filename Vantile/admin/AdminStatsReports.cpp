/*
 * Translates the ranked lists of projects, tags and searches, together with the building blocks
 * they share, between C++ members and keys. Period and Filter write into the Coder of the request
 * that holds them, so their keys join the request's own instead of forming nested objects. Each
 * list then has one method that posts its request to a fixed path and returns the Task for its
 * response. Ranking, scores and totals arrive finished; nothing is sorted or calculated here.
 */
#include "Vantile/admin/AdminStatsReports.h"

using namespace Qt::StringLiterals;

// Used by the project detail request as well, so a key added here appears in that request and in
// the requests for top projects and top tags. Only dateRange may be left out.
void AdminStatsAPI::Period::fields(Coder& c) {
    c.required("timeRange", timeRange);
    c.optional("dateRange", dateRange);
}

// Five optional keys, so an untouched Filter narrows nothing by itself. Requests that include it
// must not add a key of the same name, as both would land in the same object.
void AdminStatsAPI::Filter::fields(Coder& c) {
    c.optional("tzOffsetMinutes", tzOffsetMinutes);
    c.optional("projectType", projectType);
    c.optional("platform", platform);
    c.optional("includeTest", includeTest);
    c.optional("paid", paid);
}

// The resolved range as the response states it, with both ends, offset and mode required. Read the
// dates from here rather than working them out from the request.
void AdminStatsAPI::TimeRangePayload::fields(Coder& c) {
    c.required("from", from);
    c.required("to", to);
    c.required("tzOffsetMinutes", tzOffsetMinutes);
    c.required("mode", mode);
}

void AdminStatsAPI::TopProjectsRequest::fields(Coder& c) {
    c.required("metric", metric);
    // With period and filter merged in, the request has ten keys: metric, two from the period,
    // five from the filter, then lang and limit.
    period.fields(c);
    filter.fields(c);
    c.optional("lang", lang);
    c.optional("limit", limit);
}

void AdminStatsAPI::TopProjectsResponse::fields(Coder& c) {
    c.required("timeRange", timeRange);
    c.required("items", items);
}

void AdminStatsAPI::TopProjectsResponse::Item::fields(Coder& c) {
    c.required("projectId", projectId);
    // The same key has two meanings: in the request it selects a Metric, in an item it is a
    // number.
    c.required("metric", metric);
    c.required("downloads", downloads);
    c.required("favorites", favorites);
    // The language figures are optional next to the required overall ones, so check them before
    // showing or comparing. A missing value is not a zero.
    c.optional("langDownloads", langDownloads);
    c.optional("langFavorites", langFavorites);
    c.required("project", project);
}

// Takes no Period, because a trend compares two windows. windowDays stands in for it, and the
// response reports both windows with their dates.
void AdminStatsAPI::TrendingRequest::fields(Coder& c) {
    c.required("metric", metric);
    filter.fields(c);
    c.optional("lang", lang);
    c.optional("newSinceDays", newSinceDays);
    c.optional("windowDays", windowDays);
    c.optional("minRecent", minRecent);
    c.optional("limit", limit);
}

void AdminStatsAPI::TrendingProjectsResponse::fields(Coder& c) {
    c.required("asOf", asOf);
    c.required("windows", windows);
    c.required("items", items);
}

void AdminStatsAPI::TrendingProjectsResponse::Windows::fields(Coder& c) {
    // Both ranges are required, so the comparison can be labelled with exact dates without
    // subtracting days from asOf.
    c.required("recent", recent);
    c.required("previous", previous);
    c.required("tzOffsetMinutes", tzOffsetMinutes);
    c.required("windowDays", windowDays);
    c.required("newSinceDays", newSinceDays);
}

void AdminStatsAPI::TrendingProjectsResponse::Item::fields(Coder& c) {
    c.required("projectId", projectId);
    c.required("recent", recent);
    c.required("previous", previous);
    // Delta, ratio and score are read as given, not derived from recent and previous. Altering one
    // of the two counts on a copy leaves these figures untouched.
    c.required("delta", delta);
    c.required("ratio", ratio);
    c.required("score", score);
    c.required("project", project);
}

void AdminStatsAPI::TopTagsRequest::fields(Coder& c) {
    c.required("metric", metric);
    period.fields(c);
    filter.fields(c);
    c.optional("lang", lang);
    // Ids to leave out travel as one list under a single key, and the key is optional as a whole.
    c.optional("excludeTagIds", excludeTagIds);
    c.optional("limit", limit);
}

void AdminStatsAPI::TopTagsResponse::fields(Coder& c) {
    c.required("timeRange", timeRange);
    c.required("items", items);
}

void AdminStatsAPI::TopTagsResponse::Item::fields(Coder& c) {
    c.required("tagId", tagId);
    c.required("metric", metric);
    c.required("downloads", downloads);
    c.required("favorites", favorites);
    c.optional("langDownloads", langDownloads);
    c.optional("langFavorites", langFavorites);
    c.required("uniqueProjects", uniqueProjects);
    // Can be missing even though tagId is there, so tagId is the part to rely on for identity.
    c.optional("tag", tag);
}

// The filter supplies five keys and this method six more, making eleven, and each of them is
// optional. A default-constructed request is therefore complete.
void AdminStatsAPI::LowPerformersRequest::fields(Coder& c) {
    filter.fields(c);
    c.optional("minAgeDays", minAgeDays);
    c.optional("windowDays", windowDays);
    c.optional("maxDownloads", maxDownloads);
    c.optional("maxFavorites", maxFavorites);
    c.optional("limit", limit);
    c.optional("offset", offset);
}

void AdminStatsAPI::LowPerformersResponse::fields(Coder& c) {
    c.required("asOf", asOf);
    c.required("window", window);
    c.required("items", items);
    // Total is a key of its own, not the length of items, so use it and not the list size when
    // paging with limit and offset.
    c.required("total", total);
}

void AdminStatsAPI::LowPerformersResponse::Window::fields(Coder& c) {
    c.required("from", from);
    c.required("to", to);
    c.required("tzOffsetMinutes", tzOffsetMinutes);
    c.required("windowDays", windowDays);
}

void AdminStatsAPI::LowPerformersResponse::Item::fields(Coder& c) {
    c.required("projectId", projectId);
    c.required("downloads", downloads);
    c.required("favorites", favorites);
    // An item may lack a publication date, so a display or sort by age needs a rule for that case.
    c.optional("publishedAt", publishedAt);
    c.required("project", project);
}

// Lists four of the Filter keys itself rather than including Filter, which would also bring
// tzOffsetMinutes. A key newly added to Filter does not reach this request unless it is added here
// too.
void AdminStatsAPI::TaglessRequest::fields(Coder& c) {
    c.optional("projectType", projectType);
    c.optional("platform", platform);
    c.optional("includeTest", includeTest);
    c.optional("paid", paid);
    c.optional("minAgeDays", minAgeDays);
    c.optional("limit", limit);
    c.optional("offset", offset);
}

void AdminStatsAPI::TaglessResponse::fields(Coder& c) {
    c.required("items", items);
    c.required("total", total);
}

void AdminStatsAPI::TopQueriesRequest::fields(Coder& c) {
    c.optional("mode", mode);
    c.optional("limit", limit);
}

// Wraps the list in an object with one key and gives neither a total nor a time range.
void AdminStatsAPI::TopQueriesResponse::fields(Coder& c) {
    c.required("items", items);
}

void AdminStatsAPI::TopQueriesResponse::Item::fields(Coder& c) {
    c.required("query", query);
    // Both forms of the query are required: the text as given and its normalized form. Compare
    // like with like when matching entries.
    c.required("normalizedQuery", normalizedQuery);
    c.required("hitCount", hitCount);
    c.optional("lastHitAt", lastHitAt);
    c.required("modelName", modelName);
    c.required("dimension", dimension);
}

void AdminStatsAPI::SimilarQueriesRequest::fields(Coder& c) {
    c.required("query", query);
    c.optional("limit", limit);
    c.optional("maxCandidates", maxCandidates);
}

void AdminStatsAPI::SimilarQueriesResponse::fields(Coder& c) {
    // Base has the shape of a top query item, so changes to that item's keys also affect this
    // response.
    c.required("base", base);
    c.required("items", items);
}

void AdminStatsAPI::SimilarQueriesResponse::Item::fields(Coder& c) {
    c.required("query", query);
    c.required("normalizedQuery", normalizedQuery);
    c.required("score", score);
    c.required("hitCount", hitCount);
    c.optional("lastHitAt", lastHitAt);
}

// Returns a Task for the unwrapped response type, so callers deal with TopProjectsResponse
// directly. The type argument and the declared return type must name the same response.
auto AdminStatsAPI::topProjects(const TopProjectsRequest& request) const -> Task<TopProjectsResponse> {
    return dataOf(client.postAsAdmin<TopProjectsResponse>(u"admin/stats/projects/top"_s, request));
}

auto AdminStatsAPI::trendingProjects(const TrendingRequest& request) const -> Task<TrendingProjectsResponse> {
    return dataOf(client.postAsAdmin<TrendingProjectsResponse>(u"admin/stats/projects/trending"_s, request));
}

auto AdminStatsAPI::topTags(const TopTagsRequest& request) const -> Task<TopTagsResponse> {
    return dataOf(client.postAsAdmin<TopTagsResponse>(u"admin/stats/tags/top"_s, request));
}

// The capital P in the path is part of the address; the path and the method name are spelled
// separately and do not follow each other.
auto AdminStatsAPI::lowPerformers(const LowPerformersRequest& request) const -> Task<LowPerformersResponse> {
    return dataOf(client.postAsAdmin<LowPerformersResponse>(u"admin/stats/projects/lowPerformers"_s, request));
}

auto AdminStatsAPI::tagless(const TaglessRequest& request) const -> Task<TaglessResponse> {
    return dataOf(client.postAsAdmin<TaglessResponse>(u"admin/stats/projects/tagless"_s, request));
}

auto AdminStatsAPI::topQueries(const TopQueriesRequest& request) const -> Task<TopQueriesResponse> {
    return dataOf(client.postAsAdmin<TopQueriesResponse>(u"admin/stats/search/topQueries"_s, request));
}

// Lives under search with topQueries and needs a query in its request, whereas topQueries can be
// called with nothing set.
auto AdminStatsAPI::similarQueries(const SimilarQueriesRequest& request) const -> Task<SimilarQueriesResponse> {
    return dataOf(client.postAsAdmin<SimilarQueriesResponse>(u"admin/stats/search/similarQueries"_s, request));
}
