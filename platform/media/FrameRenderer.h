#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/layers/LayerTree.h"
#include "platform/media/AVVideoComposition.h"

#include <memory>
#include <optional>
#include <vector>

class CGImage;
class EncoderFrames;
class PixelMemory;
struct AVFrame;
namespace ffmpeg {
struct Release;
}

// What is to be seen at a time of a film: the one answer for players, thumbnails, readers and exports. It works on a
// copy of all that it is given, so editing goes on undisturbed. Two steps, since the first must go in order and the
// second takes long:
//
//     FrameRenderer renderer(*asset, videoComposition);     // on the thread that edits them
//     FrameRenderer::Sources sources = renderer.read(time); // one at a time, fast while time moves on
//     Ref<CVPixelBuffer> picture = composer.compose(sources); // with one Composer for each thread
class FrameRenderer {
public:
    struct Options {
        // Without a size, pictures are as large as the film.
        QSize pixels;
        int decodingThreads = 4;
        // Whether films without a video composition are turned upright.
        bool isUpright = true;
    };

    struct Sources {
        CMTime time;
        Ref<AVVideoCompositionInstruction> instruction;
        AVAsynchronousVideoCompositionRequest::Sources frames;
    };

    FrameRenderer(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, const Options& options);
    ~FrameRenderer();

    // How large the pictures of a film are for whoever draws on them. Empty for an asset without pictures.
    static CGSize size(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, bool isUpright = true);
    QSize pixels() const { return pixels_; }
    // Whether one Composer is to make all pictures, one after the other.
    bool isMadeInOrder() const { return isMadeInOrder_; }

    // Goes on with the files that another renderer of the same film has open, which then has none.
    void takeFiles(FrameRenderer& former);

    // With a leeway in seconds, pictures near the time that can be had at once are good enough.
    Sources read(CMTime time, double leeway = 0);
    // Whether all that was read is there, apart from what nobody would notice.
    bool isComplete() const;

    class Composer;

private:
    struct Track;

    QSize pixels_;
    bool isMadeInOrder_ = false;
    std::vector<Track> tracks;
    std::vector<Ref<AVVideoCompositionInstruction>> instructions;
    std::function<Ref<AVVideoCompositing>()> compositor;
    std::shared_ptr<PixelMemory> memory;
    Ref<AVVideoCompositionRenderContext> context;
    // How pictures lie in the film when nobody composes them.
    CGAffineTransform turn;
    LayerTree overlay;
    // How many pixels a point of the layers has.
    double overlayScale = 1;
};

// Makes pictures on one thread, beside others that do the same. The renderer must outlive it.
class FrameRenderer::Composer {
public:
    explicit Composer(const FrameRenderer& renderer);

    // Throws what the compositor reports.
    Ref<CVPixelBuffer> compose(const Sources& sources) const;
    // The same in the planes of an encoder. Where nothing lies over a clip, they are those of its file.
    std::unique_ptr<AVFrame, ffmpeg::Release> compose(const Sources& sources, const EncoderFrames& frames) const;

private:
    FilmPicture film(const Sources& sources) const;
    FilmPicture plainPicture(const std::shared_ptr<const VideoFrame>& frame) const;
    Ref<CVPixelBuffer> withLayers(CMTime time, const Ref<CGImage>& film) const;
    Ref<CVPixelBuffer> black() const;

    const FrameRenderer& renderer;
    const Ref<AVVideoCompositing> compositor;
    // Has a film's measures, and stands for it while layers are placed.
    const Ref<CGImage> stand;
};
