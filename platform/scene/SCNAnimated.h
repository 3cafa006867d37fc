#pragma once

#include "platform/foundation/Clock.h"
#include "platform/scene/SCNTransaction.h"
#include "platform/scene/SCNVector3.h"

// A value that goes to its next one over the duration of the running transaction.
template <class T>
class SCNAnimated {
public:
    SCNAnimated(const T& value)
        : target(value) {}

    // Where it goes.
    const T& get() const { return target; }
    // Whether it is another one.
    bool set(const T& next) {
        if (next == target) return false;
        const SCNTransaction::Movement& way = SCNTransaction::current();
        if (way.duration > 0) {
            const double now = Clock::current().mediaTime();
            before = at(now);
            begin = now;
        }
        movement = way;
        target = next;
        return true;
    }

    // How it looks at a time.
    T at(double time) const {
        return isMoving(time) ? mixed(before, target, movement.timingFunction((time - begin) / movement.duration))
                              : target;
    }
    bool isMoving(double time) const { return time < begin + movement.duration; }

private:
    T target;
    T before{};
    double begin = 0;
    SCNTransaction::Movement movement;
};
