/*
 * Names the keys of a feed request, of which userId and limit are required, and posts it to
 * recommendations/feed for projects with their meta.
 */
#include "Vantile/backend/RecommendationsAPI.h"

using namespace Qt::StringLiterals;

void RecommendationsAPI::FeedRequest::fields(Coder& c) {
    c.required("userId", userId);
    c.optional("projectType", projectType);
    c.optional("minScore", minScore);
    c.required("limit", limit);
    c.optional("offset", offset);
}

Task<DataAndMeta<std::vector<V2Project>>> RecommendationsAPI::feed(const FeedRequest& request) const {
    return client.post<std::vector<V2Project>>(u"recommendations/feed"_s, request);
}
