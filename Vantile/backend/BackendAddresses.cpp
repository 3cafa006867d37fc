/*
 * Reads the backend's addresses from the settings once and keeps them for the life of the process.
 * Missing or unreadable addresses become empty values or are skipped, so reading them reports no
 * error.
 */
#include "Vantile/backend/BackendAddresses.h"

#include "PellamFoundation/Setting.h"
#include "platform/foundation/URL.h"

#include <QStringList>

namespace {

// Empty parts are dropped, so "a  b" with two blanks gives two words and an unset name gives none.
QStringList words(const char* name) {
    return setting(name).split(u' ', Qt::SkipEmptyParts);
}

QUrl address(const char* name) {
    return urlFromText(setting(name)).value_or(QUrl());
}

BackendAddresses read() {
    BackendAddresses addresses{
        .geAPI = address("VANTILE_API_GE"),
        .usAPI = address("VANTILE_API_US"),
        .apiKey = setting("VANTILE_API_KEY"),
        .primaryHost = setting("VANTILE_PRIMARY_HOST"),
        .fallbackHost = setting("VANTILE_FALLBACK_HOST"),
    };
    for (const QString& base : words("VANTILE_ASSETS")) {
        // Skips what is no URL and keeps the order of the rest, which ranks the bases.
        if (const auto url = urlFromText(base)) addresses.assets.push_back(*url);
    }
    // With the hosts a, b and c, contentHosts gets all three and olderAPIHosts gets a and c.
    const QStringList contentHosts = words("VANTILE_CONTENT_HOSTS");
    addresses.contentHosts.assign(contentHosts.begin(), contentHosts.end());
    // The first and the last of them serve the older templates API as well.
    if (!contentHosts.isEmpty()) addresses.olderAPIHosts = {contentHosts.first(), contentHosts.last()};
    return addresses;
}

} // namespace

// Read on the first call; settings changed later are not seen.
const BackendAddresses& BackendAddresses::fromSettings() {
    static const BackendAddresses addresses = read();
    return addresses;
}
