/*
 * Encodes the requests that several admin groups share, works out the difference between two
 * states of a record, and waits for replies whose content is not needed.
 */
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

// From {id: "7", name: "A", emoji: "x"} to {id: "7", name: "B"} the result is {emoji: null, id:
// "7", name: "B"}.
AdminChanges changesSince(const JSONValue& before, const JSONValue& now) {
    AdminChanges changes;
    for (const auto& [key, _] : before.members()) {
        if (now[key.utf8()].isNull()) changes[*key.text()] = {};
    }
    for (const auto& [key, value] : now.members()) {
        if (key.utf8() == "id" || !(before[key.utf8()] == value)) changes[*key.text()] = value;
    }
    return changes;
}

namespace {

// Awaiting still lets an error of the call reach the caller; the reply alone is dropped.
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
