/*
 * Takes pictures on the caller's thread, queues them and encodes them into a MOV file on a
 * detached thread. Both sides meet in a shared state under one lock, with one condition variable
 * for all waiting. The order is startWriting, then append for each picture, then endSession and
 * finishWriting. A picture's length is known only when the next one arrives, so the thread stays
 * one picture behind until the film is finished.
 */
#include "platform/media/AVAssetWriter.h"

#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/VideoEncoder.h"

#include <QImage>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <new>
#include <thread>

namespace {

// Holds the times of all usual frame rates exactly.
constexpr qint32 timescale = 90000;
// Told to the encoder, and the source of the last picture's least length.
constexpr double usualFrameRate = 30;
// Only isReadyForMoreMediaData looks at this; append takes more all the same.
constexpr std::size_t waitingPictures = 8;

// Time 20 at timescale 600 becomes 20 * 90000 / 600 = 3000. The lower limit of 1 keeps a timescale
// of 0 from dividing by zero.
qint64 units(CMTime time) {
    return av_rescale_q(time.value, {1, std::max(time.timescale, 1)}, {1, timescale});
}

struct Picture {
    QImage image;
    qint64 time;
};

} // namespace

// The thread holds this too, so it outlives the writer. What both sides change is guarded by
// `lock`; isCancelled is atomic because run() also reads it without the lock.
struct AVAssetWriter::State {
    State(const QUrl& url, QSize size)
        : url(url)
        , size(size) {}

    // The body of the thread. Output and encoder live inside the try block, so they are gone
    // before the completion is called.
    void run() {
        try {
            MediaOutput output(url, AVFileType::mov);
            VideoEncoder encoder(output, size, {1, timescale}, usualFrameRate, VideoEncoder::Pace::free);
            output.begin(false);
            report(AVAssetWriterStatus::writing);
            writePictures(encoder);
            // writePictures returns in the same way after cancelling as after the last picture.
            // Throwing here skips the finishing of the file.
            if (isCancelled) throw AVError::make(AVError::operationCancelled);
            encoder.finish();
            output.finish();
            report(AVAssetWriterStatus::completed);
        } catch (const Error& failure) {
            // An error that comes up after cancelling still counts as cancelled.
            report(isCancelled ? AVAssetWriterStatus::cancelled : AVAssetWriterStatus::failed, failure);
        } catch (const std::bad_alloc&) {
            report(AVAssetWriterStatus::failed, AVError::make(AVError::exportFailed, "out of memory"));
        }
        std::function<void()> last;
        {
            std::unique_lock guard(lock);
            // After a failure the thread stays here until finishWriting brings the completion or
            // the writer is cancelled or destroyed.
            changed.wait(guard, [&] { return completion || isCancelled; });
            last = std::move(completion);
        }
        // Called without the lock, because a completion that asks for status() or error() would
        // otherwise wait for itself.
        if (last) last();
    }

    void writePictures(VideoEncoder& encoder) {
        const EncoderFrames frames(size);
        ffmpeg::Frame frame;
        qint64 converted = 0;
        // How long a picture stays shows when the next one comes.
        while (const std::optional<std::pair<Picture, qint64>> next = take()) {
            // The key of a QImage stays the same as long as its pixels are shared and unchanged,
            // so the frame converted last can be used again.
            const auto& [picture, end] = *next;
            // A still film is one picture, again and again.
            if (!frame || picture.image.cacheKey() != converted) {
                frame = frames.make(picture.image);
                converted = picture.image.cacheKey();
            }
            // Two pictures at the same time would give a length of 0; each gets at least one unit.
            encoder.encode(frame.get(), picture.time, std::max<qint64>(end - picture.time, 1));
        }
    }

