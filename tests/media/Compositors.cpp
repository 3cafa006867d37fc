#include "tests/media/Compositors.h"

#include "platform/graphics/CGContext.h"
#include "platform/media/CVPixelBuffer.h"

void SideBySideCompositor::startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) {
    queue.async([request] {
        const auto instruction = as<SideBySide>(request->videoCompositionInstruction());
        if (!instruction) return request->finish(Error("SideBySide", 1, "Foreign instruction"));
        const Ref<CVPixelBuffer> picture = request->renderContext()->newPixelBuffer();
        CGContext context(picture->baseAddress(), picture->width(), picture->height(), picture->bytesPerRow(),
                          CGBitmapInfo::bgra());
        context.setInterpolationQuality(CGInterpolationQuality::none);
        const double width = double(picture->width()) / double(instruction->tracks.size());
        for (std::size_t i = 0; i < instruction->tracks.size(); ++i) {
            if (const Ref<CVPixelBuffer> source = request->sourceFrame(instruction->tracks[i]))
                context.draw(source->image(), {width * double(i), 0, width, double(picture->height())});
        }
        request->finish(picture);
    });
}
