/*
 * Carries a request for one picture to whoever composes it, and the result back. The composer
 * looks up stored frames by track and calls one of the `finish` methods, which fills the outcome
 * and then signals it. On the asking side `picture` waits for that signal, then returns the result
 * or throws. A result is either a buffer that was made or a stored frame, which `pixels` turns
 * into a buffer on demand.
 */
#include "platform/media/AVVideoComposition.h"

#include "platform/foundation/Semaphore.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVError.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/VideoFrame.h"

AVVideoCompositionRenderContext::AVVideoCompositionRenderContext(CGSize size, std::shared_ptr<PixelMemory> memory)
    : size_(size)
    , memory(std::move(memory)) {}

Ref<CVPixelBuffer> AVVideoCompositionRenderContext::newPixelBuffer() const {
    return make<CVPixelBuffer>(size_, memory);
}

Ref<CVPixelBuffer> FilmPicture::pixels() const {
    return stored ? stored->pixelBuffer(scale) : made;
}

// The semaphore is all that orders the two threads: the fields are written before its signal and
// read after the wait.
struct AVAsynchronousVideoCompositionRequest::Outcome {
    Semaphore isFinished{0};
    FilmPicture picture;
    std::optional<Error> error;
};

AVAsynchronousVideoCompositionRequest::AVAsynchronousVideoCompositionRequest(
    CMTime time, const Ref<AVVideoCompositionInstruction>& instruction,
    const Ref<AVVideoCompositionRenderContext>& context, Sources sources)
    : time(time)
    , instruction(instruction)
    , context(context)
    , sources(std::move(sources))
    , outcome(std::make_unique<Outcome>()) {}

AVAsynchronousVideoCompositionRequest::~AVAsynchronousVideoCompositionRequest() = default;

std::shared_ptr<const VideoFrame>
AVAsynchronousVideoCompositionRequest::storedFrame(CMPersistentTrackID trackID) const {
    for (const auto& [id, frame] : sources) {
        if (id == trackID) return frame;
    }
    return nullptr;
}

Ref<CVPixelBuffer> AVAsynchronousVideoCompositionRequest::sourceFrame(CMPersistentTrackID trackID, double scale) const {
    const std::shared_ptr<const VideoFrame> frame = storedFrame(trackID);
    return frame ? frame->pixelBuffer(scale) : nullptr;
}

void AVAsynchronousVideoCompositionRequest::finish(const Ref<CVPixelBuffer>& composedVideoFrame) {
    outcome->picture.made = composedVideoFrame;
    outcome->isFinished.signal();
}

void AVAsynchronousVideoCompositionRequest::finish(std::shared_ptr<const VideoFrame> untouched, double scale) {
    outcome->picture = {.made = nullptr, .stored = std::move(untouched), .scale = scale};
    outcome->isFinished.signal();
}

void AVAsynchronousVideoCompositionRequest::finish(const Error& error) {
    outcome->error = error;
    outcome->isFinished.signal();
}

FilmPicture AVAsynchronousVideoCompositionRequest::picture() {
    // Waiting uses up the one signal, so for each request only one call of this or of
    // `composedVideoFrame` gets through.
    outcome->isFinished.wait();
    if (outcome->error) throw Error(*outcome->error);
    // Finishing with a null buffer or a null frame is allowed and ends here, as a time without a
    // picture.
    if (!outcome->picture.made && !outcome->picture.stored) throw AVError::make(AVError::noImageAtTime);
    return outcome->picture;
}

const QString AVVideoCompositionCoreAnimationTool::slot = "film";

AVVideoCompositionCoreAnimationTool::AVVideoCompositionCoreAnimationTool(const Ref<CALayer>& videoLayer,
                                                                         const Ref<CALayer>& parentLayer)
    : parent(parentLayer) {
    // Only the mark on the layer stays: the tool itself keeps the parent, not this layer.
    videoLayer->setSlot(slot);
}

AVMutableVideoComposition::AVMutableVideoComposition(const AVAsset& asset) {
    const std::vector<Ref<AVAssetTrack>> tracks = asset.tracks(AVMediaType::video);
    if (tracks.empty()) return;
    // A film stored as 1920 by 1080 with a quarter turn gets 1080 by 1920. Only the size is used,
    // since the turn may also move the origin.
    const CGRect upright = applying(CGRect({}, tracks[0]->naturalSize()), tracks[0]->preferredTransform());
    renderSize = upright.size;
    // The rate is kept to a thousandth: 29.97 becomes 1000/29970. An unknown rate of 0 leaves the
    // 1/30 of the declaration.
    if (const double rate = tracks[0]->nominalFrameRate(); rate > 0) frameDuration = {1000, qint32(rate * 1000 + 0.5)};
}
