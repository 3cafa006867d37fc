/*
 * Asks the backend whether admin credentials are good and what they allow. validate puts the given
 * ones in the headers of a single request, while status goes out with those of the session.
 */
#include "Vantile/admin/AdminSessionAPI.h"

using namespace Qt::StringLiterals;

void AdminSessionAPI::StatusResponse::fields(Coder& c) {
    c.required("isAdmin", isAdmin);
    c.required("role", role);
    c.required("authType", authType);
    c.optional("userId", userId);
    c.optional("keyVersion", keyVersion);
    c.required("canManageAccess", canManageAccess);
}

auto AdminSessionAPI::validate(const std::optional<QString>& adminUserId, const QString& adminKey) const
    -> Task<StatusResponse> {
    HTTPHeaders headers{{u"admin-key"_s, adminKey}};
    const QString userId = adminUserId.value_or(QString()).trimmed();
    // A missing or blank id sends no header at all. The key goes as given, so the caller trims it.
    if (!userId.isEmpty()) headers.set(u"admin-user-id"_s, userId);
    return dataOf(client.sendExpectingData<StatusResponse>(
        APIRequest<EmptyBody>{.path = u"admin/session/validate"_s, .additionalHeaders = headers}));
}

auto AdminSessionAPI::status() const -> Task<StatusResponse> {
    return dataOf(client.postAsAdmin<StatusResponse>(u"admin/session/status"_s, EmptyBody()));
}
