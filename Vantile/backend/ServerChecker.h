#pragma once

#include "Vantile/backend/BackendAddresses.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

class URLSession;
struct URLRequest;

// Finds out which of the older hosts answer.
class ServerChecker final : public Object {
public:
    // Under this key the launch keeps whether the primary host was out of reach. Who talks to that host directly reads
    // it before each request and takes the fallback host instead.
    static constexpr QLatin1String pellamBlockedKey{"store_pellamAPIBlocked"};

    static const Ref<ServerChecker>& shared();

    ServerChecker(Ref<URLSession> session, BackendAddresses addresses);

    Published<std::optional<QUrl>> baseURL;    // of pictures and project files
    Published<std::optional<QUrl>> baseAPIURL; // of the older templates API

    // Whether the primary host answers at all, with whatever status.
    Task<bool> checkBackendHealth();

    // Take the first host that answers; one that was found is kept.
    Task<> resolveBaseURL();
    Task<> resolveBaseAPIURL();

private:
    Task<> resolve(std::vector<QString> candidates, Published<std::optional<QUrl>>& found);
    Task<bool> answers(URLRequest request);

    const Ref<URLSession> session;
    const BackendAddresses addresses;
};
