#pragma once

#include "platform/foundation/Published.h"

#include <atomic>

// Whether there is a network to use: an interface besides the loopback one that has an address. A backend on this very
// computer needs none.
class NetworkPathMonitor final : public Object {
public:
    // Follows the system. Any other monitor only knows what it is told.
    static NetworkPathMonitor& shared();

    // Any thread. True until it is known.
    bool isSatisfied() const noexcept { return satisfied.load(std::memory_order_relaxed); }

    // The present answer and all later ones, each in a turn of `queue`.
    Publisher<bool> updates(const DispatchQueue& queue) const;

    // Always satisfied from now on, or not.
    void setBackendIsLocal(bool isLocal);

    // What the system calls when something has changed, and tests to go offline. Main loop only.
    void update(bool hasNetwork);

private:
    std::atomic<bool> satisfied = true;
    Published<bool> answers = true;
    bool hasNetwork = true;
    bool isBackendLocal = false;
};
