/*
 * Adds one to a stored count of shares and reports the event.
 */
#include "Vantile/app/countShare.h"

#include "Vantile/app/AnalyticsProvider.h"
#include "platform/foundation/UserDefaults.h"

void countShare() {
    constexpr auto key = "sharedCount";
    auto& defaults = UserDefaults::standard();
    // A missing count reads as 0, so the first share stores 1.
    defaults.set(defaults.integer(key) + 1, key);
    AnalyticsProvider::reportEvent("Shared", "Editor");
}
