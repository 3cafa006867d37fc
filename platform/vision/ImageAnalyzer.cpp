/*
 * Moves the search for subjects, and later the cutting out, to the pool, and passes the results
 * between the two as an analysis.
 */
#include "platform/vision/ImageAnalyzer.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/VNGenerateForegroundInstanceMaskRequest.h"

Task<Ref<ImageAnalysis>> ImageAnalyzer::analyze(Ref<UIImage> image) const {
    co_return co_await onPool([image] {
        const auto handler = make<VNImageRequestHandler>(upright(image)->cgImage());
        const auto request = make<VNGenerateForegroundInstanceMaskRequest>();
        handler->perform({request});
        // The handler stays with the result because `maskedImage` needs it again.
        return make<ImageAnalysis>(handler, request->results().empty() ? nullptr : request->results().front());
    });
}

// Needs an analysis whose `subjects` is not null. The task captures its own reference, so the
// field may change meanwhile.
Task<Ref<UIImage>> ImageAnalysisInteraction::image() const {
    co_return co_await onPool(
        [analysis = analysis] { return make<UIImage>(analysis->subjects->maskedImage(*analysis->handler)->image()); });
}
