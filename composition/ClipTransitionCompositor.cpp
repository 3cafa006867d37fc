#include "composition/ClipTransitionCompositor.h"

#include "composition/ClipTransitionInstruction.h"
#include "composition/Fitting.h"
#include "composition/renderClipTransition.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/PixelBufferImages.h"
#include "platform/media/VideoFrame.h"

#include <algorithm>
#include <cmath>

namespace {

using Request = AVAsynchronousVideoCompositionRequest;
using Instruction = ClipTransitionInstruction;

// Places are worked out from measures of the page, with a rounding here and there.
bool leavesInPlace(const CGAffineTransform& transform, const CGRect& page) {
    const CGPoint corners[] = {page.origin, {page.maxX(), page.minY()}, {page.minX(), page.maxY()}};
    return std::ranges::all_of(corners, [&](CGPoint corner) {
        constexpr double tiny = 1.0 / 512;
        const CGPoint moved = applying(corner, transform) - corner;
        return std::abs(moved.x) < tiny && std::abs(moved.y) < tiny;
    });
}

// The pictures of one stretch at one time, in their places on the page. A player shows the page smaller than it is: all
// places are pixels of the picture that is made, and there is no work on what nobody sees.
struct Stage {
    const Request& request;
    const Instruction& instruction;
    const CGRect page;
    // Of a point of the page.
    const double pixels;

    CGAffineTransform placeOf(const Instruction::Layer& layer) const {
        return layer.transform.concatenating(CGAffineTransform::scale(pixels, pixels));
    }

    // Nothing when the clip has no picture at this time.
    Ref<CIImage> clip(CMPersistentTrackID trackID) const {
        const auto& layers = instruction.layers();
        const auto layer = std::find_if(layers.begin(), layers.end(),
                                        [&](const Instruction::Layer& each) { return each.trackID == trackID; });
        if (layer == layers.end()) return nullptr;
        const CGAffineTransform t = placeOf(*layer);
        const double scale = std::max(std::hypot(t.a, t.b), std::hypot(t.c, t.d));
        const auto frame = request.storedFrame(trackID);
        return frame ? placed(imageOf(frame, scale), *layer)->cropped(page) : nullptr;
    }

    // Filters work on the pixels that are seen, and on no more than the clip has.
    Ref<CIImage> placed(const Ref<CIImage>& picture, const Instruction::Layer& layer) const {
        const CGAffineTransform place = placeOf(layer);
        if (!instruction.look()) return picture->transformed(place);
        const double zoom = std::min(std::hypot(place.a, place.b), 1.0);
        if (!(zoom > 0)) return CIImage::empty();
        const CGAffineTransform toSeen = layer.upright.concatenating(CGAffineTransform::scale(zoom, zoom));
        return instruction.look()(picture->transformed(toSeen))->transformed(toSeen.inverted().concatenating(place));
    }

    // The picture of a clip that fills the page as it is stored, which spares all work on it. Nothing for others.
    std::shared_ptr<const VideoFrame> untouched() const {
        if (instruction.look() || instruction.transition() || instruction.layers().empty()) return nullptr;
        const Instruction::Layer& layer = instruction.layers().front();
        if (!leavesInPlace(layer.transform, page)) return nullptr;
        std::shared_ptr<const VideoFrame> frame = request.storedFrame(layer.trackID);
        const bool isWhole = frame && frame->pixels(pixels) == QSize(int(page.width()), int(page.height()));
        return isWhole ? frame : nullptr;
    }

    // Fills the page. Nothing when there is none.
    Ref<CIImage> background() const {
        const Ref<CGImage>& image = instruction.backgroundImage();
        if (!image || image->width() == 0 || image->height() == 0) return nullptr;
        const auto picture = make<CIImage>(image);
        return picture->transformed(aspectFillTransform(picture->extent(), page))->cropped(page);
    }

    double progress() const {
        const CMTimeRange range = instruction.timeRange();
        const double duration = range.duration.seconds();
        return duration > 0 ? (request.compositionTime() - range.start).seconds() / duration : 1;
    }

    Ref<CIImage> transition() const {
        if (!instruction.transition()) return nullptr;
        const Ref<CIImage> from = clip(instruction.transition()->fromTrackID),
                           to = clip(instruction.transition()->toTrackID);
        return from && to ? renderClipTransition(from, to, instruction.transition()->type, progress(), page, pixels)
                          : nullptr;
    }

    Ref<CIImage> firstClip() const {
        for (const Instruction::Layer& layer : instruction.layers()) {
            if (const Ref<CIImage> picture = clip(layer.trackID)) return picture;
        }
        return nullptr;
    }

    Ref<CIImage> picture() const {
        Ref<CIImage> clips = transition();
        if (!clips) clips = firstClip();
        const Ref<CIImage> below = background();
        if (clips && below) return clips->composited(below);
        return clips ? clips : below ? below : CIImage::empty();
    }
};

Error failure(ClipTransitionCompositor::ErrorCode code, const char* description) {
    return Error("ClipTransitionCompositor", code, description);
}

} // namespace

void ClipTransitionCompositor::startVideoCompositionRequest(const Ref<Request>& request) {
    const auto instruction = as<Instruction>(request->videoCompositionInstruction());
    if (!instruction) return request->finish(failure(foreignInstruction, "The instruction is not one for clips"));
    const CGSize size = request->renderContext()->size();
    if (!isBearable(size.width, size.height))
        return request->finish(failure(noPixelBuffer, "There is no memory for the picture"));
    const Ref<CVPixelBuffer> buffer = request->renderContext()->newPixelBuffer();
    const Stage stage{*request, *instruction, CGRect(0, 0, buffer->width(), buffer->height()),
                      buffer->width() / size.width};
    if (const auto clip = stage.untouched()) return request->finish(clip, stage.pixels);
    renderPixels(stage.picture(), *buffer);
    request->finish(buffer);
}
