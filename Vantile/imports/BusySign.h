#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Object.h"

class OrvaneProgressView;

// Tells a person that something takes a while, until the end of this. What is done before the delay needs no sign.
class BusySign {
public:
    explicit BusySign(double delay = 0.05);
    ~BusySign();
    BusySign(const BusySign&) = delete;
    BusySign& operator=(const BusySign&) = delete;

private:
    DispatchWorkItem appearance;
    Ref<OrvaneProgressView> view;
};
