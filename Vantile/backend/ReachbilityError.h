#pragma once

#include "platform/foundation/Error.h"

// There is no network.
class ReachbilityError final : public Error {
public:
    ReachbilityError();
};
