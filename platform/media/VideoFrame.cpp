#include "platform/media/VideoFrame.h"

#include "platform/media/CVPixelBuffer.h"
#include "platform/media/PixelMemory.h"
#include "platform/media/VideoPixels.h"

#include <new>

VideoFrame::VideoFrame(std::shared_ptr<const AVFrame> frame, CMTime time, std::shared_ptr<PixelMemory> memory,
                       QSize size)
    : frame(std::move(frame))
    , time_(time)
    , memory(std::move(memory))
    , size_(size) {}

Ref<CVPixelBuffer> VideoFrame::pixelBuffer() const {
    std::call_once(isConverted, [&] {
        QImage image = memory->lend();
        VideoPixels::read(*frame, image);
        // Layers need not paint what lies behind.
        image.reinterpretAsFormat(QImage::Format_RGB32);
        converted = make<CVPixelBuffer>(std::move(image));
    });
    return converted;
}

QImage VideoFrame::scaled(QSize size) const {
    QImage image(size, QImage::Format_RGB32);
    if (image.isNull()) throw std::bad_alloc();
    VideoPixels::read(*frame, image);
    return image;
}
