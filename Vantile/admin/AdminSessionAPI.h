#pragma once

#include "Vantile/backend/APIClient.h"

enum class AdminSessionRole { admin, superadmin };
constexpr auto rawTexts(AdminSessionRole) {
    return std::array{"admin", "superadmin"};
}

// Whether the key is good for the whole console or was granted to one user.
enum class AdminSessionAuthType { global, grant };
constexpr auto rawTexts(AdminSessionAuthType) {
    return std::array{"global", "grant"};
}

struct AdminSessionAPI {
    struct StatusResponse {
        bool isAdmin = false;
        AdminSessionRole role = AdminSessionRole::admin;
        AdminSessionAuthType authType = AdminSessionAuthType::global;
        std::optional<QString> userId;
        std::optional<qint64> keyVersion;
        bool canManageAccess = false;
        void fields(Coder& c);
        bool operator==(const StatusResponse&) const = default;
    };

    APIClient client;

    // Asks about credentials that are not stored yet.
    Task<StatusResponse> validate(const std::optional<QString>& adminUserId, const QString& adminKey) const;
    // Asks about those of the session.
    Task<StatusResponse> status() const;
};
