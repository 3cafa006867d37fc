#pragma once

#include "Vantile/admin/AdminSessionAPI.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

class Error;
class UserDefaults;

// Who is signed in to the admin console, and what the backend last said about that. All but the key is kept in the
// defaults; the key is only in the keychain, or in memory when there is none. Main loop only.
class AdminSessionStore final : public ObservableObject {
public:
    // From its first use on, requests carry its key and user id.
    static const Ref<AdminSessionStore>& shared();

    AdminSessionStore(UserDefaults& defaults, std::function<APIClient()> makeClient);

    Published<std::optional<QString>> adminUserId; // none for a key that is good for the whole console
    Published<std::optional<QString>> adminKey;
    Published<std::optional<AdminSessionRole>> role;
    Published<std::optional<AdminSessionAuthType>> authType;
    Published<std::optional<qint64>> keyVersion;
    Published<std::optional<Date>> lastValidatedAt;

    Published<bool> isRefreshingStatus = false; // also while signing in
    Published<std::optional<QString>> signInPrefillUserId;
    Published<std::optional<QString>> sessionMessage; // what went wrong last

    // For the navigation: true shows the console's tab, false locks it.
    const Subject<bool> tabAccess;

    bool isSuperadmin() const { return role == AdminSessionRole::superadmin; }

    // Whether the backend took the key.
    Task<bool> signIn(QString userId, QString key);
    // Asks the backend again, but not twice within half a minute unless forced. A failure keeps the session.
    Task<> refreshStatus(bool force = false);
    void signOut(bool clearPrefill, bool lockTab);

private:
    void loadKey();
    void apply(const AdminSessionAPI::StatusResponse& status, const std::optional<QString>& userId, const QString& key);

    UserDefaults& defaults;
    const std::function<APIClient()> makeClient;
    std::optional<double> lastStatusCheckAt; // by the clock that is never set
};

// What the console says about a failed call.
QString adminSessionErrorMessage(const Error& error);
