/*
 * Checks how one environment out of a configured list is chosen by probing it over HTTP. Local
 * servers stand behind the addresses, and each step changes a server, the list in the store or the
 * path monitor before it selects again. The store lives through the whole test, so each step
 * starts from the choice that the one before left there.
 */
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/TemplatesReachability.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

using Outcome = EnvironmentProbeOutcome;

TEST(TemplatesReachability, TurnsToTheNextEnvironmentThatAnswers) {
    TestServer first;
    TestServer second;
    TestServer third;
    UserDefaults defaults;
    const auto store = make<TemplatesConfigStore>(
        defaults, std::vector<TemplatesEnvironment>{{.id = u"1"_s, .apiBaseURL = first.url("/")},
                                                    {.id = u"2"_s, .apiBaseURL = second.url("/x/")},
                                                    {.id = u"3"_s, .apiBaseURL = third.url("/")}});
    NetworkPathMonitor monitor;
    const TemplatesReachability reachability(monitor);
    const auto select = [&] { return waitFor(reachability.selectReachableEnvironment(store, URLSession::shared())); };

    first.refuse();
    EXPECT_EQ(select(), (Outcome{Outcome::reachable, u"2"_s}));
    EXPECT_EQ(store->currentEnvironmentId, u"2"_s);
    // The search ends with the first answer, so the third server is not even connected to.
    EXPECT_EQ(third.connections(), 0);
    const auto probe = second.requests().at(0);
    EXPECT_EQ(probe.method, "GET");
    // The path of the base address is kept: /x/ and api/v2/ give /x/api/v2/.
    EXPECT_EQ(probe.target, "/x/api/v2/");
    EXPECT_EQ(probe.header("x-client-platform"), "ios");
    EXPECT_EQ(probe.header("api-key"), "");

    // Its 404 was an answer, and so is an error. It stays.
    second.answer("/x/api/v2/", {.status = 500});
    EXPECT_EQ(select(), (Outcome{Outcome::reachable, u"2"_s}));
    EXPECT_EQ(second.requests().size(), 2u);

    // The current environment, 2, is no longer in the list. The first still refuses and the other
    // has no address, so nothing can answer, and the store keeps the id it had.
    store->environments =
        std::vector<TemplatesEnvironment>{{.id = u"1"_s, .apiBaseURL = first.url("/")}, {.id = u"nowhere"_s}};
    EXPECT_EQ(select(), Outcome{Outcome::noneReachable});
    EXPECT_EQ(store->currentEnvironmentId, u"2"_s);

    // Without a network path the outcome is offline and not noneReachable, though the list is the
    // same as in the step before.
    monitor.update(false);
    EXPECT_EQ(select(), Outcome{Outcome::offline});
}

} // namespace
