#pragma once

#include "Vantile/backend/TemplatesEnvironment.h"
#include "Vantile/backend/TemplatesURLResolver.h"
#include "Vantile/backend/V2Project.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

class UserDefaults;

// What the catalogue is read from and which part of it is shown. Every choice is kept for the next start. Main loop
// only.
class TemplatesConfigStore final : public ObservableObject {
public:
    static const Ref<TemplatesConfigStore>& shared();

    TemplatesConfigStore(UserDefaults& defaults, std::vector<TemplatesEnvironment> environments);

    Published<std::vector<TemplatesEnvironment>> environments;
    Published<QString> currentEnvironmentId;
    Published<V2ProjectType> currentProjectType;
    // None means the environment's default profile.
    Published<std::optional<QString>> currentAssetsProfileId;
    // Which of the profile's image bases is tried first; none keeps the profile's own order.
    Published<std::optional<qint64>> preferredImageBaseURLIndex;

    // There is always an environment and a profile in use, whatever the ids above say.
    const TemplatesEnvironment& currentEnvironment() const;
    const TemplatesAssetsProfile& currentAssetsProfile() const;
    const TemplatesURLResolver& urlResolver() const { return resolver; }

    // What does not exist is not selected. A new environment drops the choices that it has no place for.
    void selectEnvironment(const QString& id);
    void selectAssetsProfile(const std::optional<QString>& id);
    void selectPreferredImageBaseURLIndex(std::optional<qint64> index);

private:
    void persist();
    TemplatesURLResolver makeURLResolver() const;
    void dropMissingImageBase();

    UserDefaults& defaults;
    TemplatesURLResolver resolver;
};
