#include "tests/onboarding/FirstRun.h"

#include "platform/foundation/Analytics.h"

FirstRun::FirstRun() {
    takeReportedEvents();
}

FirstRun::~FirstRun() {
    screen.window().setRootViewController(nullptr);
}

void FirstRun::begin(const char* variant) {
    coordinator->showOnboardingVariant(variant);
    screen.wait(0.5);
}

QStringList FirstRun::told() {
    QStringList names;
    for (const AnalyticsEvent& event : takeReportedEvents())
        names << event.name;
    return names;
}

void FirstRun::expectMainScreen() {
    screen.wait(0.2);
    EXPECT_EQ(told(), QStringList{"onboarding_completed"});
    EXPECT_TRUE(screen.shows("Create"));
}
