#pragma once

#include "platform/media/FFmpeg.h"
#include "platform/media/FrameRenderer.h"

#include <functional>
#include <memory>

// Makes the pictures of a film on many threads and hands them on in order. However long the film is, only a few are
// under way at a time.
class FramePipeline {
public:
    // The film from `start` on, a picture every `interval`. The renderer must outlive the pipeline.
    FramePipeline(FrameRenderer& renderer, CMTime start, CMTime interval, qint64 count, int workers);
    // Waits until all threads have ended.
    ~FramePipeline();

    // None at the end. Throws what went wrong on the way.
    ffmpeg::Frame next();

private:
    struct State;
    const std::unique_ptr<State> state;
};
