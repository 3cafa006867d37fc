#pragma once

#include "animated-image/ZqImageFrame.h"

#include <mutex>

// Puts stored frames together to what is seen. One frame after the other costs a drawing each; a jump draws again from
// the last frame that needs none before it. For any thread.
class FrameCanvas {
public:
    explicit FrameCanvas(ZqImageFrames animation);

    // The earliest frame that must be drawn to arrive at this one.
    int firstNeeded(int index) const { return starts[std::size_t(index)]; }
    // Nothing when that frame is damaged.
    QImage image(int index);

private:
    bool draw(QImage& target, int index) const;
    void clear(int index);

    const ZqImageFrames animation;
    // For each frame the earliest with which drawing must begin.
    std::vector<int> starts;
    bool needsCanvas = false;

    std::mutex lock;
    // What lies there when frame `next` is about to be drawn.
    QImage canvas;
    int next = 0;
};
