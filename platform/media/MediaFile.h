#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Date.h"
#include "platform/graphics/Geometry.h"
#include "platform/media/AVMediaType.h"

#include <QUrl>

#include <memory>
#include <optional>
#include <vector>

struct AVCodecParameters;

// One stream of pictures or sound in a file.
struct MediaStream {
    // Among all streams of the file.
    int index = 0;
    AVMediaType type = AVMediaType::video;
    // From the start of the file to the end of the stream, which may begin a little later.
    CMTime duration;

    // As stored, in square pixels.
    CGSize naturalSize;
    CGAffineTransform preferredTransform;
    double frameRate = 0;

    int sampleRate = 0;
    int channels = 0;

    // For decoding: finding this out anew takes as long as many pictures. The first time stamp is told in ticks.
    std::shared_ptr<const AVCodecParameters> parameters;
    qint64 firstTick = 0;
};

// What is in a film or sound file, found out once; the file itself is closed again. Never changes.
class MediaFile {
public:
    // Throws when the file cannot be read as one.
    explicit MediaFile(const QUrl& url);
    // The same file in another place.
    MediaFile(const MediaFile& moved, const QUrl& url);
    // The file is gone through only if it has changed since the last time, wherever it was then.
    static std::shared_ptr<const MediaFile> at(const QUrl& url);

    const QUrl& url() const { return url_; }
    const std::vector<MediaStream>& streams() const { return streams_; }
    const MediaStream& stream(int index) const;
    CMTime duration() const { return duration_; }
    // When it was recorded, if it tells.
    const std::optional<Date>& creationDate() const { return creationDate_; }
    // Some containers count from when the recorder was switched on. In microseconds.
    qint64 origin() const { return origin_; }
    // Whether opening the file is enough to read it.
    bool describesItself() const { return describesItself_; }
    // Whether it tells in front that it is longer than it is, as a copy does that was broken off.
    bool isCutOff() const { return isCutOff_; }

private:
    QUrl url_;
    std::vector<MediaStream> streams_;
    CMTime duration_ = CMTime::zero;
    std::optional<Date> creationDate_;
    qint64 origin_ = 0;
    bool describesItself_ = false, isCutOff_ = false;
};
