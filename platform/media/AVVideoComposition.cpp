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

struct AVAsynchronousVideoCompositionRequest::Outcome {
    Semaphore isFinished{0};
    Ref<CVPixelBuffer> frame;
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

Ref<CVPixelBuffer> AVAsynchronousVideoCompositionRequest::sourceFrame(CMPersistentTrackID trackID, double scale) const {
    for (const auto& [id, frame] : sources) {
        if (id == trackID) return frame->pixelBuffer(scale);
    }
    return nullptr;
}

void AVAsynchronousVideoCompositionRequest::finish(const Ref<CVPixelBuffer>& composedVideoFrame) {
    outcome->frame = composedVideoFrame;
    outcome->isFinished.signal();
}

void AVAsynchronousVideoCompositionRequest::finish(const Error& error) {
    outcome->error = error;
    outcome->isFinished.signal();
}

Ref<CVPixelBuffer> AVAsynchronousVideoCompositionRequest::composedVideoFrame() {
    outcome->isFinished.wait();
    if (outcome->error) throw Error(*outcome->error);
    if (!outcome->frame) throw AVError::make(AVError::noImageAtTime);
    return outcome->frame;
}

const QString AVVideoCompositionCoreAnimationTool::slot = "film";

AVVideoCompositionCoreAnimationTool::AVVideoCompositionCoreAnimationTool(const Ref<CALayer>& videoLayer,
                                                                         const Ref<CALayer>& parentLayer)
    : parent(parentLayer) {
    videoLayer->setSlot(slot);
}

AVMutableVideoComposition::AVMutableVideoComposition(const AVAsset& asset) {
    const std::vector<Ref<AVAssetTrack>> tracks = asset.tracks(AVMediaType::video);
    if (tracks.empty()) return;
    const CGRect upright = applying(CGRect({}, tracks[0]->naturalSize()), tracks[0]->preferredTransform());
    renderSize = upright.size;
    if (const double rate = tracks[0]->nominalFrameRate(); rate > 0) frameDuration = {1000, qint32(rate * 1000 + 0.5)};
}
