/*
 * Lets the reminder ask a pretended store for the newest version and checks whether it then
 * appears over the root controller. The store's address comes from an environment variable, its
 * replies from a FakeTransport. Each check sends one request, answers it and waits until the
 * answer has been worked through, so that a reminder that stays away is a real result and not
 * merely a late one. How often the reminder was put off carries over from one check to the next
 * within a test.
 */
#include "OrvaneKit/UpdateReminder.h"

#include "platform/foundation/OpenURL.h"
#include "tests/support/FakeTransport.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class UpdateReminderTest : public testing::Test {
protected:
    UpdateReminderTest() {
        qputenv("VANTILE_STORE", "https://store.example/");
        // The root has to be in a window, since the reminder is presented on it.
        screen.window().setRootViewController(root);
    }
    // The variable belongs to the whole process and would otherwise reach the tests that run
    // afterwards.
    ~UpdateReminderTest() override { qunsetenv("VANTILE_STORE"); }

    // The store answers that this is the newest version.
    void check(const QByteArray& version, const QByteArray& system = "16.0") {
        answer(R"({"results": [{"version": ")" + version + R"(", "minimumOsVersion": ")" + system + R"("}]})");
    }
    void answer(const QByteArray& reply) {
        // Drops the exchanges of earlier calls, so that the front one is the request made by this
        // call.
        network.exchanges.clear();
        UpdateReminder::checkForUpdate(root, u"id42"_s, u"App"_s, session);
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(runUntil([&] { return !network.exchanges.empty(); }));
        const auto exchange = network.exchanges.front();
        EXPECT_EQ(exchange->request.url(), QUrl("https://store.example/lookup?bundleId=com.orvane.vantile"));
        exchange->answer(200, reply);
        // The answer comes by the session's own thread.
        bool isThere = false;
        // A second request on the same session serves as a marker: once its completion has run on
        // the main queue, the answer given before it has been handled too.
        session->dataTask(URLRequest(QUrl("https://store.example/")), DispatchQueue::main(),
                          [&](const URLReply&, const std::optional<URLError>&) { isThere = true; });
        ASSERT_TRUE(runUntil([&] { return network.exchanges.size() == 2; }));
        network.exchanges.back()->answer(200);
        ASSERT_TRUE(runUntil([&] { return isThere; }));
        screen.wait(0.5);
    }
    bool isAsking() { return as<UpdateReminder>(root->presentedViewController()) != nullptr; }

    // Declared first, so that the temporary home is there before the session and the controller
    // are built and outlives them.
    const TemporaryHome home;
    ScreenDriver screen;
    FakeTransport network;
    const Ref<URLSession> session = make<URLSession>(network.transport());
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST(VersionTest, versionsAreComparedPartByPart) {
    // Parts are compared as numbers, so 2 is lower than 10. Missing parts count as 0, which makes
    // "2" and "2.0" equal, and so does a part that isn't a number: "1.x" is lower than "1.1".
    const struct {
        const char *version, *other;
        bool isLower;
    } cases[] = {{"1.2", "1.10", true},  {"2.0", "2", false},  {"2", "2.0", false}, {"1.0.1", "1", false},
                 {"2.3", "2.3.1", true}, {"1.x", "1.1", true}, {"", "0.1", true}};
    for (const auto& [version, other, isLower] : cases)
        EXPECT_EQ(isVersionLower(QLatin1String(version), QLatin1String(other)), isLower) << version << " " << other;
}

TEST_F(UpdateReminderTest, onlyANewerVersionThatRunsHereIsWorthAnything) {
    // Replies that are empty, of the wrong shape or without results are passed over quietly, as is
    // a version given as a number instead of a string.
    for (const char* reply :
         {"", "[]", R"({"results": []})", R"({"results": [{"version": 9, "minimumOsVersion": "1"}]})"}) {
        answer(reply);
        EXPECT_FALSE(isAsking()) << reply;
    }
    check("1.0.0");
    EXPECT_FALSE(isAsking());
    // Newer, but made for a system later than the one running here. The same version with the
    // usual 16.0 is offered below.
    check("1.0.1", "26.0");
    EXPECT_FALSE(isAsking());
    check("1.0.1");
    EXPECT_TRUE(isAsking());
    screen.save("kit-update-reminder");
}

TEST_F(UpdateReminderTest, itCanBePutOffTwice) {
    // Each delay uses up one of two, and the label tells how many are left before the tap. At the
    // third check the choice is gone.
    for (const char* later : {"Later, 2 of 2 left", "Later, 1 of 2 left"}) {
        check("9.0");
        screen.tap(later);
        screen.wait(0.5);
        EXPECT_FALSE(isAsking());
    }
    check("9.0");
    EXPECT_FALSE(screen.text().contains(u"Later"_s));

    QUrl opened;
    const auto browser = replaceBrowser([&](const QUrl& url) {
        opened = url;
        return true;
    });
    screen.tap("Update");
    EXPECT_EQ(opened, QUrl("https://store.example/app/id42"));
    // The reminder is still there after the store was opened, so its explanation can be reached as
    // well.
    screen.tap("Why update?");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Got it"));
    replaceBrowser(browser);
}
