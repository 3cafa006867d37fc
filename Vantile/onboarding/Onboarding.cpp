#include "Vantile/onboarding/Onboarding.h"

#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"

#include <set>

namespace {

struct Run {
    QString variant;
    std::function<void()> showMainScreen;
    std::set<int> reported;
};

Run& run() {
    static Run only;
    return only;
}

} // namespace

void beginOnboarding(const QString& variant, std::function<void()> showMainScreen) {
    run() = {variant, std::move(showMainScreen), {}};
}

void reportOnboardingStep(int number) {
    if (run().reported.insert(number).second)
        reportEvent(QStringLiteral("onboarding_step_%1").arg(number), {{run().variant, ""}});
}

void finishOnboarding() {
    if (!run().showMainScreen) return;
    reportEvent(QStringLiteral("onboarding_completed"), {{run().variant, ""}});
    leaveOnboarding();
}

void leaveOnboarding() {
    // The page that calls is still busy with the touch that ended it.
    if (const auto show = std::exchange(run().showMainScreen, {})) DispatchQueue::main().async(show);
}
