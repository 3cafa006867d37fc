#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/media/AVFileType.h"
#include "platform/media/FrameRenderer.h"
#include "platform/media/SoundRenderer.h"

#include <QUrl>

#include <atomic>
#include <optional>

class AVMutableAudioMix;
class MediaFile;
class VideoEncoder;
class SoundLine;

// The work of writing a film. It is made on the thread that edits the film, of which it keeps a copy, and runs on
// another.
class FilmExport {
public:
    struct Settings {
        QUrl url;
        AVFileType type = AVFileType::mov;
        std::optional<CMTimeRange> range;
        AVAudioTimePitchAlgorithm pitch = {};
        bool hasPictures = true;
        bool hasIndexInFront = false;
        int workers = 0;
        const std::atomic<bool>& isCancelled;
        std::atomic<double>& progress;
    };

    FilmExport(const AVAsset& asset, const Ref<AVMutableVideoComposition>& videoComposition,
               const Ref<AVMutableAudioMix>& audioMix, const Settings& settings);

    // Throws what went wrong; there is no file then.
    void run();

private:
    void writePictures(VideoEncoder& encoder, SoundLine* soundLine);
    int workerCount() const;
    void checkCancelled() const;

    const Settings settings;
    CMTimeRange range;
    CMTime frameDuration;
    double clipPixels = 0;
    std::optional<FrameRenderer> pictures;
    std::optional<SoundRenderer> sound;
};

// Writes the packets of a file anew, as they are. False when the container cannot hold them.
bool copyPackets(const MediaFile& file, const FilmExport::Settings& settings);
