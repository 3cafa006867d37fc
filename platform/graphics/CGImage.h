#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/CGBitmapInfo.h"
#include "platform/graphics/PackedPixels.h"

#include <QImage>

#include <map>
#include <mutex>
#include <utility>

struct CGRect;

// Whether memory holds a bitmap of that size. Files and callers may ask for any: nothing is allocated before.
bool isBearable(double width, double height);

// An immutable bitmap for any thread. Colours are sRGB.
class CGImage : public Object {
public:
    explicit CGImage(QImage pixels);
    explicit CGImage(PackedPixels pixels);

    // Nothing when the size is not positive or the bytes do not hold it.
    static Ref<CGImage> fromBytes(const QByteArray& bytes, int width, int height, qsizetype bytesPerRow,
                                  CGBitmapInfo info);
    // Rows without gaps.
    QByteArray bytes(CGBitmapInfo info) const;

    int width() const { return size.width(); }
    int height() const { return size.height(); }
    qsizetype bytesPerRow() const { return packed ? 4 * qsizetype(width()) : image.bytesPerLine(); }
    // One byte a pixel: data such as masks, not light.
    bool isGray() const { return format == QImage::Format_Grayscale8; }
    bool hasAlpha() const { return format == QImage::Format_ARGB32_Premultiplied; }

    // Either grey bytes or premultiplied 0xAARRGGBB; without alpha, AA is always 255. Packed ones are unpacked each
    // time.
    QImage pixels() const;
    // No other pixels have it.
    qint64 key() const { return key_; }

    // In pixels, cut to whole ones. Nothing outside of the image.
    Ref<CGImage> cropping(const CGRect& rect) const;

    // For drawing it small: each step makes it shorter by the square root of 2, by averaging. Always four bytes a
    // pixel.
    struct Reduction {
        QImage pixels;
        // How many of its pixels come for one of the image.
        double across = 1;
        double down = 1;
    };
    // Made once.
    Reduction reduced(int stepsAcross, int stepsDown) const;

private:
    Reduction makeReduction(int stepsAcross, int stepsDown) const;

    const QImage image;
    const std::optional<PackedPixels> packed;
    const QSize size;
    const QImage::Format format;
    const qint64 key_;
    mutable std::mutex lock;
    mutable std::map<std::pair<int, int>, Reduction> reductions;
};
