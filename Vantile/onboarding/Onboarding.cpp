/*
 * Keeps one run in a static object, whose callback also marks the run as open. Leaving takes the
 * callback out, so the main screen is queued at most once for each beginning.
 */
#include "Vantile/onboarding/Onboarding.h"

#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"

#include <set>

using namespace Qt::StringLiterals;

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
    // `second` is true just for a new number, so showing step 2 again sends nothing.
    if (run().reported.insert(number).second) reportEvent(u"onboarding_step_%1"_s.arg(number), {{run().variant, ""}});
}

void finishOnboarding() {
    // Must precede the report, or a second press would report completion again.
    if (!run().showMainScreen) return;
    reportEvent(u"onboarding_completed"_s, {{run().variant, ""}});
    leaveOnboarding();
}

void leaveOnboarding() {
    // The page that calls is still busy with the touch that ended it.
    if (const auto show = std::exchange(run().showMainScreen, {})) DispatchQueue::main().async(show);
}
