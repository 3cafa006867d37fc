/*
 * Describes who has access to the admin console and the calls that look this up or change it. The
 * reply types are only named inside the struct and defined below it, which is enough for declaring
 * the methods. Their order below matters: UserRecord holds UserStats and AccessGrantSummary by
 * value and KeyMutationResponse holds a UserRecord, so each has to come after what it contains.
 */
#pragma once

#include "Vantile/admin/AdminSessionAPI.h"

// Who may use the admin console.
struct AdminUserAccessAPI {
    struct SearchRequest {
        std::optional<QString> query;
        qint64 limit = 0;
        void fields(Coder& c);
    };
    struct UserRequest {
        QString userId;
        void fields(Coder& c);
    };
    struct UserStats;
    struct AccessGrantSummary;
    struct UserRecord;
    struct KeyMutationResponse;

    APIClient client;

    Task<std::vector<UserRecord>> searchUsers(const SearchRequest& request) const;
    Task<UserRecord> getUser(const UserRequest& request) const;
    Task<KeyMutationResponse> grant(const UserRequest& request) const;
    Task<KeyMutationResponse> rotate(const UserRequest& request) const;
    Task<KeyMutationResponse> revoke(const UserRequest& request) const;
};

struct AdminUserAccessAPI::UserStats {
    qint64 downloadsCount = 0;
    qint64 favoritesCount = 0;
    qint64 totalSignals = 0;
    std::optional<Date> lastActivityAt;

    void fields(Coder& c);
    bool operator==(const UserStats&) const = default;
};

struct AdminUserAccessAPI::AccessGrantSummary {
    // Only a starting value: a summary that was not decoded says admin too, so do not take it as a
    // sign of access.
    AdminSessionRole role = AdminSessionRole::admin;
    QString status; // "active", "revoked", or whatever else the backend says
    qint64 keyVersion = 0;
    std::optional<QString> keyFingerprint;
    Date createdAt;
    Date updatedAt;
    std::optional<QString> grantedBy;
    std::optional<Date> revokedAt;
    std::optional<Date> lastValidatedAt;
    std::optional<Date> lastUsedAt;

    void fields(Coder& c);
    bool operator==(const AccessGrantSummary&) const = default;
};

struct AdminUserAccessAPI::UserRecord {
    QString userId;
    bool knownUser = false;
    UserStats stats;
    std::optional<AccessGrantSummary> access;

    void fields(Coder& c);
    bool operator==(const UserRecord&) const = default;
};

struct AdminUserAccessAPI::KeyMutationResponse {
    UserRecord user;
    std::optional<QString> plainKey; // comes this once and is kept nowhere
    std::optional<QString> loginLink;
    // Empty means that the reply said nothing about it, which is not the same as false.
    std::optional<bool> revoked;

    void fields(Coder& c);
    bool operator==(const KeyMutationResponse&) const = default;
};
