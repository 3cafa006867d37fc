#include "Vantile/onboarding/ClusteredExplosionView.h"
#include "Vantile/onboarding/CrossPromoViewController.h"
#include "Vantile/onboarding/NewFeatureVideo.h"
#include "Vantile/onboarding/Reminders.h"
#include "Vantile/onboarding/flow/TemplateWalls.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/UserNotifications.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/onboarding/FirstRun.h"

#include <QFile>
#include <QTemporaryDir>

TEST_F(FirstRun, toviksPagesEndWithAPictureThatBlowsAway) {
    begin("TovikOnboarding");
    EXPECT_EQ(told(), (QStringList{"Onboarding", "onboarding_step_1"}));
    screen.save("tovik-1");
    screen.doubleTap("Continue");
    EXPECT_EQ(told(), QStringList{"onboarding_step_2"});
    for (int page = 3; page <= 6; ++page)
        screen.tap("Continue");
    EXPECT_EQ(told().size(), 4);
    screen.save("tovik-6");
    screen.tap("Try it");
    EXPECT_TRUE(screen.shows("Continue"));
    EXPECT_TRUE(told().isEmpty());
    screen.tap("Continue");
    expectMainScreen();
}

TEST_F(FirstRun, theProjectsPagesGoOnOnceASecond) {
    begin("ProjectOnboarding");
    screen.save("project-1");
    told();
    screen.doubleTap("Continue");
    screen.wait(1);
    EXPECT_EQ(told(), QStringList{"onboarding_step_2"});
    screen.save("project-2");
    for (int page = 3; page <= 7; ++page) {
        screen.tap("Continue");
        screen.wait(1.1);
        if (page >= 6) screen.save(page == 6 ? "project-6" : "project-7");
    }
    EXPECT_EQ(told().size(), 5);
    screen.tap("Continue");
    expectMainScreen();
}

TEST_F(FirstRun, slidesFlyInAndOut) {
    begin("OnboardingViewController");
    told();
    screen.wait(1);
    screen.save("slides-begin");
    screen.wait(3);
    screen.save("slides-1");
    EXPECT_TRUE(screen.shows("Say it beautifully"));
    screen.doubleTap("Next");
    screen.wait(2);
    EXPECT_TRUE(screen.shows("Put anything on top"));
    screen.tap("Next");
    screen.wait(2);
    screen.save("slides-3");
    EXPECT_TRUE(screen.shows("Share your story"));
    screen.tap("Continue");
    expectMainScreen();
}

TEST_F(FirstRun, aWallOfTemplatesRisesWithoutASeam) {
    screen.window().setRootViewController(
        make<UIHostingController>(TemplatesScreen{[] {}, TemplatesScreen::Mode::marquee}));
    screen.wait(1);
    const QImage begin = screen.picture();
    screen.save("templates-marquee");
    screen.wait(5);
    EXPECT_NE(screen.picture(), begin);
    screen.wait(21);
    EXPECT_EQ(screen.picture(), begin);
}

TEST_F(FirstRun, pagesCanBeLeafedThrough) {
    begin("FluentOnboarding");
    screen.save("fluent-1");
    told();
    screen.fling({300, 400}, {-200, 0});
    screen.wait(1);
    screen.fling({100, 400}, {200, 0});
    screen.wait(1);
    EXPECT_EQ(told(), (QStringList{"Onboarding", "Onboarding"}));
    for (int page = 1; page <= 4; ++page) {
        EXPECT_FALSE(screen.shows("Close"));
        screen.tap("Continue");
        screen.wait(1);
        if (page > 1) continue;
        screen.resize({800, 900});
        EXPECT_EQ(screen.placeOf("Stickers that move").x, 400) << "the page stays in the middle";
    }
    screen.save("fluent-5");
    screen.tap("Close");
    screen.wait(0.2);
    EXPECT_TRUE(screen.shows("Create"));
}

TEST_F(FirstRun, aNewFeatureShowsItsFilmOrSaysThatThereIsNone) {
    begin("NewFeatureVideo");
    screen.wait(1);
    screen.save("new-feature");
    EXPECT_FALSE(screen.shows("OK"));
    screen.tap("Try it");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Create"));
    screen.window().rootViewController()->present(
        make<NewFeatureVideo>(NewFeatureVideo::Feature{"tomorrow", "Tomorrow", {}}), true);
    screen.wait(1);
    screen.tap("OK");
}

