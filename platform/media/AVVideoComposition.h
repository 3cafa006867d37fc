#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/layers/CALayer.h"
#include "platform/media/AVMediaType.h"

#include <QString>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class AVAsset;
class CVPixelBuffer;
class PixelMemory;
class VideoFrame;

// What is to be seen during a stretch of time. Immutable once a film uses it.
class AVVideoCompositionInstruction : public Object {
public:
    virtual CMTimeRange timeRange() const = 0;
    virtual std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const = 0;
};

// Where the pictures of a film are made.
class AVVideoCompositionRenderContext final : public Object {
public:
    AVVideoCompositionRenderContext(CGSize size, std::shared_ptr<PixelMemory> memory);

    CGSize size() const { return size_; }
    // Clear.
    Ref<CVPixelBuffer> newPixelBuffer() const;

private:
    const CGSize size_;
    const std::shared_ptr<PixelMemory> memory;
};

// A picture that was made, or one that goes on as its file has it: its pixels are worked out only if somebody asks.
struct FilmPicture {
    Ref<CVPixelBuffer> made;
    std::shared_ptr<const VideoFrame> stored = nullptr;
    double scale = 1;

    Ref<CVPixelBuffer> pixels() const;
};

// One picture to be made. It is finished exactly once, on any thread.
class AVAsynchronousVideoCompositionRequest final : public Object {
public:
    using Sources = std::vector<std::pair<CMPersistentTrackID, std::shared_ptr<const VideoFrame>>>;

    AVAsynchronousVideoCompositionRequest(CMTime time, const Ref<AVVideoCompositionInstruction>& instruction,
                                          const Ref<AVVideoCompositionRenderContext>& context, Sources sources);
    ~AVAsynchronousVideoCompositionRequest() override;

    CMTime compositionTime() const { return time; }
    const Ref<AVVideoCompositionInstruction>& videoCompositionInstruction() const { return instruction; }
    const Ref<AVVideoCompositionRenderContext>& renderContext() const { return context; }
    // The picture of a track, as it is stored. None where the track is empty. For whoever shows it smaller by `scale`,
    // there may be fewer pixels; its measures stay.
    Ref<CVPixelBuffer> sourceFrame(CMPersistentTrackID trackID, double scale = 1) const;

    // The picture of a track, for whoever only wants to know how large it is, or hands it on untouched.
    std::shared_ptr<const VideoFrame> storedFrame(CMPersistentTrackID trackID) const;

    void finish(const Ref<CVPixelBuffer>& composedVideoFrame);
    // With a picture as it is stored, smaller by `scale`.
    void finish(std::shared_ptr<const VideoFrame> untouched, double scale);
    void finish(const Error& error);

    // For whoever asked: waits for the end and throws what went wrong.
    FilmPicture picture();
    Ref<CVPixelBuffer> composedVideoFrame() { return picture().pixels(); }

private:
    struct Outcome;

    const CMTime time;
    const Ref<AVVideoCompositionInstruction> instruction;
    const Ref<AVVideoCompositionRenderContext> context;
    const Sources sources;
    const std::unique_ptr<Outcome> outcome;
};

// Makes the pictures of a film. A film may ask several of them at once, each for other pictures: nothing may be kept
// from one request to the next.
class AVVideoCompositing : public Object {
public:
    // Called before the first request.
    virtual void renderContextChanged(const Ref<AVVideoCompositionRenderContext>&) {}
    virtual void startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) = 0;
    virtual void cancelAllPendingVideoCompositionRequests() {}
};

// Lays the film into a tree of layers when it is exported. Layer time is that of the film.
class AVVideoCompositionCoreAnimationTool final : public Object {
public:
    AVVideoCompositionCoreAnimationTool(const Ref<CALayer>& videoLayer, const Ref<CALayer>& parentLayer);

    const Ref<CALayer>& parentLayer() const { return parent; }
    // Where the film comes in.
    static const QString slot;

private:
    const Ref<CALayer> parent;
};

class AVMutableVideoComposition final : public Object {
public:
    AVMutableVideoComposition() = default;
    // Shows the first video track upright, at its own size and pace.
    explicit AVMutableVideoComposition(const AVAsset& asset);

    CGSize renderSize;
    CMTime frameDuration{1, 30};
    // Where there is none, the film is black.
    std::vector<Ref<AVVideoCompositionInstruction>> instructions;
    // Without one, the film is as if it had no instructions and always shows the first video track.
    std::function<Ref<AVVideoCompositing>()> customVideoCompositorClass;
    // For pictures that are read on the way, from a film that plays on: one compositor makes all of them in order.
    bool isMadeInOrder = false;
    Ref<AVVideoCompositionCoreAnimationTool> animationTool;
    // Names that are kept for whoever asks: all films are ITU-R BT.709.
    QString colorPrimaries;
    QString colorTransferFunction;
    QString colorYCbCrMatrix;
};
