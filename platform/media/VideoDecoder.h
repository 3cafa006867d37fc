#pragma once

#include "platform/foundation/CMTime.h"

#include <memory>

class MediaFile;
class VideoFrame;

// Reads the pictures of one stream, best in order. For one thread at a time.
class VideoDecoder {
public:
    // More threads decode faster, and each picture later. Throws when the file cannot be read any more.
    VideoDecoder(const std::shared_ptr<const MediaFile>& file, int stream, int threads);
    ~VideoDecoder();

    // What a player shows at a time of the file: the last picture that began by then. The first and the last one stay
    // for as long as needed. Nothing only when no picture can be read.
    std::shared_ptr<const VideoFrame> frameAt(CMTime time);

    // A picture near the time that can be had at once, or else the right one.
    std::shared_ptr<const VideoFrame> frameNear(CMTime time, double seconds);

    // One after the other, and nothing at the end.
    std::shared_ptr<const VideoFrame> nextFrame();

    // In seconds, the longest time for which one picture stood in place of others that could not be read. Players go
    // on; whoever writes a film asks.
    double longestGap() const;

private:
    struct State;
    const std::unique_ptr<State> state;
};
