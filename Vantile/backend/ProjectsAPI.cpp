/*
 * Names the JSON fields of the project calls and posts them to their paths. The three searches
 * return meta data and leftOut for paging; random and updateRank go through dataOf and return the
 * data alone. Filter is shared by search and random, and brings its aspect ratio and date range as
 * nested objects.
 */
#include "Vantile/backend/ProjectsAPI.h"

using namespace Qt::StringLiterals;

// No field is required, so each may be given without the others.
void ProjectsAPI::AspectRatioFilter::fields(Coder& c) {
    c.optional("target", target);
    c.optional("tolerance", tolerance);
    c.optional("min", min);
    c.optional("max", max);
}

// Both ends are required, so a range cannot be left open on one side; leave dateRange out of the
// filter instead.
void ProjectsAPI::DateRange::fields(Coder& c) {
    c.required("from", from);
    c.required("to", to);
}

// Paid and published have three states: true, false and unset, which says nothing about them.
void ProjectsAPI::Filter::fields(Coder& c) {
    c.optional("tags", tags);
    c.optional("combineTags", combineTags);
    c.optional("excludeTags", excludeTags);
    c.optional("aspectRatio", aspectRatio);
    c.optional("paid", paid);
    c.optional("timeFilter", timeFilter);
    c.optional("dateRange", dateRange);
    c.optional("published", published);
}

void ProjectsAPI::ColorTolerance::fields(Coder& c) {
    c.optional("h", h);
    c.optional("s", s);
    c.optional("v", v);
}

void ProjectsAPI::SearchRequest::fields(Coder& c) {
    c.optional("filter", filter);
    c.optional("sort", sort);
    c.optional("projectType", projectType);
    c.required("limit", limit);
    c.optional("offset", offset);
    c.required("lang", lang);
}

// Takes no filter, sort or lang, unlike SearchRequest.
void ProjectsAPI::ColorSearchRequest::fields(Coder& c) {
    c.required("color", color);
    c.optional("tolerance", tolerance);
    c.optional("minWeight", minWeight);
    c.optional("projectType", projectType);
    c.required("limit", limit);
    c.optional("offset", offset);
}

// Both sources are optional here, so the coder takes a request with one, both or neither.
void ProjectsAPI::SearchBySourceRequest::fields(Coder& c) {
    c.optional("galleryId", galleryId);
    c.optional("tagIdentifier", tagIdentifier);
    c.optional("projectType", projectType);
    c.required("limit", limit);
    c.optional("offset", offset);
    c.optional("sort", sort);
}

// Has no offset, as random picks have no further pages.
void ProjectsAPI::RandomRequest::fields(Coder& c) {
    c.required("limit", limit);
    c.optional("filter", filter);
    c.optional("projectType", projectType);
}

void ProjectsAPI::UpdateRankRequest::fields(Coder& c) {
    c.required("projectId", projectId);
    c.required("userId", userId);
    c.required("favorite", favorite);
    c.required("lang", lang);
}

// Used for reading. This is a single record and not a list, so one that cannot be read fails the
// whole call instead of being left out.
void ProjectsAPI::UpdateRankResponse::fields(Coder& c) {
    c.required("updated", updated);
    c.required("dailyUpdated", dailyUpdated);
}

// Records that cannot be read are skipped and counted: 30 found with 2 unreadable give 28 projects
// and leftOut 2, and the next page begins 30 further on. If none can be read, the call fails.
auto ProjectsAPI::search(const SearchRequest& request) const -> Task<DataAndMeta<Projects>> {
    return client.post<Projects>(u"projects/search"_s, request);
}

auto ProjectsAPI::searchByColor(const ColorSearchRequest& request) const -> Task<DataAndMeta<Projects>> {
    return client.post<Projects>(u"projects/searchByColor"_s, request);
}

auto ProjectsAPI::searchBySource(const SearchBySourceRequest& request) const -> Task<DataAndMeta<Projects>> {
    return client.post<Projects>(u"projects/searchBySource"_s, request);
}

auto ProjectsAPI::random(qint64 limit, const std::optional<Filter>& filter,
                         std::optional<V2ProjectType> projectType) const -> Task<Projects> {
    // The values are matched by position, so their order must stay that of RandomRequest's
    // members.
    return dataOf(client.post<Projects>(u"projects/random"_s, RandomRequest{limit, filter, projectType}));
}

// Returns what the server says it updated; a refusal arrives as an exception when the task is
// awaited.
auto ProjectsAPI::updateRank(const UpdateRankRequest& request) const -> Task<UpdateRankResponse> {
    return dataOf(client.post<UpdateRankResponse>(u"projects/updateRank"_s, request));
}
