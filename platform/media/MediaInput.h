#pragma once

#include "platform/media/FFmpeg.h"

#include <QUrl>

class MediaFile;
struct MediaStream;

// An opened film or sound file. Files come from anywhere: only containers with real media are opened, never playlists,
// and none can make us look at another file or at the network.
class MediaInput {
public:
    explicit MediaInput(const QUrl& url);
    // Faster, since it is known what the file holds.
    explicit MediaInput(const MediaFile& file);
    ~MediaInput();
    MediaInput(const MediaInput&) = delete;
    MediaInput& operator=(const MediaInput&) = delete;

    AVFormatContext* operator->() const { return format; }
    AVFormatContext* context() const { return format; }

    // The next packet of this stream. False at the end, and where the rest cannot be read.
    bool read(int stream, AVPacket* packet) const;

private:
    void open(const QUrl& url);
    void analyse();

    AVFormatContext* format = nullptr;
};

// Ready for the first packet of the stream. Throws when nothing here can decode it.
ffmpeg::Codec openDecoder(const MediaStream& stream, AVRational unit, int threads);
