/*
 * Probes hosts with small requests and remembers the first one that gives an HTTP reply. Both
 * resolve methods walk their own list of candidates through the same loop and store the result in
 * a published address, while the health check probes the primary host and stores nothing.
 */
#include "Vantile/backend/ServerChecker.h"

#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"

using namespace Qt::StringLiterals;

namespace {

// A relative address names no host to ask, so it counts as no address.
std::optional<QUrl> origin(const QString& address) {
    const auto url = urlFromText(address);
    return url && !url->isRelative() ? url : std::nullopt;
}

URLRequest probe(const QUrl& url, double timeout) {
    URLRequest request(url);
    request.timeout = timeout;
    // A stored reply would make a silent host look as if it answered.
    request.ignoresCaches = true;
    return request;
}

} // namespace

const Ref<ServerChecker>& ServerChecker::shared() {
    // The Ref is never deleted, so it stays usable while other statics are destroyed at exit. The
    // settings are read once, at the first call.
    static const auto& only =
        *new Ref<ServerChecker>(make<ServerChecker>(URLSession::shared(), BackendAddresses::fromSettings()));
    return only;
}

ServerChecker::ServerChecker(Ref<URLSession> session, BackendAddresses addresses)
    : session(std::move(session))
    , addresses(std::move(addresses)) {}

Task<bool> ServerChecker::checkBackendHealth() {
    const auto url = origin(addresses.primaryHost + u"/health_check"_s);
    if (!url) co_return false;
    URLRequest request = probe(*url, 5);
    request.method = u"POST"_s;
    request.headers.set(u"Content-Type"_s, u"application/octet-stream"_s);
    // Some networks let small requests through and stall the larger ones.
    request.body = QByteArray(24 * 1024, '\0');
    co_return co_await answers(std::move(request));
}

Task<> ServerChecker::resolveBaseURL() {
    return resolve(addresses.contentHosts, baseURL);
}

Task<> ServerChecker::resolveBaseAPIURL() {
    return resolve(addresses.olderAPIHosts, baseAPIURL);
}

// candidates is a copy because the coroutine still needs the list after the caller has returned.
Task<> ServerChecker::resolve(std::vector<QString> candidates, Published<std::optional<QUrl>>& found) {
    if (found.get()) co_return;
    for (const QString& candidate : candidates) {
        const auto url = origin(candidate);
        // Hosts are asked one after another, so three silent ones use up 9.9 of timeout in all. If
        // none answers, found stays unset and a later call tries again.
        if (!url || !co_await answers(probe(*url, 3.3))) continue;
        found = url;
        co_return;
    }
}

Task<bool> ServerChecker::answers(URLRequest request) {
    try {
        // A 404 or 500 counts as an answer too, since only the kind of reply is looked at.
        co_return (co_await session->data(std::move(request))).response.isHTTP;
    } catch (const URLError&) {
        co_return false;
    }
}
