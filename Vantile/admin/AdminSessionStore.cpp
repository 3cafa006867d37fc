/*
 * Keeps the admin session in step with the backend, the defaults and the keychain. The constructor
 * loads what was kept and then attaches observers, so that later assignments are saved by
 * themselves. signIn and refreshStatus ask the backend and pass a good answer to apply; signOut
 * empties the same properties, which removes the saved copies. The shared store also supplies its
 * key and user id to requests. The adminKey is what decides whether there is a session to refresh.
 */
#include "Vantile/admin/AdminSessionStore.h"

#include "Vantile/admin/AdminKeychainStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/AdminCredentials.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

using Failure = TemplatesAPIError;
using Status = AdminSessionAPI::StatusResponse;

const QString userIdKey = u"pellam.adminUserId"_s;
const QString roleKey = u"pellam.adminRole"_s;
const QString authTypeKey = u"pellam.adminAuthType"_s;
const QString keyVersionKey = u"pellam.adminKeyVersion"_s;
const QString lastValidatedKey = u"pellam.adminLastValidatedAt"_s;
const QString legacyKeyKey = u"pellam.adminKey"_s;

constexpr double secondsBetweenChecks = 30;

template <class T>
void keep(Published<std::optional<T>>& property, UserDefaults& defaults, const QString& key) {
    // The observer reads the property by reference when it runs, so property and defaults must
    // outlive it. Enumerations are saved as their raw text, which stays valid when enumerators are
    // reordered.
    property.didSet([&property, &defaults, key] {
        if (!property) return defaults.removeObject(key);
        if constexpr (TextEnumeration<T>) {
            defaults.set(rawValue(*property.get()), key);
        } else {
            defaults.set(Value(*property.get()), key);
        }
    });
}

bool isAuthorizationFailure(const Error& error) {
    const auto* failure = dynamic_cast<const Failure*>(&error);
    if (!failure) return false;
    if (const auto* http = failure->as<Failure::HTTP>()) return http->statusCode == 401 || http->statusCode == 403;
    const auto* envelope = failure->as<Failure::Envelope>();
    return envelope && (envelope->code == u"UNAUTHORIZED" || envelope->code == u"FORBIDDEN");
}

// A key that the backend knows is not enough: it must be an admin's.
Status requireAdmin(Status status) {
    // Thrown as a 403, so that isAuthorizationFailure treats it like a refusal by the backend
    // itself.
    if (!status.isAdmin) throw Failure(Failure::HTTP{403, std::nullopt});
    return status;
}

} // namespace

const Ref<AdminSessionStore>& AdminSessionStore::shared() {
    static const auto& only = *[] {
        // Never deleted, so the store stays usable while other statics are torn down. The provider
        // captures the store and not its values, so it reads the key and id current at the time it
        // is called.
        auto* store = new Ref<AdminSessionStore>(
            make<AdminSessionStore>(UserDefaults::standard(), [] { return AdminAPIProvider::shared().makeClient(); }));
        AdminCredentials::provide([store = *store] { return AdminCredentials{store->adminKey, store->adminUserId}; });
        return store;
    }();
    return only;
}

// The initializers read the parameter defaults, as the member of that name is set up after them.
// signInPrefillUserId copies adminUserId, which therefore has to be declared first.
AdminSessionStore::AdminSessionStore(UserDefaults& defaults, std::function<APIClient()> makeClient)
    : adminUserId(defaults.object(userIdKey).text())
    , role(fromRawValue<AdminSessionRole>(defaults.object(roleKey).text().value_or(QString())))
    , authType(fromRawValue<AdminSessionAuthType>(defaults.object(authTypeKey).text().value_or(QString())))
    , keyVersion(defaults.object(keyVersionKey).integer())
    , lastValidatedAt(defaults.object(lastValidatedKey).date())
    , signInPrefillUserId(adminUserId.get())
    , defaults(defaults)
    , makeClient(std::move(makeClient)) {
    // Must come before the observers: otherwise loading would write the key back and drop the old
    // copy even when the keychain had refused it.
    loadKey();
    keep(adminUserId, defaults, userIdKey);
    keep(role, defaults, roleKey);
    keep(authType, defaults, authTypeKey);
    keep(keyVersion, defaults, keyVersionKey);
    keep(lastValidatedAt, defaults, lastValidatedKey);
    adminKey.didSet([this] {
        if (adminKey) {
            AdminKeychainStore::shared().save(*adminKey.get());
        } else {
            AdminKeychainStore::shared().delete_();
        }
        // Runs on sign-out too; a copy left here would be picked up by loadKey at the next start
        // and sign the user in again.
        this->defaults.removeObject(legacyKeyKey);
    });
}

