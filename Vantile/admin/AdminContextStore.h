#pragma once

#include "Vantile/backend/V2Project.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

class UserDefaults;

// The type of project that all admin screens work on. It is kept for the next start.
class AdminContextStore final : public ObservableObject {
public:
    static const Ref<AdminContextStore>& shared();

    explicit AdminContextStore(UserDefaults& defaults);

    Published<V2ProjectType> selectedProjectType;
};
