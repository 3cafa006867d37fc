#include "platform/graphics/UIImage.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QFile>
#include <QFileInfo>

namespace {

// Where the stored pixels go, both images seen as a square of 1 × 1.
CGAffineTransform uprighting(UIImage::Orientation orientation) {
    switch (orientation) {
    case UIImage::Orientation::up:
        return {};
    case UIImage::Orientation::down:
        return {-1, 0, 0, -1, 1, 1};
    case UIImage::Orientation::left:
        return {0, -1, 1, 0, 0, 1};
    case UIImage::Orientation::right:
        return {0, 1, -1, 0, 1, 0};
    case UIImage::Orientation::upMirrored:
        return {-1, 0, 0, 1, 1, 0};
    case UIImage::Orientation::downMirrored:
        return {1, 0, 0, -1, 0, 1};
    case UIImage::Orientation::leftMirrored:
        return {0, 1, 1, 0, 0, 0};
    case UIImage::Orientation::rightMirrored:
        return {0, -1, -1, 0, 1, 1};
    }
    return {};
}

} // namespace

UIImageOrientation orientationFromExif(int number) {
    using Orientation = UIImageOrientation;
    switch (number) {
    case 2:
        return Orientation::upMirrored;
    case 3:
        return Orientation::down;
    case 4:
        return Orientation::downMirrored;
    case 5:
        return Orientation::leftMirrored;
    case 6:
        return Orientation::right;
    case 7:
        return Orientation::rightMirrored;
    case 8:
        return Orientation::left;
    default:
        return Orientation::up;
    }
}

Ref<UIImage> UIImage::fromFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return nullptr;
    const QString name = QFileInfo(path).completeBaseName();
    return fromData(file.readAll(), name.endsWith(QLatin1String("@2x"))   ? 2
                                    : name.endsWith(QLatin1String("@3x")) ? 3
                                                                          : 1);
}

Ref<UIImage> UIImage::fromData(const QByteArray& data, double scale) {
    const auto source = CGImageSource::create(data);
    const auto image = source ? source->image(0) : nullptr;
    return image ? make<UIImage>(image, scale, source->orientation()) : nullptr;
}

UIImage::UIImage(const Ref<CGImage>& image, double scale, Orientation orientation)
    : bitmap(image)
    , scale_(scale)
    , orientation_(orientation) {}

CGSize UIImage::size() const {
    const bool isLying = uprighting(orientation_).a == 0;
    const double width = bitmap->width() / scale_, height = bitmap->height() / scale_;
    return isLying ? CGSize{height, width} : CGSize{width, height};
}

Ref<UIImage> UIImage::copy() const {
    auto image = make<UIImage>(bitmap, scale_, orientation_);
    image->renderingMode_ = renderingMode_;
    image->capInsets_ = capInsets_;
    image->alignmentRectInsets_ = alignmentRectInsets_;
    return image;
}

Ref<UIImage> UIImage::withRenderingMode(RenderingMode mode) const {
    auto image = copy();
    image->renderingMode_ = mode;
    return image;
}

Ref<UIImage> UIImage::withTintColor(const UIColor& color, RenderingMode mode) const {
    CGContext context(bitmap->width(), bitmap->height());
    const CGRect all(0, 0, bitmap->width(), bitmap->height());
    context.draw(bitmap, all);
    context.setBlendMode(CGBlendMode::sourceIn);
    context.fill(all, color);
    auto image = copy();
    image->bitmap = context.makeImage();
    image->renderingMode_ = mode;
    return image;
}

Ref<UIImage> UIImage::resizableImage(const UIEdgeInsets& capInsets) const {
    auto image = copy();
    image->capInsets_ = capInsets;
    return image;
}

Ref<UIImage> UIImage::withAlignmentRectInsets(const UIEdgeInsets& insets) const {
    auto image = copy();
    image->alignmentRectInsets_ = insets;
    return image;
}

void UIImage::draw(CGContext& context, const CGRect& rect, CGBlendMode mode, double alpha) const {
    context.saveGState();
    context.setBlendMode(mode);
    context.setAlpha(alpha);
    if (orientation_ == Orientation::up) {
        context.draw(bitmap, rect);
    } else {
        context.concatenate({rect.width(), 0, 0, rect.height(), rect.minX(), rect.minY()});
        context.concatenate(uprighting(orientation_));
        context.draw(bitmap, {0, 0, 1, 1});
    }
    context.restoreGState();
}

Ref<UIImage> upright(const Ref<UIImage>& image) {
    if (image->orientation() == UIImage::Orientation::up) return image;
    const QImage& pixels = image->cgImage()->pixels();
    const CGAffineTransform t = uprighting(image->orientation());
    return make<UIImage>(make<CGImage>(pixels.transformed(QTransform(t.a, t.b, t.c, t.d, 0, 0))), image->scale());
}
