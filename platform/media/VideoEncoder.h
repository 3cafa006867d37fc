#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/media/MediaOutput.h"

#include <QSize>

#include <map>

class QImage;

// Frames for the encoder, their memory used again and again.
class EncoderFrames {
public:
    explicit EncoderFrames(QSize size);
    ~EncoderFrames();
    EncoderFrames(const EncoderFrames&) = delete;
    EncoderFrames& operator=(const EncoderFrames&) = delete;

    // Any thread.
    ffmpeg::Frame make(const QImage& picture) const;
    // For whoever writes every pixel.
    ffmpeg::Frame blank() const;
    // The frame as it is, for as long as the encoder needs it.
    static ffmpeg::Frame share(const AVFrame& frame);

private:
    const QSize size;
    AVBufferPool* pool;
};

// H.264 as exports have it: all but lossless to the eye, and a keyframe each second, so that the film can be edited
// again.
class VideoEncoder {
public:
    // The size is even. Times are multiples of `unit`; `frameRate` is what most frames keep to.
    enum class Pace { steady, free };
    VideoEncoder(MediaOutput& output, QSize size, CMTime unit, double frameRate, Pace pace = Pace::steady);

    // `time` and `duration` in units.
    void encode(AVFrame* frame, qint64 time, qint64 duration);
    void finish();

private:
    void writePackets();

    MediaOutput& output;
    const AVRational unit;
    ffmpeg::Codec codec;
    const ffmpeg::Packet packet{av_packet_alloc()};
    int stream = 0;
    // Of the pictures that the encoder still thinks about.
    std::map<qint64, qint64> durations;
};
