#pragma once

#include "platform/foundation/Observed.h"

// How far a long piece of work is, from 0 to 1.
class Progress final : public Object {
public:
    Observed<double> fractionCompleted = 0.0;
};
