#include "Vantile/backend/BackendAddresses.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/onboarding/ABConfig.h"
#include "Vantile/onboarding/flow/PellamOnboardingTemplates.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/onboarding/FirstRun.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <set>

TEST_F(FirstRun, theClassicPagesLeadFromTheGreetingToTheMainScreen) {
    int opened = 0;
    coordinator->start();
    coordinator->onMainScreen([&] { ++opened; });
    screen.wait(0.9);
    screen.save("first-run-begins");
    screen.wait(4.5);
    screen.save("first-run");
    EXPECT_TRUE(told().isEmpty());
    EXPECT_FALSE(UserDefaults::standard().bool_("tutorialShowed"));

    screen.tap("Continue");
    EXPECT_EQ(told(), (QStringList{"Onboarding", "onboarding_step_1", "onboarding_step_2"}));
    EXPECT_TRUE(UserDefaults::standard().bool_("tutorialShowed"));
    screen.save("classic-2");
    // Who presses twice still sees each page.
    screen.doubleTap("Continue");
    EXPECT_EQ(told(), QStringList{"onboarding_step_3"});
    screen.save("classic-3");
    screen.tap("Not now");
    // Back, and on again.
    screen.fling({3, 300}, {300, 0});
    screen.save("classic-back");
    screen.tap("Continue");
    EXPECT_TRUE(told().isEmpty());
    for (const char* step : {"onboarding_step_4", "onboarding_step_5", "onboarding_step_6"}) {
        screen.press(UIKey::Code::enter);
        EXPECT_EQ(told(), QStringList{step});
    }
    EXPECT_EQ(opened, 0);
    screen.doubleTap("Continue");
    EXPECT_EQ(told(), QStringList{"onboarding_completed"});
    EXPECT_TRUE(screen.shows("Create"));
    EXPECT_EQ(opened, 1);
}

TEST_F(FirstRun, theBackendMayChooseTheWay) {
    TestServer server;
    const BackendAddresses addresses{.primaryHost = server.url("").toString()};
    const auto ask = [&] { waitFor(ABConfig::fetchABConfig(URLSession::shared(), addresses)); };
    EXPECT_EQ(ABConfig::onboardingVariant(), "");
    server.answer("/ab/config", {.body = R"({"onboardingVariant": "TovikOnboarding"})"});
    server.answer("/ab/config", {.status = 500, .body = R"({"onboardingVariant": "?"})"});
    server.answer("/ab/config", {.body = "<html>"});
    for (int i = 0; i < 3; ++i) {
        ask();
        EXPECT_EQ(ABConfig::onboardingVariant(), "TovikOnboarding");
    }
    const QByteArray first = server.requests()[0].target;
    EXPECT_TRUE(first.startsWith("/ab/config?device_id=") && first.contains("&app_ver=1.")) << first.toStdString();
    EXPECT_EQ(first, server.requests()[2].target) << "the same computer";

    coordinator->start();
    screen.wait(6);
    screen.tap("Continue");
    EXPECT_TRUE(screen.shows("Fonts with character"));
}

TEST_F(FirstRun, theCatalogueHasThreeChancesToShowWhatItHas) {
    TestServer server;
    UserDefaults defaults;
    const auto store = make<TemplatesConfigStore>(
        defaults, std::vector<TemplatesEnvironment>{{.id = "1", .apiBaseURL = server.url("/"), .apiKey = "key"}});
    const auto templates =
        make<PellamOnboardingTemplates>(make<TemplatesNetworkManager>(URLSession::shared(), store, defaults));
    QByteArray found;
    for (int i = 0; i < 60; ++i)
        found += R"(,{"_id": ")" + QByteArray::number(i) + R"(", "imageUrl": "", "previewUrl": "", "projectUrl": "u"})";
    const char* const path = "/api/v2/projects/search";
    for (int i = 0; i < 3; ++i)
        server.answer(path, {.status = 500});
    server.answer(path, {.body = R"({"success": true, "data": [)" + found.mid(1) + "]}"});

    const double begin = screen.clock().mediaTime();
    templates->preloadIfNeeded();
    screen.until([&] { return server.requests().size() == 3; });
    EXPECT_GE(screen.clock().mediaTime() - begin, 1.8);
    EXPECT_TRUE(templates->projects->empty());
    // Whoever is shown around next asks once more.
    runUntil([&] {
        templates->preloadIfNeeded();
        screen.wait(0.05);
        return !templates->projects->empty();
    });
    EXPECT_EQ(server.requests().size(), 4u);
    std::set<QString> shown;
    for (const TemplateProject& project : templates->projects.get())
        shown.insert(project.id);
    EXPECT_EQ(shown.size(), 56u);
}
