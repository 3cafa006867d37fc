/*
 * Takes the place of the standard keychain while it lives, with passwords in a map under service
 * and account.
 */
#pragma once

#include "platform/foundation/Keychain.h"

#include <map>

// The keychain during its life: keeps everything, in memory.
class MemoryKeychain final : public Keychain {
public:
    MemoryKeychain()
        : former(replaceStandard(this)) {}
    // Several of these must end in reverse order, or one that is gone becomes the standard again.
    ~MemoryKeychain() { replaceStandard(former); }

    std::optional<QString> password(const QString& service, const QString& account) override {
        const auto found = passwords.find({service, account});
        return found == passwords.end() ? std::nullopt : std::optional(found->second);
    }
    bool save(const QString& password, const QString& service, const QString& account) override {
        // While isWorking is false, a former password stays as it was and can still be read.
        if (isWorking) passwords[{service, account}] = password;
        return isWorking;
    }
    void remove(const QString& service, const QString& account) override { passwords.erase({service, account}); }

    bool isWorking = true;

private:
    std::map<std::pair<QString, QString>, QString> passwords;
    Keychain* const former;
};
