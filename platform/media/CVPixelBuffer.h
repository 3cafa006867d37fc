#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QImage>

#include <memory>

class CGImage;
class PixelMemory;

// The pixels of one picture of a film: blue first, premultiplied, rows from the top. Masks have one byte a pixel.
class CVPixelBuffer final : public Object {
public:
    // Clear at first. `size` is what whoever draws the picture works with; a preview has fewer pixels than that.
    // Pictures of one film share their memory, one after the other.
    explicit CVPixelBuffer(CGSize size);
    CVPixelBuffer(CGSize size, const std::shared_ptr<PixelMemory>& memory);
    explicit CVPixelBuffer(QImage pixels);
    CVPixelBuffer(CGSize size, QImage pixels);

    CGSize size() const { return size_; }

    int width() const { return image_.width(); }
    int height() const { return image_.height(); }
    qsizetype bytesPerRow() const { return image_.bytesPerLine(); }
    uchar* baseAddress();
    // For whoever writes every pixel: spares the time to clear them.
    uchar* addressForOverwriting();
    // Tells that no pixel lets anything through, so that nobody paints what lies behind.
    void setOpaque();

    // Without copying. Later changes of the buffer do not reach it.
    Ref<CGImage> image() const;

private:
    void clearIfFresh() const;

    const CGSize size_;
    mutable QImage image_;
    mutable bool isFresh = false;
};
