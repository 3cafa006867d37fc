#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Object.h"

// Calls a function before each picture of the screen, 60 times a second, until it is invalidated. All links tick at the
// same moments; when the main loop is late, pictures are left out.
class CADisplayLink final : public Object {
public:
    explicit CADisplayLink(std::function<void(const CADisplayLink&)> tick);

    // The times of the picture that is on screen, and of the one to be made.
    double timestamp() const noexcept { return static_cast<double>(frame) / framesPerSecond; }
    double targetTimestamp() const noexcept { return static_cast<double>(frame + 1) / framesPerSecond; }
    double duration() const noexcept { return 1.0 / framesPerSecond; }

    bool isPaused() const noexcept { return paused; }
    void setPaused(bool shouldPause);
    void invalidate();

private:
    static constexpr int framesPerSecond = 60;

    static std::int64_t currentFrame();
    void schedule();
    void beat();

    std::shared_ptr<const std::function<void(const CADisplayLink&)>> tick;
    DispatchWorkItem next;
    std::int64_t frame = 0;
    bool paused = false;
};