TEST_F(FirstRun, settingsLeadToTheTutorials) {
    qputenv("VANTILE_SORVENNA", "https://example.org/sorvenna");
    coordinator->showMainScreen();
    screen.wait(0.2);
    screen.tap("gear");
    qunsetenv("VANTILE_SORVENNA");
    screen.save("settings");
    screen.tap("All tutorials");
    screen.save("tutorials");
    told();
    EXPECT_TRUE(screen.shows("Build a collage"));
    screen.tap("Bend a line of text");
    EXPECT_EQ(told(), QStringList{"Tutorial"});
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Build a collage"));
    screen.save("tutorial-plays");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    screen.tap("Back");
    EXPECT_TRUE(screen.shows("Reminders"));
}

TEST_F(FirstRun, tutorialsStayInTwoColumnsWhenTheWindowGetsNarrow) {
    screen.resize({1366, 768});
    coordinator->showMainScreen();
    screen.wait(0.2);
    screen.tap("gear");
    screen.tap("All tutorials");
    screen.resize({390, 844});
    screen.wait(0.5);
    EXPECT_EQ(screen.placeOf("Bend a line of text").y, screen.placeOf("Cut out a photo").y);
}

TEST_F(FirstRun, theOtherAppIsOfferedWithAnAddress) {
    EXPECT_FALSE(CrossPromoViewController::hasAddress());
    qputenv("VANTILE_SORVENNA", "https://example.org/sorvenna");
    EXPECT_TRUE(CrossPromoViewController::hasAddress());
    qunsetenv("VANTILE_SORVENNA");
    screen.window().setRootViewController(make<CrossPromoViewController>());
    screen.wait(0.2);
    screen.save("promo");
    EXPECT_TRUE(screen.shows("Meet Sorvenna"));
}

TEST_F(FirstRun, ofEachGroupOfPhotosOneStays) {
    // The groups are told apart by their colours.
    const std::vector<QColor> colors{Qt::red, Qt::green, Qt::blue, Qt::cyan, Qt::magenta};
    std::vector<std::vector<Ref<UIImage>>> groups;
    for (const QColor& color : colors) {
        for (auto& group = groups.emplace_back(); group.size() < 4;) {
            QImage picture(60, 60, QImage::Format_ARGB32_Premultiplied);
            picture.fill(color.darker(100 + 30 * int(group.size())));
            group.push_back(make<UIImage>(make<CGImage>(picture), 1));
        }
    }
    for (const bool isSorted : {false, true}) {
        const auto host = make<UIHostingController>(ClusteredExplosionView{groups, isSorted, 0.3});
        host->view()->setBackgroundColor(UIColor::black());
        screen.window().setRootViewController(host);
        screen.wait(2);
        screen.save(isSorted ? "photos-are-sorted" : "photos-fly");
        screen.wait(isSorted ? 12 : 4);
        screen.save("photos-stay");
        const QImage now = screen.picture(1);
        const CGPoint middle{now.width() / 2.0, now.height() / 2.0};
        const CGPoint places[]{{-64, -66}, {-98, 80}, {0, 80}, {98, 80}, {64, -66}};
        for (std::size_t i = 0; i < colors.size(); ++i)
            EXPECT_EQ(now.pixelColor(int(middle.x + places[i].x), int(middle.y + places[i].y)), colors[i]) << i;
        EXPECT_EQ(now.pixelColor(20, int(middle.y)), QColor(Qt::black));
    }
}

TEST_F(FirstRun, remindersAreAskedForOnceAndStartTheProgramAtLogin) {
    const QTemporaryDir settings;
    qputenv("XDG_CONFIG_HOME", settings.path().toUtf8());
    UserDefaults store;
    std::vector<QString> shown;
    UNUserNotificationCenter center(store, [&](const auto& reminder) { shown.push_back(reminder.body); });
    UNUserNotificationCenter* const former = UNUserNotificationCenter::replaceCurrent(&center);
    const QString entry = settings.filePath("autostart/vantile-reminders.desktop");

    screen.window().setRootViewController(make<UIViewController>());
    promptForPushPermission();
    screen.wait(0.5);
    EXPECT_FALSE(QFile::exists(entry));
    screen.tap("Remind me");
    promptForPushPermission();
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Remind me"));
    EXPECT_TRUE(QFile::exists(entry));
    EXPECT_EQ(center.pendingNotificationRequests().size(), 8u);
    constexpr double day = 86400;
    screen.clock().advance(15 * day);
    EXPECT_EQ(shown.size(), 4u);
    setRemindersOn(false);
    EXPECT_FALSE(QFile::exists(entry));
    screen.clock().advance(10 * day);
    EXPECT_EQ(shown.size(), 4u);
    setRemindersOn(true);
    screen.clock().advance(20 * day + 1);
    EXPECT_EQ(shown.size(), 6u);

    UNUserNotificationCenter::replaceCurrent(former);
    qunsetenv("XDG_CONFIG_HOME");
}
