/*
 * Makes API clients from a shared session, the default environment and providers that look up the
 * admin's credentials. Each client is a new value, but those of one provider use the same session.
 */
#include "Vantile/backend/AdminAPIProvider.h"

#include "Vantile/backend/AdminCredentials.h"
#include "Vantile/backend/TemplatesEnvironment.h"
#include "platform/foundation/URLSession.h"

using namespace Qt::StringLiterals;

const AdminAPIProvider& AdminAPIProvider::shared() {
    static const AdminAPIProvider provider(URLSession::shared());
    return provider;
}

AdminAPIProvider::AdminAPIProvider(Ref<URLSession> session)
    : session(std::move(session)) {}

// The API key is copied into the closure, so a client keeps the one it was made with.
APIClient AdminAPIProvider::makeClient() const {
    const TemplatesEnvironment& environment = TemplatesEnvironment::default_();
    return {clientConfiguration(environment.apiBaseURL, [key = environment.apiKey] { return key; }), session};
}

// The admin providers capture nothing and look the credentials up when called, so signing in or
// out also counts for clients made earlier.
APIClient::Configuration clientConfiguration(const QUrl& baseURL, APIClient::Configuration::Provider apiKey) {
    return {
        .baseURL = baseURL,
        .apiPrefix = u"api/v2"_s,
        .apiKeyProvider = std::move(apiKey),
        .adminKeyProvider = [] { return AdminCredentials::current().key; },
        .adminUserIdProvider = [] { return AdminCredentials::current().userId; },
        .defaultHeadersProvider = [] { return HTTPHeaders{{u"x-client-platform"_s, u"ios"_s}}; },
    };
}
