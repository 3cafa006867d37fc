#pragma once

#include "platform/media/AVFileType.h"
#include "platform/media/FFmpeg.h"

#include <QUrl>

#include <mutex>

// A film or sound file that is being written. It appears under its name when it is complete; until then, and after any
// failure, there is nothing there.
class MediaOutput {
public:
    // Throws when the name is taken or the folder cannot be written to.
    MediaOutput(const QUrl& url, AVFileType type);
    ~MediaOutput();
    MediaOutput(const MediaOutput&) = delete;
    MediaOutput& operator=(const MediaOutput&) = delete;

    bool needsGlobalHeader() const;
    // All streams come first. Returns the number of the new one.
    int addStream(const AVCodecParameters& parameters, AVRational unit);
    // One whose packets are copied.
    int copyStream(const AVStream& source);
    // With its index at the front, a file plays while it still arrives.
    void begin(bool hasIndexInFront);
    // Any thread. The streams need not keep pace, but each must go on: packets wait for their neighbours in time.
    void write(int stream, AVPacket* packet, AVRational unit);
    // A packet of another file, in the order that it had there.
    void copy(int stream, AVPacket* packet, AVRational unit);
    void finish();

private:
    void address(int stream, AVPacket* packet, AVRational unit) const;
    void check(int result) const;

    const QString target;
    const QString part;
    AVFormatContext* format = nullptr;
    std::mutex lock;
    bool isFinished = false;
};
