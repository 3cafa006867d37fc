#pragma once

#include "platform/foundation/Object.h"

#include <memory>

// Calls a function on the main loop, once or again and again, until it is invalidated. It runs from its making on and
// need not be held. A repeating timer keeps its beat; when the loop was busy for several beats it fires once.
class Timer final : public Object {
public:
    enum Mode { once, repeating };

    Timer(double interval, Mode mode, std::function<void()> fire);

    void invalidate() { fire = nullptr; }
    bool isValid() const noexcept { return fire != nullptr; }

private:
    void schedule(double time);
    void beat(double time);

    const double interval;
    const Mode mode;
    std::shared_ptr<const std::function<void()>> fire;
};
