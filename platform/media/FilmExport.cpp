/*
 * Writes an asset, or a range of it, into a file. With pictures, the calling thread takes frames
 * from a pipeline and encodes them while a second thread renders and encodes the sound, held back
 * so that it stays close to the pictures. Without pictures, the calling thread writes the sound
 * itself. The encoders are made before the output begins and finished before the output is.
 * `copyPackets` is the shorter way, which moves the packets of one file into another without
 * decoding them.
 */
#include "platform/media/FilmExport.h"

#include "platform/foundation/ThreadPool.h"
#include "platform/media/AVAsset.h"
#include "platform/media/FramePipeline.h"
#include "platform/media/MediaFile.h"
#include "platform/media/MediaInput.h"
#include "platform/media/SoundEncoder.h"
#include "platform/media/VideoEncoder.h"

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <exception>
#include <functional>
#include <limits>
#include <thread>

namespace {

// How far sound may run ahead of the pictures, in seconds.
constexpr double lead = 2;
// For the pictures that are being read and made.
constexpr double memoryLimit = 1.3e9;

// Rounds to the nearest even number, but not below 2: 1080.6 gives 1080, 1081 gives 1082 and 0
// gives 2.
int even(double side) {
    return std::max(int(std::lround(side / 2)) * 2, 2);
}

// Of the largest clip.
double storedPixels(const AVAsset& asset) {
    double most = 0;
    for (const Ref<AVAssetTrack>& track : asset.tracks(AVMediaType::video)) {
        for (const AVCompositionTrackSegment& segment : track->segments()) {
            if (segment.isEmpty()) continue;
            const CGSize size = segment.file->stream(segment.stream).naturalSize;
            most = std::max(most, size.width * size.height);
        }
    }
    return most;
}

// How many pictures begin before the end.
qint64 pictureCount(CMTime duration, CMTime interval) {
    const auto start = [&](qint64 number) { return CMTime(interval.value * number, interval.timescale); };
    // The division is only a first guess, which the loops put right with exact times. For 1.01
    // seconds at 1/30 it gives 30, but picture 30 begins at 1.0, before the end, so the count is
    // 31. The interval must be above zero, or the first loop would not end.
    qint64 count = std::llround(duration.seconds() / interval.seconds());
    while (start(count) < duration)
        ++count;
    while (count > 0 && start(count - 1) >= duration)
        --count;
    return count;
}

// `mayGoOn` is asked before each piece, with the time that has been written, and may take its time.
void writeSound(SoundRenderer& source, SoundEncoder& encoder, const CMTimeRange& range,
                const std::function<bool(double seconds)>& mayGoOn) {
    constexpr int rate = SoundEncoder::format.sampleRate;
    // Counted in samples, so that no rounding adds up from block to block. With blocks of 1024, a
    // count of 2500 is written as 1024, 1024 and 452.
    const qint64 first = std::llround(range.start.seconds() * rate),
                 count = std::llround(range.duration.seconds() * rate);
    for (qint64 position = 0; position < count; position += encoder.blockSize()) {
        // Leaves the encoder unfinished, which is only right when the whole export is given up.
        if (!mayGoOn(double(position) / rate)) return;
        const int size = int(std::min<qint64>(encoder.blockSize(), count - position));
        encoder.encode(source.read(first + position, size), size);
    }
    encoder.finish();
}

[[noreturn]] void throwCancelled() {
    throw AVError::make(AVError::operationCancelled);
}

} // namespace

// Writes the sound on a thread of its own, beside the pictures.
class SoundLine {
public:
    SoundLine(SoundRenderer& source, SoundEncoder& encoder, const CMTimeRange& range)
        : thread([this, &source, &encoder, range] {
            // An exception that left the thread would end the process. It is kept, and `finish`
            // throws it on the thread of the caller.
            try {
                writeSound(source, encoder, range, [this](double seconds) { return waitFor(seconds); });
            } catch (...) {
                error = std::current_exception();
            }
        }) {}

    ~SoundLine() {
        {
            // Reached without `finish` when the pictures have thrown: the sound may be waiting for
            // an `advance` that no longer comes, so it is woken and told to stop.
            const std::lock_guard guard(lock);
            isStopped = true;
            changed.notify_all();
        }
        // Outside the block, because the sound thread needs the lock to see that it is to stop.
        // After `finish` there is nothing left to join.
        if (thread.joinable()) thread.join();
    }

