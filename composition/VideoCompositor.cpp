/*
 * Answers each request within the call, with a rendered buffer or an error. The instruction
 * composes the picture, which is laid over its background colour and drawn into a new buffer.
 */
#include "composition/VideoCompositor.h"

#include "composition/VideoCompositionInstruction.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/PixelBufferImages.h"

using namespace Qt::StringLiterals;

void VideoCompositor::startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) {
    const auto instruction = as<VideoCompositionInstruction>(request->videoCompositionInstruction());
    const CGSize size = request->renderContext()->size();
    // Instructions of another kind end up here as null. The request is finished on this path too,
    // so that the asker gets an answer.
    if (!instruction || !isBearable(size.width, size.height)) {
        return request->finish(Error(u"PixelBufferRequestError"_s, 0, u"newRenderedPixelBufferForRequestFailure"_s));
    }
    const Ref<CVPixelBuffer> buffer = request->renderContext()->newPixelBuffer();
    // An image of plain colour has no bounds, so it is cut to the size of the film.
    const auto background = make<CIImage>(instruction->backgroundColor)->cropped({{}, size});
    const Ref<CIImage> picture = instruction->apply(*request);
    render(picture ? picture->composited(background) : background, *buffer);
    request->finish(buffer);
}
