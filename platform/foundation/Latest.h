#pragma once

#include <optional>
#include <utility>

// For work in the background of which only the newest result counts: one piece is under way, and of what is asked for
// meanwhile only the latest waits.
//
//     void draw(Request request) {
//         if (!drawings.begin(request)) return;
//         … and when it has ended:
//         if (const auto next = drawings.finish()) draw(*next);
//     }
template <class Request>
class Latest {
public:
    // False when something else is under way: then it waits, in place of whatever waited before.
    bool begin(const Request& request) {
        if (busy) waiting = request;
        return !std::exchange(busy, true);
    }
    // What has come meanwhile, to be begun now.
    std::optional<Request> finish() {
        busy = false;
        return std::exchange(waiting, std::nullopt);
    }
    void forgetWaiting() { waiting.reset(); }
    bool isBusy() const { return busy; }

private:
    bool busy = false;
    std::optional<Request> waiting;
};
