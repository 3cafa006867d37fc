/*
 * Sends the two kinds of project search and names the keys of their requests and answers. Each
 * search is a single POST through the client, and both come back as the same response type, so
 * callers can handle the results alike.
 */
#include "Vantile/backend/VectorSearchAPI.h"

using namespace Qt::StringLiterals;

// Text, project and vector are all optional here, and nothing checks that one of them is set. That
// is left to the caller.
void VectorSearchAPI::SemanticRequest::fields(Coder& c) {
    c.optional("query", query);
    c.optional("projectId", projectId);
    c.optional("userVector", userVector);
    c.optional("projectType", projectType);
    c.optional("aspectRatio", aspectRatio);
    c.required("limit", limit);
    c.optional("offset", offset);
}

// Unlike the semantic request, this one cannot do without a project, and it always states the
// published flag.
void VectorSearchAPI::SimilarRequest::fields(Coder& c) {
    c.required("projectId", projectId);
    c.required("limit", limit);
    c.optional("offset", offset);
    c.required("published", published);
    c.optional("minScore", minScore);
    c.optional("projectType", projectType);
    c.optional("aspectRatio", aspectRatio);
}

// The id and score are required; the rest may be missing, as with a catalogue project.
void VectorSearchAPI::ProjectWithScore::fields(Coder& c) {
    c.required("_id", id);
    c.required("score", score);
    c.optional("paid", paid);
    c.optional("tags", tags);
    c.optional("imageUrl", imageUrl);
    c.optional("previewUrl", previewUrl);
    c.optional("projectUrl", projectUrl);
    c.optional("blurhash", blurhash);
    c.optional("width", width);
    c.optional("height", height);
    c.optional("projectFiles", projectFiles);
    c.optional("availablePlatforms", availablePlatforms);
    c.optional("published", published);
    c.optional("author", author);
    c.optional("authorUrl", authorUrl);
    c.optional("keyColors", keyColors);
    c.optional("projectType", projectType);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
}

// The total and hasMore are required along with the items, so paging need not guess whether more
// follows.
void VectorSearchAPI::SemanticResponse::fields(Coder& c) {
    c.required("items", items);
    c.required("total", total);
    c.required("hasMore", hasMore);
    c.optional("threshold", threshold);
    c.optional("sourceProjectId", sourceProjectId);
}

// Not a coroutine itself: it hands on the client's task.
Task<DataAndMeta<VectorSearchAPI::SemanticResponse>> VectorSearchAPI::semantic(const SemanticRequest& request) const {
    return client.post<SemanticResponse>(u"search/semantic"_s, request);
}

Task<DataAndMeta<VectorSearchAPI::SemanticResponse>> VectorSearchAPI::similar(const SimilarRequest& request) const {
    return client.post<SemanticResponse>(u"search/similar"_s, request);
}