void AdminSessionStore::loadKey() {
    const auto& keychain = AdminKeychainStore::shared();
    adminKey = keychain.read();
    // Earlier versions had the key among the defaults.
    const auto legacyKey = defaults.object(legacyKeyKey).text();
    if (!legacyKey) return;
    // Worked out before adminKey is filled from the old copy, or it would be true even after a
    // failed save. A key already in the keychain wins and nothing is saved. If the save fails, the
    // key is used from memory and the old copy stays for another try.
    const bool isKept = adminKey || keychain.save(*legacyKey);
    if (!adminKey) adminKey = legacyKey;
    if (isKept) defaults.removeObject(legacyKeyKey);
}

Task<bool> AdminSessionStore::signIn(QString userId, QString key) {
    // Keeps the store alive while the coroutine waits for the answer.
    const Ref alive(this);
    const auto typedId = trimmedNonEmpty(userId);
    key = key.trimmed();
    if (key.isEmpty()) {
        sessionMessage = localized("admin.signin.emptyKeyError");
        co_return false;
    }
    isRefreshingStatus = true;
    std::optional<Status> status;
    try {
        // If the call or requireAdmin throws, status stays empty and apply is not reached, so an
        // earlier session is left as it was and the result is false.
        status = requireAdmin(co_await AdminSessionAPI{makeClient()}.validate(typedId, key));
        const auto id = status->userId ? status->userId : typedId;
        apply(*status, id, key);
        tabAccess.send(true);
        signInPrefillUserId = id;
        sessionMessage = std::nullopt;
    } catch (const Error& error) {
        if (!isCancellation(error)) sessionMessage = adminSessionErrorMessage(error);
    }
    isRefreshingStatus = false;
    co_return status.has_value();
}

Task<> AdminSessionStore::refreshStatus(bool force) {
    const Ref alive(this);
    const auto key = adminKey.get();
    if (!key || isRefreshingStatus) co_return;
    // With no earlier check the difference is infinite and the call goes ahead. After a check at
    // 100 seconds, one at 120 is skipped and one at 130 is made.
    const double sinceLastCheck = Clock::current().mediaTime() - lastStatusCheckAt.value_or(-HUGE_VAL);
    if (!force && sinceLastCheck < secondsBetweenChecks) co_return;

    isRefreshingStatus = true;
    std::optional<Status> status;
    std::optional<QString> message;
    try {
        status = requireAdmin(co_await AdminSessionAPI{makeClient()}.status());
    } catch (const Error& error) {
        // A cancelled check says nothing about the session, so the message shown before stays.
        message = isCancellation(error)           ? sessionMessage.get()
                  : isAuthorizationFailure(error) ? localized("admin.session.checkFailedPreserved")
                                                  : adminSessionErrorMessage(error);
    }
    isRefreshingStatus = false;
    // Who has signed out meanwhile, or in with another key, is not meant by this answer.
    if (adminKey != key) co_return;
    // An answer without a user id keeps the present one.
    if (status) apply(*status, status->userId ? status->userId : adminUserId.get(), *key);
    sessionMessage = message;
    // Set after failures as well, so that an unreachable backend is not asked again at once.
    lastStatusCheckAt = Clock::current().mediaTime();
}

void AdminSessionStore::apply(const Status& status, const std::optional<QString>& userId, const QString& key) {
    // A global key belongs to no single user, so an id typed or sent along with it is dropped.
    adminUserId = status.authType == AdminSessionAuthType::grant ? trimmedNonEmpty(userId) : std::nullopt;
    adminKey = trimmedNonEmpty(key);
    role = status.role;
    authType = status.authType;
    keyVersion = status.keyVersion;
    lastValidatedAt = Clock::current().now();
}

void AdminSessionStore::signOut(bool clearPrefill, bool lockTab) {
    adminUserId = std::nullopt;
    adminKey = std::nullopt;
    role = std::nullopt;
    authType = std::nullopt;
    keyVersion = std::nullopt;
    lastValidatedAt = std::nullopt;
    // Lets the next session's first check through without waiting out the half minute.
    lastStatusCheckAt = std::nullopt;
    sessionMessage = std::nullopt;
    if (clearPrefill) signInPrefillUserId = std::nullopt;
    if (lockTab) tabAccess.send(false);
}

QString adminSessionErrorMessage(const Error& error) {
    if (isAuthorizationFailure(error)) return localized("admin.error.invalidAdminKey");
    const QString message = adminErrorMessage(error);
    // An error without a text of its own still gets a general one, so the console does not show a
    // blank message.
    return message.isEmpty() ? localized("admin.error.generic") : message;
}
