#pragma once

#include "platform/graphics/CGBitmapInfo.h"
#include "platform/graphics/CGBlendMode.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/UIColor.h"

#include <QtGlobal>

#include <functional>
#include <memory>

class CGImage;
class QBrush;
class QImage;
class QPainter;
struct Bitmap;
struct CGGradient;

enum class CGInterpolationQuality { default_, none, low, high, medium };

// Paints on pixels. Everything goes through the transform, clip, blend mode, alpha and shadow of the moment.
class CGContext {
public:
    // On a bitmap of its own, clear at first. All throw `std::invalid_argument` for sizes and layouts that cannot be
    // painted on: straight alpha, alpha first in big order, alpha last in little order.
    explicit CGContext(int width, int height, CGBitmapInfo info = {});
    // On the caller's image, which must be premultiplied ARGB, RGBA or grey and outlive the context. `scale` is the
    // number of pixels of a point.
    explicit CGContext(QImage& target, double scale = 1);
    // On the caller's memory, which must outlive the context.
    CGContext(void* memory, int width, int height, qsizetype bytesPerRow, CGBitmapInfo info);
    ~CGContext();
    CGContext(const CGContext&) = delete;
    CGContext& operator=(const CGContext&) = delete;

    void saveGState();
    void restoreGState();

    // The new step comes first, before those that are there.
    void translateBy(double x, double y);
    void scaleBy(double x, double y);
    void rotate(double angle);
    void concatenate(const CGAffineTransform& transform);
    // From points here to pixels.
    CGAffineTransform ctm() const;

    void clip(const CGRect& rect);
    void clip(const CGPath& path, FillRule rule = FillRule::nonZero);
    CGRect boundingBoxOfClip() const;

    void setBlendMode(CGBlendMode mode);
    CGBlendMode blendMode() const;
    void setAlpha(double alpha);
    void setShouldAntialias(bool antialias);
    void setInterpolationQuality(CGInterpolationQuality quality);
    // Below all that is painted from now on; a clear colour ends it. `blur` is twice the sigma. Offset and blur are in
    // the points in which the context began, whatever the transform.
    void setShadow(CGSize offset, double blur, const UIColor& color);

    void fill(const CGRect& rect, const UIColor& color);
    void fill(const CGPath& path, const UIColor& color, FillRule rule = FillRule::nonZero);
    void stroke(const CGPath& path, const UIColor& color, const StrokeStyle& style = {});
    void clear(const CGRect& rect);
    void draw(const Ref<CGImage>& image, const CGRect& rect);
    // Nothing is painted before the start and after the end.
    void drawLinearGradient(const CGGradient& gradient, CGPoint start, CGPoint end);
    void drawRadialGradient(const CGGradient& gradient, CGPoint center, double startRadius, double endRadius);

    // For the floors above, which paint glyphs and layers: `work` gets a painter in the points of this context;
    // `bounds` holds all that it paints.
    void paint(const CGRect& bounds, const std::function<void(QPainter&)>& work);
    // The colour for that painter: patterns start at the top left of the bitmap.
    QBrush brush(const UIColor& color) const;

    int width() const;
    int height() const;
    Ref<CGImage> makeImage() const;

private:
    void compose(const Bitmap& picture);

    struct State;
    std::unique_ptr<State> state;
};
