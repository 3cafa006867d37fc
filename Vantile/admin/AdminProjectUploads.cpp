/*
 * Carries an upload from preparation to completion and lets the admin look at or retry what the
 * backend has. `prepareUpload` gives the address, method and headers that `uploadFile` needs; the
 * entity tag that this returns is then passed to `completeUpload` with the upload's id. The file
 * itself goes through the bare session, the other calls through the client's `postAsAdmin`.
 */
#include "Vantile/admin/AdminProjectsAPI.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/URLSession.h"

using namespace Qt::StringLiterals;

void AdminProjectsAPI::UploadsListRequest::fields(Coder& c) {
    c.optional("status", status);
    c.optional("platform", platform);
    c.required("limit", limit);
    c.optional("offset", offset);
}

void AdminProjectsAPI::UploadsGetRequest::fields(Coder& c) {
    c.required("uploadId", uploadId);
}

void AdminProjectsAPI::UploadsRetryRequest::fields(Coder& c) {
    c.required("uploadIds", uploadIds);
}

void AdminProjectsAPI::UploadsListItem::fields(Coder& c) {
    c.required("_id", id);
    c.optional("kind", kind);
    c.required("status", status);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
    c.optional("file", file);
}

Task<V2PreparedUploadResponse> AdminProjectsAPI::prepareUpload(const Fields& fields) const {
    return dataOf(client.postAsAdmin<V2PreparedUploadResponse>(u"admin/projects/uploads/prepare"_s, fields));
}

namespace {

// The parameters are values, since a coroutine's references could dangle once it is suspended;
// `uploadFile` gets references and makes the copies by calling this.
Task<std::optional<QString>> transfer(Ref<URLSession> session, QUrl file, V2PreparedUploadResponse prepared) {
    using Failure = TemplatesAPIError;
    auto request = URLRequest::prepared(prepared.uploadUrl);
    if (!request) throw Failure(Failure::InvalidURL{prepared.uploadUrl});
    request->method = prepared.uploadMethod;
    if (prepared.uploadHeaders) {
        for (const auto& [name, value] : *prepared.uploadHeaders)
            request->headers.set(name, value);
    }
    request->body = BodyFile{file};

    URLReply reply;
    // Network failures become the API's own error, so callers have one type to catch for them.
    try {
        reply = co_await session->data(*std::move(request));
    } catch (const URLError& error) {
        throw Failure(Failure::Transport{error});
    }
    // A reply that is not HTTP gets -1 and so fails the range check below, as 199 or 300 would.
    const int status = reply.response.isHTTP ? reply.response.status : -1;
    if (status < 200 || status > 299) {
        // The storage's own words go into the error; a body of blanks alone counts as none.
        const QString text = bodyText(reply.data).value_or(QString()).trimmed();
        throw Failure(Failure::HTTP{status, text.isEmpty() ? std::nullopt : std::optional(text)});
    }
    auto etag = reply.response.headers.value(u"ETag"_s);
    // HTTP puts entity tags in quotes: "abc" in the header is returned as abc.
    if (etag) etag->remove(u'"');
    co_return etag;
}

} // namespace

Task<std::optional<QString>> AdminProjectsAPI::uploadFile(const QUrl& file,
                                                          const V2PreparedUploadResponse& prepared) const {
    return transfer(client.session, file, prepared);
}

Task<V2UploadEnqueuedResponse> AdminProjectsAPI::completeUpload(const QString& uploadId,
                                                                const std::optional<QString>& etag) const {
    Fields fields{{u"uploadId"_s, uploadId}};
    // An empty tag is left out just as a missing one.
    if (etag && !etag->isEmpty()) fields[u"etag"_s] = *etag;
    return dataOf(client.postAsAdmin<V2UploadEnqueuedResponse>(u"admin/projects/uploads/complete"_s, fields));
}

Task<V2UploadDetails> AdminProjectsAPI::uploadDetails(const QString& uploadId) const {
    return dataOf(client.postAsAdmin<V2UploadDetails>(u"admin/projects/uploads/get"_s, UploadsGetRequest{uploadId}));
}

auto AdminProjectsAPI::listUploads(const UploadsListRequest& request) const
    -> Task<DataAndMeta<std::vector<UploadsListItem>>> {
    return client.postAsAdmin<std::vector<UploadsListItem>>(u"admin/projects/uploads/list"_s, request);
}

Task<JSONValue> AdminProjectsAPI::retryUploads(const std::vector<QString>& uploadIds) const {
    return dataOf(client.postAsAdmin<JSONValue>(u"admin/projects/uploads/retry"_s, UploadsRetryRequest{uploadIds}));
}
