/*
 * Starts one backend for the whole test program and points the settings at it through environment
 * variables. Tests then steer it with plain requests to its address.
 */
#include "tests/templates/Catalogue.h"

#include "PellamFoundation/Setting.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/WaitFor.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Before anything reads the settings.
class RunningBackend final : public testing::Environment {
public:
    void SetUp() override {
        home.emplace();
        backend.emplace();
        for (const char* name :
             {"VANTILE_API_GE", "VANTILE_API_US", "VANTILE_API_KEY", "VANTILE_ASSETS", "VANTILE_CONTENT_HOSTS"})
            qputenv(name, backend->setting(QString::fromLatin1(name)).toUtf8());
    }
    void TearDown() override {
        // The reverse of the order in SetUp: the backend ends while the home still exists.
        backend.reset();
        home.reset();
    }

private:
    std::optional<TemporaryHome> home;
    std::optional<BackendProcess> backend;
};

void ask(const QString& address) {
    // Returns only when the backend has replied, so the next step of a test already meets the new
    // state.
    waitFor(URLSession::shared()->data(URLRequest(QUrl(setting("VANTILE_API_GE") + address))));
}

// Registered before main begins, so SetUp runs ahead of the first test.
[[maybe_unused]] const auto* const backend = testing::AddGlobalTestEnvironment(new RunningBackend);

} // namespace

void Catalogue::trouble(const QString& query) {
    ask(u"trouble?"_s + query);
}

void Catalogue::renew(int records) {
    ask(u"renew?records=%1"_s.arg(records));
}
