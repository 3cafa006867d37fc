/*
 * Turns the console's review requests into admin posts and their answers into records. Each
 * request lists its fields for the Coder, and each call pairs one path with one answer type. Calls
 * that return a record unwrap it with dataOf, those that only change something go through
 * confirmation, and search alone passes on the metadata beside its data. The calls are not
 * coroutines: they hand the client's task to the caller, and errors are left to whoever awaits it.
 */
#include "Vantile/admin/AdminReviewsAPI.h"

using namespace Qt::StringLiterals;

void AdminReviewsAPI::SearchRequest::fields(Coder& c) {
    // The filter writes into the same coder, so its fields stand beside limit and offset and not
    // in an object of their own. A field added here must not share a name with one of the filter.
    filter.fields(c);
    c.optional("responseOutdated", responseOutdated);
    c.optional("responseStateGroup", responseStateGroup);
    c.required("limit", limit);
    c.optional("offset", offset);
}

void AdminReviewsAPI::EnrichFilterRequest::fields(Coder& c) {
    c.optional("appKey", appKey);
    c.required("store", store);
    c.optional("rating", rating);
    c.required("answered", answered);
    c.required("hasAi", hasAi);
    c.optional("reviewType", reviewType);
    c.optional("query", query);
}

void AdminReviewsAPI::RegenerateRequest::fields(Coder& c) {
    c.required("scope", scope);
    c.optional("variantIndexes", variantIndexes);
}

void AdminReviewsAPI::EnrichRequest::fields(Coder& c) {
    c.optional("reviewKeys", reviewKeys);
    // Here the same filter is nested under its own name, unlike in a search.
    c.optional("filter", filter);
    c.required("limit", limit);
    c.required("includeAnswered", includeAnswered);
    c.required("force", force);
    c.required("mode", mode);
    c.optional("regenerate", regenerate);
    c.required("variantCount", variantCount);
    c.optional("reasoningEffort", reasoningEffort);
}

void AdminReviewsAPI::SendBatchRequest::fields(Coder& c) {
    c.required("reviewKeys", reviewKeys);
    c.required("source", source);
    c.optional("variantIndex", variantIndex);
}

void AdminReviewsAPI::SetSelectedVariantRequest::fields(Coder& c) {
    // The key's fields lie flat beside variantIndex. The draft and response requests are built the
    // same way, so a field added to AdminReviewKey reaches all of them, and get as well.
    review.fields(c);
    c.required("variantIndex", variantIndex);
}

void AdminReviewsAPI::UpdateDraftRequest::fields(Coder& c) {
    review.fields(c);
    c.required("text", text);
}

void AdminReviewsAPI::SendResponseRequest::fields(Coder& c) {
    review.fields(c);
    c.required("responseText", responseText);
}

void AdminReviewsAPI::ConfigRequest::fields(Coder& c) {
    c.required("appKey", appKey);
    c.required("store", store);
}

void AdminReviewsAPI::ConfigUpsertRequest::fields(Coder& c) {
    c.required("appKey", appKey);
    c.required("store", store);
    c.required("promptExtra", promptExtra);
}

auto AdminReviewsAPI::search(const SearchRequest& request) const
    -> Task<DataAndMeta<std::vector<AdminReviewListItem>>> {
    // Returned without dataOf, so that the caller keeps the metadata that came with the items.
    return client.postAsAdmin<std::vector<AdminReviewListItem>>(u"admin/reviews/search"_s, request);
}

Task<AdminReviewDetailsDTO> AdminReviewsAPI::get(const GetRequest& request) const {
    return dataOf(client.postAsAdmin<AdminReviewDetailsDTO>(u"admin/reviews/get"_s, request));
}

Task<AdminReviewEnrichResultDTO> AdminReviewsAPI::enrich(const EnrichRequest& request) const {
    return dataOf(client.postAsAdmin<AdminReviewEnrichResultDTO>(u"admin/reviews/ai/enrich"_s, request));
}

Task<> AdminReviewsAPI::setSelectedVariant(const SetSelectedVariantRequest& request) const {
    // The answer is read as free JSON and gives the caller no value. Whoever needs the stored
    // state afterwards has to ask for it with get.
    return confirmation(client.postAsAdmin<JSONValue>(u"admin/reviews/enrichment/setSelectedVariant"_s, request));
}

Task<> AdminReviewsAPI::updateDraft(const UpdateDraftRequest& request) const {
    return confirmation(client.postAsAdmin<JSONValue>(u"admin/reviews/enrichment/updateDraft"_s, request));
}

Task<> AdminReviewsAPI::sendResponse(const SendResponseRequest& request) const {
    return confirmation(client.postAsAdmin<JSONValue>(u"admin/reviews/sendResponse"_s, request));
}

Task<AdminReviewSendBatchResultDTO> AdminReviewsAPI::sendResponseBatch(const SendBatchRequest& request) const {
    // A finished task does not mean that all replies went out: the result has its own lists of
    // skipped and failed reviews, which the caller must look at.
    return dataOf(client.postAsAdmin<AdminReviewSendBatchResultDTO>(u"admin/reviews/sendResponseBatch"_s, request));
}

Task<AdminReviewConfigDTO> AdminReviewsAPI::getConfig(const ConfigRequest& request) const {
    return dataOf(client.postAsAdmin<AdminReviewConfigDTO>(u"admin/reviews/config/get"_s, request));
}

Task<> AdminReviewsAPI::upsertConfig(const ConfigUpsertRequest& request) const {
    return confirmation(client.postAsAdmin<JSONValue>(u"admin/reviews/config/upsert"_s, request));
}
