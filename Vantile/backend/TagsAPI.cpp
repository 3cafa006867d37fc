/*
 * Codes the three tag requests and posts them, each to its own path. search hands on the reply
 * with its meta, while the two lookups pass theirs through dataOf and give just the tags. The
 * lookups take loose arguments and build the request themselves.
 */
#include "Vantile/backend/TagsAPI.h"

using namespace Qt::StringLiterals;

// Without a query the key is optional, yet limit and lang are required.
void TagsAPI::SearchRequest::fields(Coder& c) {
    c.optional("query", query);
    c.optional("hidden", hidden);
    c.optional("projectType", projectType);
    c.required("limit", limit);
    c.optional("offset", offset);
    c.required("lang", lang);
}

void TagsAPI::GetByIdentifiersRequest::fields(Coder& c) {
    c.required("identifiers", identifiers);
    c.required("lang", lang);
    c.optional("projectType", projectType);
}

void TagsAPI::GetByIdsRequest::fields(Coder& c) {
    c.required("ids", ids);
    c.required("lang", lang);
    c.optional("projectType", projectType);
}

auto TagsAPI::search(const SearchRequest& request) const -> Task<DataAndMeta<Tags>> {
    return client.post<Tags>(u"tags/search"_s, request);
}

auto TagsAPI::getByIdentifiers(const std::vector<qint64>& identifiers, const QString& lang,
                               std::optional<V2ProjectType> projectType) const -> Task<Tags> {
    // Filled by position, so the arguments must follow the order of the struct's members:
    // identifiers, lang, projectType.
    const GetByIdentifiersRequest request{identifiers, lang, projectType};
    return dataOf(client.post<Tags>(u"tags/getByIdentifiers"_s, request));
}

// The counterpart of getByIdentifiers for textual ids, with its own path and its own key, ids.
auto TagsAPI::getByIds(const std::vector<QString>& ids, const QString& lang,
                       std::optional<V2ProjectType> projectType) const -> Task<Tags> {
    return dataOf(client.post<Tags>(u"tags/getByIds"_s, GetByIdsRequest{ids, lang, projectType}));
}
