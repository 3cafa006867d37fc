#include "Vantile/admin/AdminRequests.h"

void AdminIdRequest::fields(Coder& c) {
    c.required("id", id);
}

void AdminAutoTranslateRequest::fields(Coder& c) {
    c.required("id", id);
    c.optional("sourceText", sourceText);
    c.required("overwrite", overwrite);
    c.optional("langs", langs);
}

void AdminBatchRequest::fields(Coder& c) {
    c.required("ids", ids);
    c.optional("overwrite", overwrite);
    c.optional("langs", langs);
}

namespace {

Task<> completion(Task<ApiResponse<JSONValue>> reply) {
    co_await std::move(reply);
}

} // namespace

Task<> sendDeletion(const APIClient& client, const QString& path, const QString& id) {
    return completion(
        client.send<JSONValue>(APIRequest<AdminIdRequest>{.path = path, .requiresAdminKey = true, .body = {id}}));
}

Task<> confirmation(Task<DataAndMeta<JSONValue>> reply) {
    co_await std::move(reply);
}
