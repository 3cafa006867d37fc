#pragma once

#include <QString>

#include <optional>

// Passwords and keys, by service and account. They are never written to files or logs.
class Keychain {
public:
    // The desktop's Secret Service. Without a desktop session nothing is kept, and that is known at once; a service
    // that hangs holds up one call for a moment and none after it.
    static Keychain& standard();
    // For tests: puts `keychain` in place of the standard one and returns what it replaces. None stands for the
    // desktop.
    static Keychain* replaceStandard(Keychain* keychain) noexcept;

    virtual std::optional<QString> password(const QString& service, const QString& account) = 0;
    // False when it is not known to be kept: then the caller's memory is all there is.
    virtual bool save(const QString& password, const QString& service, const QString& account) = 0;
    virtual void remove(const QString& service, const QString& account) = 0;

protected:
    ~Keychain() = default;
};
