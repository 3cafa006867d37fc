/*
 * Looks up users and manages their access to the admin console. Searching and getUser give user
 * records. Granting, rotating and revoking take just a user id and share one reply type, which
 * puts the user's record next to what the command has to say about the key.
 */
#include "Vantile/admin/AdminUserAccessAPI.h"

using namespace Qt::StringLiterals;

void AdminUserAccessAPI::UserStats::fields(Coder& c) {
    c.required("downloadsCount", downloadsCount);
    c.required("favoritesCount", favoritesCount);
    c.required("totalSignals", totalSignals);
    c.optional("lastActivityAt", lastActivityAt);
}

void AdminUserAccessAPI::AccessGrantSummary::fields(Coder& c) {
    c.required("role", role);
    c.required("status", status);
    c.required("keyVersion", keyVersion);
    c.optional("keyFingerprint", keyFingerprint);
    c.required("createdAt", createdAt);
    c.required("updatedAt", updatedAt);
    c.optional("grantedBy", grantedBy);
    c.optional("revokedAt", revokedAt);
    c.optional("lastValidatedAt", lastValidatedAt);
    c.optional("lastUsedAt", lastUsedAt);
}

void AdminUserAccessAPI::UserRecord::fields(Coder& c) {
    c.required("userId", userId);
    c.required("knownUser", knownUser);
    c.required("stats", stats);
    // Check that it is there before reading a status: having no grant is a different case from
    // having one with the status "revoked".
    c.optional("access", access);
}

void AdminUserAccessAPI::KeyMutationResponse::fields(Coder& c) {
    c.required("user", user);
    // One type serves three commands, so these three are optional and a caller has to check each
    // before using it.
    c.optional("plainKey", plainKey);
    c.optional("loginLink", loginLink);
    c.optional("revoked", revoked);
}

void AdminUserAccessAPI::SearchRequest::fields(Coder& c) {
    c.optional("query", query);
    // Required, unlike query, so a request whose limit was not set carries the starting value 0.
    c.required("limit", limit);
}

void AdminUserAccessAPI::UserRequest::fields(Coder& c) {
    c.required("userId", userId);
}

auto AdminUserAccessAPI::searchUsers(const SearchRequest& request) const -> Task<std::vector<UserRecord>> {
    return dataOf(client.postAsAdmin<std::vector<UserRecord>>(u"admin/access/users/search"_s, request));
}

auto AdminUserAccessAPI::getUser(const UserRequest& request) const -> Task<UserRecord> {
    return dataOf(client.postAsAdmin<UserRecord>(u"admin/access/users/get"_s, request));
}

// If the reply has a plainKey, take it from this result: the record that getUser gives has a
// member for the fingerprint but none for the key.
auto AdminUserAccessAPI::grant(const UserRequest& request) const -> Task<KeyMutationResponse> {
    return dataOf(client.postAsAdmin<KeyMutationResponse>(u"admin/access/grant"_s, request));
}

auto AdminUserAccessAPI::rotate(const UserRequest& request) const -> Task<KeyMutationResponse> {
    return dataOf(client.postAsAdmin<KeyMutationResponse>(u"admin/access/rotate"_s, request));
}

auto AdminUserAccessAPI::revoke(const UserRequest& request) const -> Task<KeyMutationResponse> {
    return dataOf(client.postAsAdmin<KeyMutationResponse>(u"admin/access/revoke"_s, request));
}
