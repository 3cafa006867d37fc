/*
 * Finds out whether an environment answers and moves the store to one that does. The network
 * monitor is asked first, so that without a network no request is sent. Then the store's
 * environment is probed, and the others follow in list order until one gives an HTTP response.
 */
#include "Vantile/backend/TemplatesReachability.h"

#include "Vantile/backend/TemplatesConfigStore.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"

using namespace Qt::StringLiterals;

TemplatesReachability& TemplatesReachability::shared() {
    static TemplatesReachability& only = *[] {
        NetworkPathMonitor& monitor = NetworkPathMonitor::shared();
        const QString host = TemplatesEnvironment::default_().apiBaseURL.host();
        // Tells the monitor when the default server runs on this very machine. This comes before
        // the object is made, so nobody gets it with the monitor unset.
        monitor.setBackendIsLocal(host == u"localhost" || host == u"::1" || host.startsWith(u"127."));
        return new TemplatesReachability(monitor);
    }();
    return only;
}

bool TemplatesReachability::isReachable() const {
    return monitor.isSatisfied();
}

Task<EnvironmentProbeOutcome> TemplatesReachability::selectReachableEnvironment(Ref<TemplatesConfigStore> store,
                                                                                Ref<URLSession> session) const {
    const QString currentId = store->currentEnvironmentId;
    if (!isReachable()) co_return {EnvironmentProbeOutcome::offline};
    if (co_await probe(store->currentEnvironment(), session)) co_return {EnvironmentProbeOutcome::reachable, currentId};

    // A copy, since the store's list may change while a probe is awaited and the loop holds
    // references into it.
    const std::vector<TemplatesEnvironment> environments = store->environments;
    for (const TemplatesEnvironment& other : environments) {
        if (other.id == currentId || !co_await probe(other, session)) continue;
        store->selectEnvironment(other.id);
        co_return {EnvironmentProbeOutcome::reachable, other.id};
    }
    co_return {EnvironmentProbeOutcome::noneReachable};
}

// Takes its arguments by value, so they live in the coroutine across the wait.
Task<bool> TemplatesReachability::probe(TemplatesEnvironment environment, Ref<URLSession> session) {
    const QUrl url = environment.apiBaseURL.resolved(QUrl(u"api/v2/"_s));
    // An environment without a usable base address counts as not answering.
    if (url.isRelative()) co_return false;
    URLRequest request(url);
    request.timeout = 4;
    request.ignoresCaches = true;
    request.headers.set(u"x-client-platform"_s, u"ios"_s);
    try {
        // Even a 404 or 500 counts, since it shows that a server is there.
        co_return (co_await session->data(std::move(request))).response.isHTTP;
    } catch (const URLError&) {
        co_return false;
    }
}
