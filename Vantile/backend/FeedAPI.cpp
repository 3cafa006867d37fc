/*
 * Fetches one page of the home feed. Only limit and lang are required of a request.
 */
#include "Vantile/backend/FeedAPI.h"

using namespace Qt::StringLiterals;

void FeedAPI::GetRequest::fields(Coder& c) {
    c.required("limit", limit);
    c.optional("offset", offset);
    c.required("lang", lang);
    c.optional("test", test);
    c.optional("configId", configId);
    c.optional("projectType", projectType);
    c.optional("userId", userId);
}

// The next offset counts unreadable items too: from offset 0, 19 items with leftOut 1 lead to 20.
Task<DataAndMeta<std::vector<V2FeedItem>>> FeedAPI::get(const GetRequest& request) const {
    return client.post<std::vector<V2FeedItem>>(u"feed/get"_s, request);
}
