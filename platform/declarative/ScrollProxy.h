#pragma once

#include "platform/declarative/AnyValue.h"
#include "platform/declarative/Layout.h"

#include <functional>
#include <memory>

// Moves the scroll view within the view that bears it by `.scrollProxy(…)`. A member of the state.
class ScrollProxy {
public:
    // To the view with this `.id`, or the entry with this identity, also if it was never built: it then stands at the
    // top, in the middle or at the bottom. Nothing happens for an unknown one.
    void scrollTo(const Identity& id, const Alignment& alignment = Top, bool animated = false) const {
        if (target->scroll) target->scroll(id, alignment, animated);
    }

    // Whether a finger is on it.
    bool isHeld() const { return target->isHeld && target->isHeld(); }

    // Where the scroll view waits for the calls.
    struct Target {
        std::function<void(const Identity&, const Alignment&, bool)> scroll;
        std::function<bool()> isHeld;
    };
    const std::shared_ptr<Target> target = std::make_shared<Target>();
};
