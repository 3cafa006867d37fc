#pragma once

#include <QString>

#include <functional>
#include <optional>

// Who is signed in to the admin console, as far as requests need to know.
struct AdminCredentials {
    std::optional<QString> key;
    std::optional<QString> userId;

    // Asked for every request that needs them. Until the admin session provides a source, nobody is signed in.
    static AdminCredentials current();
    static void provide(std::function<AdminCredentials()> source);
};
