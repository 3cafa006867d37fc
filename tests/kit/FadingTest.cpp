/*
 * Tests small parts of the kit that have little to do with each other: a view with fading edges, a
 * collection that centres short rows, reminders, flags of regions and helpers for sets and lists.
 * The first two need a simulated screen. The reminders run on a test clock and a notification
 * center of their own, and locales are overridden, so results do not depend on the machine.
 */
#include "OrvaneKit/Collections.h"
#include "OrvaneKit/FadingView.h"
#include "OrvaneKit/LocalNotifications.h"
#include "OrvaneKit/MyCollectionView.h"
#include "OrvaneKit/Regions.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/UserNotifications.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(FadingTest, contentsFadeOutAtTheEdgesWhileTheyScroll) {
    ScreenDriver screen;
    const auto view = make<kit::FadingView>(CGRect(0, 0, 200, 300));
    view->setBackgroundColor(UIColor::white());
    screen.window().addSubview(view);
    // Takes a new picture at each call, so a changed setting shows in the next reading.
    const auto lightAt = [&](int x, int y) { return screen.picture(1).pixelColor(x, y).lightnessF(); };
    screen.wait(0.1);
    // Half light at 15 and full light at 31 fit a fade of 30 points. The left edge is untouched,
    // as the fade runs from top to bottom at first.
    EXPECT_NEAR(lightAt(100, 15), 0.5, 0.05);
    EXPECT_EQ(lightAt(100, 31), 1);
    EXPECT_EQ(lightAt(1, 150), 1);
    view->setLeftToRight(true);
    view->setFadeWidth(50);
    // With 50 points at the right edge of a view 200 wide, the middle of the fade is at 175. The
    // top edge is now fully light.
    EXPECT_NEAR(lightAt(175, 150), 0.5, 0.05);
    EXPECT_EQ(lightAt(100, 1), 1);
}

TEST(MyCollectionViewTest, aShortRowStandsInTheMiddle) {
    ScreenDriver screen;
    std::vector<int> chosen;
    // The closures fill a cell, receive the chosen item and give the size, in this order. The
    // cells have no text, so the accessibility label is what the tap on "2" goes by.
    const auto row = make<MyCollectionView<int, UICollectionViewCell>>(
        std::vector<int>{1, 2, 3},
        CollectionArrangement{.scrollDirection = UICollectionViewFlowLayout::ScrollDirection::horizontal,
                              .minimumItemSpacing = 10,
                              .centredItems = true},
        [](int number, UICollectionViewCell& cell, IndexPath) { cell.setAccessibilityLabel(QString::number(number)); },
        [&](int number, IndexPath) { chosen.push_back(number); }, [](int) { return CGSize(50, 50); });
    row->setFrame({0, 100, 375, 60});
    screen.window().addSubview(row);
    screen.wait(0.1);
    EXPECT_EQ(row->cellForItem(IndexPath(0))->frame().minX(), 77.5);
    screen.tap("2");
    EXPECT_EQ(chosen, std::vector{2});
    // Eight cells of 50 need 400 points even without gaps, more than the 375 there are. Nothing is
    // left to centre, and the first cell moves from 77.5 to 40.
    row->update({1, 2, 3, 4, 5, 6, 7, 8});
    screen.wait(0.1);
    EXPECT_EQ(row->cellForItem(IndexPath(0))->frame().minX(), 40);
    row->update({});
    screen.wait(0.1);
    EXPECT_TRUE(row->visibleCells().empty());
}

TEST(LocalNotificationsTest, aReminderWaitsForItsTime) {
    const LocaleOverride person(u"en_GB"_s);
    TestClock clock;
    UserDefaults store;
    UNUserNotificationCenter center(store, [](const auto&) {});
    // The center is a local variable, so the former one has to be put back at the end; otherwise
    // later tests would use a pointer to a destroyed object.
    auto* const former = UNUserNotificationCenter::replaceCurrent(&center);
    const LocalNotification reminder{.title = u"Hello"_s, .body = u"A new story"_s, .badge = 0};
    using Unit = Calendar::Unit;
    // Without permission the call throws and leaves nothing behind.
    EXPECT_THROW(scheduleNotification(reminder, 1, Unit::Day), LocalNotificationsError);
    EXPECT_TRUE(center.pendingNotificationRequests().empty());

    center.setAuthorized(true);
    EXPECT_EQ(scheduleNotification(reminder, 1, Unit::Day), clock.now().addingTimeInterval(24 * 60 * 60));
    // Reminders without an identifier stand side by side, even with the same text.
    scheduleNotification(reminder, 1, Unit::Hour);
    EXPECT_EQ(center.pendingNotificationRequests().size(), 2u);
    LocalNotification named = reminder;
    named.identifier = u"back"_s;
    scheduleNotification(named, 5, Unit::Minute);
    // The same identifier again replaces the earlier reminder: two unnamed ones and one named make
    // three, not four.
    scheduleNotification(named, 50, Unit::Second);
    EXPECT_EQ(center.pendingNotificationRequests().size(), 3u);
    UNUserNotificationCenter::replaceCurrent(former);
}

TEST(RegionsTest, aRegionHasAFlag) {
    EXPECT_EQ(emojiFlag(u"de"_s), u"🇩🇪"_s);
    // Wrong lengths, a digit and letters outside A to Z all give an empty string instead of a
    // broken flag.
    for (const char* none : {"", "D", "DEU", "1A", "é!"})
        EXPECT_EQ(emojiFlag(QString::fromUtf8(none)), QString());
    const LocaleOverride person(u"fr_CA"_s);
    // Without an argument the region comes from the locale, here CA, not from the language.
    EXPECT_EQ(emojiFlag(), u"🇨🇦"_s);
}

TEST(CollectionsTest, setsAndListsChangeInPlace) {
    std::set<int> set{1, 2};
    // An element that is there goes, one that is missing comes: {1, 2} becomes {1}, then {1, 3}.
    toggle(set, 2);
    toggle(set, 3);
    EXPECT_EQ(set, (std::set{1, 3}));
    std::vector<int> list{1, 2, 2};
    // Only the first 2 becomes 7. No element equals 5, so the second call changes nothing.
    replaceFirst(list, 7, [](int each) { return each == 2; });
    replaceFirst(list, 9, [](int each) { return each == 5; });
    EXPECT_EQ(list, (std::vector{1, 7, 2}));
    EXPECT_TRUE(isEmptyOrNil(std::optional<std::vector<int>>()) && isEmptyOrNil(std::optional(std::vector<int>())));
    EXPECT_FALSE(isEmptyOrNil(std::optional(list)));
}