    // Lets the sound go on, since the pictures are there.
    void advance(double seconds) {
        const std::lock_guard guard(lock);
        pictures = seconds;
        changed.notify_all();
    }

    void finish() {
        // No more pictures will come, so the rest of the sound must not wait for any.
        advance(std::numeric_limits<double>::infinity());
        thread.join();
        // Read without the lock, which is fine only after the join.
        if (error) std::rethrow_exception(error);
    }

private:
    bool waitFor(double seconds) {
        std::unique_lock guard(lock);
        // Up to 2 seconds of sound go ahead before the first picture. With the pictures at 3, a
        // block at 4.9 is written and one at 5 waits.
        changed.wait(guard, [&] { return isStopped || seconds < pictures + lead; });
        return !isStopped;
    }

    std::mutex lock;
    std::condition_variable changed;
    double pictures = 0;
    bool isStopped = false;
    std::exception_ptr error;
    // Has to stay the last member: it starts running during construction and uses those above,
    // which must exist by then.
    std::thread thread;
};

FilmExport::FilmExport(const AVAsset& asset, const Ref<AVMutableVideoComposition>& videoComposition,
                       const Ref<AVMutableAudioMix>& audioMix, const Settings& settings)
    : settings(settings) {
    const CMTimeRange all{CMTime::zero, asset.duration()};
    // A wished range is cut to the asset, so that nothing is asked for beyond its end.
    range = settings.range ? settings.range->intersection(all) : all;
    if (settings.hasPictures && !asset.tracks(AVMediaType::video).empty()) {
        const CGSize size = FrameRenderer::size(asset, videoComposition);
        pictures.emplace(asset, videoComposition,
                         FrameRenderer::Options{.pixels = {even(size.width), even(size.height)}});
        clipPixels = storedPixels(asset);
        frameDuration =
            videoComposition ? videoComposition->frameDuration : AVMutableVideoComposition(asset).frameDuration;
        // `pictureCount` and the rate of the encoder divide by this, so it must be a number above
        // zero.
        if (!frameDuration.isNumeric() || frameDuration <= CMTime::zero) frameDuration = {1, 30};
    }
    const std::vector<Ref<AVAssetTrack>> soundTracks = asset.tracks(AVMediaType::audio);
    if (!soundTracks.empty()) sound.emplace(soundTracks, audioMix, SoundEncoder::format, settings.pitch);
}

void FilmExport::checkCancelled() const {
    if (settings.isCancelled) throwCancelled();
}

int FilmExport::workerCount() const {
    const int wanted = settings.workers > 0 ? settings.workers : ThreadPool::coreCount();
    // A decoder holds some twenty pictures. Each worker has that of a clip, the film and the page in its hands, and as
    // much again waits to be encoded.
    const double decoder = 30 * clipPixels;
    const double perWorker = 4 * clipPixels + 16.0 * pictures->pixels().width() * pictures->pixels().height();
    // Clips of 3840 by 2160 and a film of 1920 by 1080 take 249 MB for the decoder and 66 MB for
    // each worker, which leaves room for 15. Clips so large that nothing is left still get one
    // worker. The upper bound is kept at 1 or more, as `clamp` needs it not to lie below the lower
    // one.
    return std::clamp(int((memoryLimit - decoder) / perWorker), 1, std::max(wanted, 1));
}

void FilmExport::run() {
    checkCancelled();
    if (!pictures && !sound) throw AVError::make(AVError::exportFailed, "nothing to write");
    MediaOutput output(settings.url, settings.type);
    std::optional<VideoEncoder> videoEncoder;
    std::optional<SoundEncoder> soundEncoder;
    // Both encoders get hold of the output before `begin`, since a container names its streams at
    // its head.
    if (pictures) videoEncoder.emplace(output, pictures->pixels(), frameDuration, 1 / frameDuration.seconds());
    if (sound) soundEncoder.emplace(output);
    output.begin(settings.hasIndexInFront);

    if (!pictures) {
        writeSound(*sound, *soundEncoder, range, [&](double seconds) {
            checkCancelled();
            // Stops short of 1, because the file still has to be completed.
            settings.progress = seconds / range.duration.seconds() * 0.99;
            return true;
        });
    } else {
        // Lives in a narrower scope than the encoders: if the pictures throw, its destructor ends
        // the sound thread while the encoder that thread uses still exists.
        std::optional<SoundLine> soundLine;
        if (sound) soundLine.emplace(*sound, *soundEncoder, range);
        writePictures(*videoEncoder, soundLine ? &*soundLine : nullptr);
        if (soundLine) soundLine->finish();
    }
    output.finish();
}

