/*
 * Reads, saves and removes one password of the standard keychain, found by the pair of service and
 * account.
 */
#include "Vantile/admin/AdminKeychainStore.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Keychain.h"

using namespace Qt::StringLiterals;

const AdminKeychainStore& AdminKeychainStore::shared() {
    // With another text for either part, a key saved earlier would not be found.
    static const AdminKeychainStore store{
        Bundle::main().info(u"CFBundleIdentifier"_s).value_or(u"com.pellam.templates"_s), u"pellam.adminKey"_s};
    return store;
}

std::optional<QString> AdminKeychainStore::read() const {
    const auto key = Keychain::standard().password(service, account);
    // An empty key counts as no key, so callers need to test only for none.
    return key && key->isEmpty() ? std::nullopt : key;
}

bool AdminKeychainStore::save(const QString& key) const {
    return Keychain::standard().save(key, service, account);
}

void AdminKeychainStore::delete_() const {
    Keychain::standard().remove(service, account);
}
