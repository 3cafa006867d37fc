/*
 * Checks that notifications appear on time and outlast the object that schedules them. A test
 * clock moves time by hand, and the handlers passed to the center record what it shows or finds
 * missed. Requests and the authorization live in the store, so a second center over the same store
 * carries on from the first.
 */
#include "platform/foundation/UserNotifications.h"

#include "platform/foundation/TimeZone.h"
#include "tests/support/TestClock.h"

namespace {

constexpr double minute = 60;
constexpr double day = 24 * 60 * minute;

// Turns the delay into calendar components of the due date, which lets a repeating request come
// round again when they next match.
UNNotificationRequest request(const QString& identifier, double delay, bool repeats = false) {
    const Date due = Clock::current().now().addingTimeInterval(delay);
    return {identifier, identifier + "!", "Come back", 0, {Calendar::current().components(due), repeats}};
}

TEST(UserNotifications, AreShownAtTheirTimeAndReplacedByIdentifier) {
    TestClock clock;
    UserDefaults store;
    std::vector<QString> shown;
    UNUserNotificationCenter center(store, [&](const auto& request) { shown.push_back(request.identifier); });
    center.setAuthorized(true);

    const Date start = clock.now();
    EXPECT_EQ(center.add(request("soon", 10 * minute)), start.addingTimeInterval(10 * minute));
    center.add(request("moved", 5 * minute));
    // Same identifier, so this replaces the request due at 5 minutes: three remain pending, and
    // "moved" comes after "soon".
    center.add(request("moved", 20 * minute));
    center.add(request("monthly", minute, true));
    EXPECT_EQ(center.pendingNotificationRequests().size(), 3u);

    clock.advance(minute - 1);
    EXPECT_TRUE(shown.empty());
    clock.advance(1);
    EXPECT_EQ(shown, std::vector<QString>{"monthly"});
    clock.advance(19 * minute);
    EXPECT_EQ(shown, (std::vector<QString>{"monthly", "soon", "moved"}));
    // 32 days span the longest month but not two, so the repeating request appears exactly once
    // more.
    clock.advance(32 * day);
    EXPECT_EQ(shown, (std::vector<QString>{"monthly", "soon", "moved", "monthly"}));
}

TEST(UserNotifications, OutliveTheProgramExceptForThoseItMissed) {
    TestClock clock;
    UserDefaults store;
    std::vector<QString> shown;
    const auto show = [&](const UNNotificationRequest& request) { shown.push_back(request.title); };
    {
        UNUserNotificationCenter center(store, show);
        EXPECT_FALSE(center.isAuthorized());
        center.setAuthorized(true);
        center.add(request("missed", minute));
        center.add(request("monthly", minute, true));
        center.add(request("later", 2 * day));
    }
    clock.advance(day);
    std::vector<QString> missed;
    // The day passed without a center, so what fell due goes to the third argument, not to show.
    // The one-time request is then dropped, while the monthly one waits for its next date beside
    // "later".
    UNUserNotificationCenter center(store, show, [&](const auto& request) { missed.push_back(request.identifier); });
    EXPECT_EQ(missed, (std::vector<QString>{"missed", "monthly"}));
    EXPECT_TRUE(center.isAuthorized());
    EXPECT_EQ(center.pendingNotificationRequests().size(), 2u);
    clock.advance(day);
    EXPECT_EQ(shown, std::vector<QString>{"later!"});
    clock.advance(31 * day);
    EXPECT_EQ(shown, (std::vector<QString>{"later!", "monthly!"}));
}

} // namespace
