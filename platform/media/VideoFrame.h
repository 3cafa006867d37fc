#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <QSize>

#include <memory>
#include <mutex>

class CVPixelBuffer;
class PixelMemory;
class QImage;
struct AVFrame;

// One picture as the file holds it. Its pixels are worked out when somebody needs them, and once for all who do.
class VideoFrame {
public:
    // Seconds count from the start of the file.
    VideoFrame(std::shared_ptr<const AVFrame> frame, CMTime time, std::shared_ptr<PixelMemory> memory, QSize size);

    CMTime time() const { return time_; }
    // Stored way up, in square pixels.
    QSize size() const { return size_; }

    // For whoever shows it smaller by `scale`, there may be fewer pixels; its measures stay.
    Ref<CVPixelBuffer> pixelBuffer(double scale = 1) const;
    // In how many pixels that would be.
    QSize pixels(double scale) const;
    // As the decoder gave it.
    const AVFrame& stored() const { return *frame; }
    // Straight to another size, for small pictures of large films.
    QImage scaled(QSize size) const;

private:
    const std::shared_ptr<const AVFrame> frame;
    const CMTime time_;
    const std::shared_ptr<PixelMemory> memory;
    const QSize size_;
    mutable std::mutex lock;
    mutable Ref<CVPixelBuffer> converted;
};
