/*
 * Asks the backend for a JSON configuration and keeps the whole answer in the user defaults, where
 * the variant is later read back without waiting. Fetching and reading meet only in the value
 * stored under configKey, so a reader gets the last good answer, even one from an earlier run.
 */
#include "Vantile/onboarding/ABConfig.h"

#include "Vantile/backend/BackendAddresses.h"
#include "Vantile/backend/ServerChecker.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

const QString configKey = u"abConfig"_s, deviceKey = u"abDevice"_s;
constexpr double patience = 5;

// Random, so that it says nothing about the person.
QString deviceId() {
    // Made on the first request and then stored, so that later requests carry the same id.
    auto& defaults = UserDefaults::standard();
    if (const auto known = defaults.object(deviceKey).text()) return *known;
    const QString id = uuidString();
    defaults.set(id, deviceKey);
    return id;
}

QString encoded(const QString& text) {
    return QString::fromLatin1(QUrl::toPercentEncoding(text));
}

} // namespace

QString ABConfig::onboardingVariant() {
    return UserDefaults::standard().object(configKey)["onboardingVariant"].text().value_or(QString());
}

Task<> ABConfig::fetchABConfig(Ref<URLSession> session, BackendAddresses addresses) {
    // Read anew for each request, so a changed flag moves the next one to the other host.
    const bool isBlocked = UserDefaults::standard().bool_(ServerChecker::pellamBlockedKey);
    const QString version = Bundle::main().info(u"CFBundleShortVersionString"_s).value_or(QString());
    const auto url = urlFromText((isBlocked ? addresses.fallbackHost : addresses.primaryHost) +
                                 u"/ab/config?device_id="_s + encoded(deviceId()) + u"&app_ver="_s + encoded(version));
    // A host without a scheme gives a relative URL, which leads nowhere. What is stored stays as
    // it is.
    if (!url || url->isRelative()) co_return;
    URLRequest request(*url);
    request.timeout = patience;
    request.ignoresCaches = true;
    try {
        const URLReply reply = co_await session->data(std::move(request));
        if (reply.response.status != 200) co_return;
        // The answer is parsed before anything is stored, so one that fails to parse leaves the
        // old configuration in place.
        UserDefaults::standard().set(readJSON(reply.data), configKey);
    } catch (const Error&) {
        // No network, or no answer that can be read.
    }
}
