#include "tests/onboarding/FirstRun.h"

#include "Vantile/onboarding/TutorialsManager.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Bundle.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

namespace {

// The program's resources, with a film for the first tutorial alone.
class Resources {
public:
    Resources() {
        const QDir all(Bundle::main().path());
        for (const QString& name : all.entryList(QDir::AllEntries | QDir::NoDotAndDotDot)) {
            if (name != "tutorials") QFile::link(all.filePath(name), folder.filePath(name));
        }
        QDir(folder.path()).mkdir("tutorials");
        QFile::copy(all.filePath("clips/evening.mov"), folder.filePath("tutorials/bend.mp4"));
        Bundle::useAsMain(folder.path());
    }

private:
    const QTemporaryDir folder;
};

} // namespace

FirstRun::FirstRun() {
    // Whoever builds may leave it out for themselves.
    qunsetenv("VANTILE_ONBOARDING");
    static const Resources resources;
    runUntil([] { return TutorialsManager::shared()->isInitialized; });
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
