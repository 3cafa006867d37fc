/*
 * Sends the two gallery calls and names their JSON fields. A search keeps the meta data for
 * paging, while a lookup by ids returns the bare list.
 */
#include "Vantile/backend/GalleriesAPI.h"

using namespace Qt::StringLiterals;

void GalleriesAPI::SearchRequest::fields(Coder& c) {
    c.optional("query", query);
    c.required("lang", lang);
    c.optional("projectType", projectType);
    c.optional("published", published);
    c.optional("test", test);
    c.required("limit", limit);
    c.optional("offset", offset);
}

void GalleriesAPI::GetByIdsRequest::fields(Coder& c) {
    c.required("ids", ids);
}

auto GalleriesAPI::search(const SearchRequest& request) const -> Task<DataAndMeta<Galleries>> {
    return client.post<Galleries>(u"galleries/search"_s, request);
}

// dataOf also drops leftOut, so do not count on one gallery per id: if one of three records cannot
// be read, two come back.
auto GalleriesAPI::getByIds(const std::vector<QString>& ids) const -> Task<Galleries> {
    return dataOf(client.post<Galleries>(u"galleries/getByIds"_s, GetByIdsRequest{ids}));
}