void FilmExport::writePictures(VideoEncoder& encoder, SoundLine* soundLine) {
    const qint64 count = pictureCount(range.duration, frameDuration);
    FramePipeline pipeline(*pictures, range.start, frameDuration, count, workerCount());
    // A null frame ends the loop.
    for (qint64 i = 0; const ffmpeg::Frame frame = pipeline.next(); ++i) {
        checkCancelled();
        encoder.encode(frame.get(), i, 1);
        // At 30 pictures a second, picture 30 reports 1 second and lets the sound go on up to 3.
        if (soundLine) soundLine->advance(frameDuration.seconds() * double(i));
        settings.progress = double(i + 1) / double(count) * 0.99;
    }
    // Asked after the last picture, when all reading is over, so that a film with missing parts
    // counts as a failure.
    if (!pictures->isComplete()) throw AVError::make(AVError::decodeFailed, "a part of a clip cannot be read");
    encoder.finish();
}

bool copyPackets(const MediaFile& file, const FilmExport::Settings& settings) {
    const MediaInput input(file.url());
    MediaOutput output(settings.url, settings.type);
    try {
        // -1 marks streams that are left out: whatever is neither video nor sound, and cover
        // pictures, which FFmpeg lists as video.
        std::vector<int> targets(input->nb_streams, -1);
        for (unsigned i = 0; i < input->nb_streams; ++i) {
            const auto type = input->streams[i]->codecpar->codec_type;
            const bool isMedia = type == AVMEDIA_TYPE_VIDEO || type == AVMEDIA_TYPE_AUDIO;
            if (isMedia && !(input->streams[i]->disposition & AV_DISPOSITION_ATTACHED_PIC))
                targets[i] = output.copyStream(*input->streams[i]);
        }
        output.begin(settings.hasIndexInFront);

        const ffmpeg::Packet packet(av_packet_alloc());
        // An unknown duration is a negative number in FFmpeg; at least 1 keeps the division below
        // valid.
        const double duration = double(std::max<std::int64_t>(input->duration, 1)) / AV_TIME_BASE;
        while (av_read_frame(input.context(), packet.get()) >= 0) {
            if (settings.isCancelled) throwCancelled();
            const AVStream& stream = *input->streams[packet->stream_index];
            // The origin is in microseconds and each stream has its own unit: 500000 becomes 45000
            // at 1/90000. Taking the same moment from all streams moves the beginning to zero and
            // keeps sound and pictures together.
            const std::int64_t origin = av_rescale_q(file.origin(), {1, AV_TIME_BASE}, stream.time_base);
            if (packet->pts != AV_NOPTS_VALUE) packet->pts -= origin;
            if (packet->dts != AV_NOPTS_VALUE) {
                packet->dts -= origin;
                const double time = double(packet->dts) * av_q2d(stream.time_base);
                // Decoding times may lie before zero, as pictures can be decoded earlier than they
                // are shown.
                settings.progress = std::clamp(time / duration, 0.0, 0.99);
            }
            const int target = targets[std::size_t(packet->stream_index)];
            if (target >= 0) output.copy(target, packet.get(), stream.time_base);
            // Also for packets that were left out: the next read reuses the packet and does not
            // free its old data.
            av_packet_unref(packet.get());
        }
        output.finish();
        return true;
    } catch (const Error& error) {
        // Answers false so that the caller can try another way. Cancelling and other errors are
        // passed on, as is whatever goes wrong while the two files are opened, before the `try`.
        if (error.code() == AVError::exportFailed) return false;
        throw;
    }
}
