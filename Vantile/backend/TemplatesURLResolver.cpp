/*
 * Turns a record's path into one address per asset base, the first as primary and the rest as
 * fallbacks. Full addresses on foreign hosts pass through unchanged, while those on an API host
 * lose their host and are treated like paths.
 */
#include "Vantile/backend/TemplatesURLResolver.h"

#include "Vantile/backend/TemplatesEnvironment.h"
#include "platform/foundation/URL.h"

#include <QSet>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

QSet<QString> apiHosts() {
    QSet<QString> hosts;
    for (const TemplatesEnvironment& environment : TemplatesEnvironment::builtIn())
        hosts.insert(environment.apiBaseURL.host().toLower());
    // A base without a host must not leave an empty entry, or every address without a host would
    // count as an API one.
    hosts.remove(QString());
    return hosts;
}

// Path and query, beginning with "/".
QString withoutHost(const QUrl& url) {
    const QString path = url.path(QUrl::FullyEncoded);
    const QString query = url.query(QUrl::FullyEncoded);
    return (path.isEmpty() ? u"/"_s : path) + (query.isEmpty() ? QString() : u'?' + query);
}

// The key is made from the path as given, not from the address chosen, so it does not depend on
// the order of bases.
std::optional<ResolvedURLSet> resolve(const QString& cacheKey, const QString& path, const std::vector<QUrl>& bases) {
    auto reference = urlFromText(path);
    if (reference && !reference->scheme().isEmpty()) {
        if (!isLegacyAPIHost(*reference)) return ResolvedURLSet{cacheKey, *reference, {}};
        // What is left is, for example, "/img/a.png?v=2", ready to be joined to each base.
        reference = urlFromText(withoutHost(*reference));
    }
    if (!reference) return std::nullopt;

    std::vector<QUrl> addresses;
    for (const QUrl& base : bases) {
        if (isLegacyAPIHost(base)) continue;
        const QUrl address = asFolder(base).resolved(*reference);
        // Bases that lead to the same address give one entry, at its first place.
        if (!address.isRelative() && std::ranges::find(addresses, address) == addresses.end())
            addresses.push_back(address);
    }
    if (addresses.empty()) return std::nullopt;
    return ResolvedURLSet{cacheKey, addresses.front(), {addresses.begin() + 1, addresses.end()}};
}

} // namespace

bool isLegacyAPIHost(const QUrl& url) {
    static const QSet<QString> hosts = apiHosts();
    // Hosts are compared in lower case on both sides. The set is made once, from the built-in
    // environments alone.
    return hosts.contains(url.host().toLower());
}

std::optional<ResolvedURLSet> TemplatesURLResolver::resolveImageURLs(const QString& path) const {
    return resolve(environmentId + u"|image|"_s + path, path, imageBaseURLs);
}

std::optional<ResolvedURLSet> TemplatesURLResolver::resolveProjectFileURLs(const QString& path) const {
    return resolve(environmentId + u"|projectFile|"_s + path, path, projectBaseURLs);
}
