#pragma once

#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/RawValue.h"

class UserDefaults;

enum class AdminEnvironmentMode { auto_, ge, us };
constexpr auto rawTexts(AdminEnvironmentMode) {
    return std::array{"auto", "ge", "us"};
}

// Which backend the statistics are about. Each start begins with the primary one.
class AdminEnvironmentModeStore final : public ObservableObject {
public:
    static const Ref<AdminEnvironmentModeStore>& shared();

    explicit AdminEnvironmentModeStore(UserDefaults& defaults);

    Published<AdminEnvironmentMode> mode = AdminEnvironmentMode::ge;
};
