/*
 * Keeps the admin project type in step with the user defaults: read once in the constructor,
 * written back at each change.
 */
#include "Vantile/admin/AdminContextStore.h"

#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

const QString projectTypeKey = u"templates.adminProjectType"_s;

} // namespace

const Ref<AdminContextStore>& AdminContextStore::shared() {
    static const auto& only = *new Ref<AdminContextStore>(make<AdminContextStore>(UserDefaults::standard()));
    return only;
}

// Text that names no known type falls back to `template_`; `defaults` is held by reference and
// must outlive the store.
AdminContextStore::AdminContextStore(UserDefaults& defaults)
    : selectedProjectType(fromRawValue<V2ProjectType>(defaults.object(projectTypeKey).text().value_or(QString()))
                              .value_or(V2ProjectType::template_)) {
    selectedProjectType.didSet(
        [this, &defaults] { defaults.set(rawValue(selectedProjectType.get()), projectTypeKey); });
}
