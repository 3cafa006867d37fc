/*
 * Turns a decoded frame into pixels when they are asked for. `pixelBuffer` keeps its last result
 * under a lock, at the size that `pixels` works out; `scaled` goes past both and reads the frame
 * anew each time.
 */
#include "platform/media/VideoFrame.h"

#include "platform/media/CVPixelBuffer.h"
#include "platform/media/PixelMemory.h"
#include "platform/media/VideoPixels.h"

#include <algorithm>
#include <new>

VideoFrame::VideoFrame(std::shared_ptr<const AVFrame> frame, CMTime time, std::shared_ptr<PixelMemory> memory,
                       QSize size)
    : frame(std::move(frame))
    , time_(time)
    , memory(std::move(memory))
    , size_(size) {}

QSize VideoFrame::pixels(double scale) const {
    QSize pixels = size_;
    // Half the size is read quickly. Further steps are only worth it for large films.
    constexpr int small = 2048;
    // At 0.25, 1920 × 1080 halves once to 960 × 540 and stops, while 7680 × 4320 halves twice to
    // 1920 × 1080. Odd sides round up.
    while (scale <= 0.5 && (pixels == size_ || std::max(pixels.width(), pixels.height()) > small)) {
        pixels = {(pixels.width() + 1) / 2, (pixels.height() + 1) / 2};
        scale *= 2;
    }
    return pixels;
}

Ref<CVPixelBuffer> VideoFrame::pixelBuffer(double scale) const {
    const QSize pixels = this->pixels(scale);
    const std::lock_guard guard(lock);
    // One conversion is kept, and another width replaces it. Whoever asks meanwhile waits at the
    // lock instead of converting too.
    if (!converted || converted->width() != pixels.width()) {
        QImage image = memory->lend(pixels);
        VideoPixels::read(*frame, image);
        // Layers need not paint what lies behind.
        image.reinterpretAsFormat(QImage::Format_RGB32);
        converted = make<CVPixelBuffer>(CGSize{double(size_.width()), double(size_.height())}, std::move(image));
    }
    return converted;
}

QImage VideoFrame::scaled(QSize size) const {
    QImage image(size, QImage::Format_RGB32);
    if (image.isNull()) throw std::bad_alloc();
    VideoPixels::read(*frame, image);
    return image;
}
