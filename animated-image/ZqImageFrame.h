#pragma once

#include <QImage>
#include <QRect>

#include <functional>
#include <vector>

// What a frame leaves behind when its time is over: itself, nothing in its area, or what was there before it.
enum class ZqFrameDispose { none, background, previous };

// Whether a frame takes the place of what lies in its area, or goes over it.
enum class ZqFrameBlend { none, over };

struct ZqImageFrame {
    // In pixels of the canvas, from its top left.
    QRect area;
    // In seconds.
    double duration = 0;
    ZqFrameDispose dispose = ZqFrameDispose::none;
    ZqFrameBlend blend = ZqFrameBlend::none;
    bool hasAlpha = true;
};

// An animation as its file stores it.
struct ZqImageFrames {
    QSize canvas;
    // 0 is endless.
    int loopCount = 0;
    std::vector<ZqImageFrame> frames;
    // The pixels of one frame in the size of its area; nothing when they are damaged. For any thread.
    std::function<QImage(int index)> read;

    // Whether all is sound enough to be played.
    bool isPlayable() const;
};
