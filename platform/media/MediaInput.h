#pragma once

#include "platform/media/FFmpeg.h"

#include <QUrl>

// An opened film or sound file. Files come from anywhere: only containers with real media are opened, never playlists,
// and none can make us look at another file or at the network.
class MediaInput {
public:
    explicit MediaInput(const QUrl& url);
    ~MediaInput();
    MediaInput(const MediaInput&) = delete;
    MediaInput& operator=(const MediaInput&) = delete;

    AVFormatContext* operator->() const { return format; }
    AVFormatContext* context() const { return format; }

    // In units of 1 / AV_TIME_BASE s: some containers count from when the recorder was switched on.
    std::int64_t origin() const;

    // A decoder for the stream, ready for its first packet.
    ffmpeg::Codec decoder(int stream, int threads) const;
    // The next packet of this stream. False at the end, and where the rest cannot be read.
    bool read(int stream, AVPacket* packet) const;

private:
    AVFormatContext* format = nullptr;
};
