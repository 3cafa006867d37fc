#pragma once

#include "platform/media/MediaOutput.h"
#include "platform/media/SoundDecoder.h"

// AAC, 192 kbit/s.
class SoundEncoder {
public:
    static constexpr SoundFormat format{48000, 2};

    explicit SoundEncoder(MediaOutput& output);

    // Samples that `encode` takes at a time; the last time may bring fewer.
    int blockSize() const { return codec->frame_size; }
    void encode(const float* samples, int count);
    void finish();

private:
    void writePackets();

    MediaOutput& output;
    ffmpeg::Codec codec;
    const ffmpeg::Frame frame{av_frame_alloc()};
    const ffmpeg::Packet packet{av_packet_alloc()};
    qint64 position = 0;
    int stream = 0;
};
