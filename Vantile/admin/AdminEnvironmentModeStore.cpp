/*
 * Holds one shared environment mode and passes its raw text to the user defaults when it changes.
 */
#include "Vantile/admin/AdminEnvironmentModeStore.h"

#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

const Ref<AdminEnvironmentModeStore>& AdminEnvironmentModeStore::shared() {
    // Allocated and not freed, so the store outlives other statics at exit.
    static const auto& only =
        *new Ref<AdminEnvironmentModeStore>(make<AdminEnvironmentModeStore>(UserDefaults::standard()));
    return only;
}

AdminEnvironmentModeStore::AdminEnvironmentModeStore(UserDefaults& defaults) {
    mode.didSet([this, &defaults] { defaults.set(rawValue(mode.get()), u"templates.adminEnvironmentMode"_s); });
}
