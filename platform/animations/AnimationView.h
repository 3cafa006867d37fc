#pragma once

#include "platform/ui/UIView.h"

class CADisplayLink;
class VectorAnimation;

// How often frames run. With `thereAndBack` each run is followed by one backwards.
struct AnimationLoop {
    double count = 1;
    bool thereAndBack = false;

    static constexpr AnimationLoop endless() { return {std::numeric_limits<double>::infinity()}; }
};

struct AnimationFrames {
    double first, last;
};

// Plays a drawing that moves, from a JSON file of the kind that drawing programs export. It keeps its shape and lies in
// the middle of the view. A file that cannot be read shows nothing and is over after a second, so that whoever waits
// for the end goes on.
class AnimationView final : public UIView {
public:
    explicit AnimationView(const QString& file);
    ~AnimationView() override;

    // All frames, or some of them. Time stands still while the view is not in a window. `completion` hears whether it
    // ran to its end.
    void play(const AnimationLoop& loop = {}, const std::optional<AnimationFrames>& frames = {},
              std::function<void(bool finished)> completion = {});
    void stop();
    bool isPlaying() const { return link != nullptr; }
    double currentFrame() const { return frame; }

    void didMoveToWindow() override;
    void display() override;

private:
    void tick();
    void end(bool finished);

    const std::unique_ptr<VectorAnimation> animation;
    AnimationLoop loop;
    AnimationFrames range{0, 0};
    double frame = 0;
    double elapsed = 0;
    double latestTick = 0;
    Ref<CADisplayLink> link;
    std::function<void(bool)> completion;
};