    std::optional<std::pair<Picture, qint64>> take() {
        std::unique_lock guard(lock);
        // Two waiting pictures are needed to know where the first ends. Once finished, one is
        // enough, and an empty queue ends the loop in writePictures.
        changed.wait(guard, [&] { return isCancelled || isFinished || pictures.size() > 1; });
        if (isCancelled || pictures.empty()) return std::nullopt;
        Picture picture = std::move(pictures.front());
        pictures.pop_front();
        // With pictures at 0 and 3000, the first ends at 3000. The last ends at the session's end
        // if that is later than its own time plus 3000: at 9000 for a session end of 9000, at 6000
        // when none was set.
        const qint64 end = !pictures.empty() ? pictures.front().time : std::max(sessionEnd, picture.time + usualLength);
        return std::pair(std::move(picture), end);
    }

    // Wakes startWriting, which waits for the status to leave `unknown`. Without a failure the
    // error is cleared.
    void report(AVAssetWriterStatus reached, const std::optional<Error>& failure = {}) {
        const std::lock_guard guard(lock);
        status = reached;
        error = failure;
        changed.notify_all();
    }

    // 90000 / 30 = 3000 units.
    static constexpr qint64 usualLength = qint64(timescale / usualFrameRate);

    const QUrl url;
    const QSize size;
    std::mutex lock;
    std::condition_variable changed;
    std::deque<Picture> pictures;
    qint64 sessionEnd = 0;
    bool isFinished = false;
    std::atomic<bool> isCancelled = false;
    std::function<void()> completion;
    AVAssetWriterStatus status = AVAssetWriterStatus::unknown;
    std::optional<Error> error;
};

AVAssetWriter::AVAssetWriter(const QUrl& url, QSize size)
    : state(std::make_shared<State>(url, size)) {}

AVAssetWriter::~AVAssetWriter() {
    // Does not wait for the thread. A film for which finishWriting was called is still written to
    // its end.
    const std::lock_guard guard(state->lock);
    if (!state->isFinished) state->isCancelled = true;
    state->changed.notify_all();
}

bool AVAssetWriter::startWriting() {
    // To be called once, as each call starts a thread on the same state. The caller is blocked
    // until the file has been opened or has failed.
    std::thread([state = state] { state->run(); }).detach();
    std::unique_lock guard(state->lock);
    state->changed.wait(guard, [&] { return state->status != AVAssetWriterStatus::unknown; });
    return state->status == AVAssetWriterStatus::writing;
}

bool AVAssetWriter::isReadyForMoreMediaData() const {
    const std::lock_guard guard(state->lock);
    return state->pictures.size() < waitingPictures;
}

bool AVAssetWriter::append(const Ref<CVPixelBuffer>& pixelBuffer, CMTime time) {
    const std::lock_guard guard(state->lock);
    // Pictures are also refused before startWriting has succeeded.
    if (state->status != AVAssetWriterStatus::writing || state->isFinished) return false;
    state->pictures.push_back({pixelBuffer->image()->pixels(), units(time)});
    state->changed.notify_all();
    return true;
}

void AVAssetWriter::endSession(CMTime time) {
    const std::lock_guard guard(state->lock);
    // Belongs before finishWriting: from then on the thread may take the last picture at any
    // moment, with the end that is set by then.
    state->sessionEnd = units(time);
}

void AVAssetWriter::finishWriting(std::function<void()> completion) {
    const std::lock_guard guard(state->lock);
    // Lets take() hand out the last picture. After an earlier failure the thread is already
    // waiting for the completion and calls it right away.
    state->isFinished = true;
    state->completion = std::move(completion);
    state->changed.notify_all();
}

void AVAssetWriter::cancelWriting() {
    const std::lock_guard guard(state->lock);
    // Pictures that still wait are dropped, since take() looks at this before the queue.
    state->isCancelled = true;
    state->changed.notify_all();
}

AVAssetWriterStatus AVAssetWriter::status() const {
    const std::lock_guard guard(state->lock);
    return state->status;
}

std::optional<Error> AVAssetWriter::error() const {
    const std::lock_guard guard(state->lock);
    return state->error;
}
