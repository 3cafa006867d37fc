#include "PellamFoundation/Images.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

namespace {

Ref<UIImage> redrawn(const Ref<UIImage>& image, CGSize size, double scale, CGInterpolationQuality quality) {
    return UIGraphicsImageRenderer(size, scale).image([&](CGContext& context) {
        context.setInterpolationQuality(quality);
        image->draw(context, {{}, size});
    });
}

// A size whose sides are whole pixels, so that no edge is left half covered.
CGSize times(CGSize size, double factor) {
    const auto side = [&](double length) { return std::max(std::round(length * factor), 1.0); };
    return {side(size.width), side(size.height)};
}

// The same picture with every pixel changed. `change` gets and gives alpha; colours that would exceed it are cut.
template <class Change>
Ref<UIImage> withAlphas(const Ref<UIImage>& image, Change change) {
    const auto whole = upright(image);
    QImage pixels = whole->cgImage()->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < pixels.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(pixels.scanLine(y));
        for (QRgb* pixel = row; pixel != row + pixels.width(); ++pixel) {
            const int alpha = change(qAlpha(*pixel));
            *pixel = qRgba(std::min(qRed(*pixel), alpha), std::min(qGreen(*pixel), alpha),
                           std::min(qBlue(*pixel), alpha), alpha);
        }
    }
    return make<UIImage>(make<CGImage>(std::move(pixels)), whole->scale());
}

} // namespace

double aspectRatio(const Ref<UIImage>& image) {
    return image->size().width / image->size().height;
}

Ref<UIImage> resizedImage(const Ref<UIImage>& image, CGSize box, ResizeMode mode, CGInterpolationQuality quality) {
    const double across = box.width / image->size().width, down = box.height / image->size().height;
    const double factor = mode == ResizeMode::cover ? std::max(across, down) : std::min(across, down);
    return factor > 0 ? redrawn(image, times(image->size(), factor), 1, quality) : nullptr;
}

Ref<UIImage> resizedImage(const Ref<UIImage>& image, CGSize size, CGInterpolationQuality quality) {
    return redrawn(image, size, 1, quality);
}

Ref<UIImage> resizedByDrawing(const Ref<UIImage>& image, CGSize box) {
    const double factor = std::min(box.width / image->size().width, box.height / image->size().height);
    if (!(factor > 0)) return nullptr;
    const CGSize pixels = times(image->size(), factor * image->scale());
    return redrawn(image, pixels * (1 / image->scale()), image->scale(), CGInterpolationQuality::default_);
}

Ref<UIImage> padImageToMinimumSize(const Ref<UIImage>& image) {
    constexpr double scale = 3, least = 500 / scale;
    const CGSize size = image->size();
    if (size.width >= least && size.height >= least) return image;
    const CGSize canvas{std::max(size.width, least), std::max(size.height, least)};
    const CGPoint origin{(canvas.width - size.width) / 2, (canvas.height - size.height) / 2};
    return UIGraphicsImageRenderer(canvas, scale).image([&](CGContext& context) {
        image->draw(context, {origin, size});
    });
}

bool isLostOnDark(const Ref<UIImage>& image) {
    constexpr int steps = 32, dark = 80;
    constexpr double whole = 0.95;
    if (!image || !image->cgImage() || image->renderingMode() == UIImageRenderingMode::alwaysTemplate) return false;
    const QImage& pixels = image->cgImage()->pixels();
    if (!pixels.hasAlphaChannel()) return false;
    double seen = 0, light = 0;
    for (int y = 0; y < steps; ++y) {
        for (int x = 0; x < steps; ++x) {
            const QRgb pixel = pixels.pixel(x * pixels.width() / steps, y * pixels.height() / steps);
            seen += qAlpha(pixel) / 255.0;
            light += qGray(pixel) * (qAlpha(pixel) / 255.0);
        }
    }
    return seen > 0 && seen < whole * steps * steps && light < dark * seen;
}

Ref<UIImage> invertingAlpha(const Ref<UIImage>& image) {
    return withAlphas(image, [](int alpha) { return 255 - alpha; });
}

TrimmedImage trimmingTransparentBorders(const Ref<UIImage>& image, bool anyAlpha) {
    const auto whole = upright(image);
    const QImage pixels = whole->cgImage()->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const int visible = anyAlpha ? 1 : 254;
    int left = pixels.width(), right = -1, top = pixels.height(), bottom = -1;
    for (int y = 0; y < pixels.height(); ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(pixels.constScanLine(y));
        const auto isVisible = [&](int x) { return qAlpha(row[x]) >= visible; };
        int first = 0, last = pixels.width() - 1;
        while (first <= last && !isVisible(first))
            ++first;
        if (first > last) continue;
        while (!isVisible(last))
            --last;
        left = std::min(left, first), right = std::max(right, last);
        top = std::min(top, y), bottom = y;
    }
    if (right < 0) return {};
    const CGRect crop(left, top, right - left + 1, bottom - top + 1);
    return {make<UIImage>(whole->cgImage()->cropping(crop), whole->scale()), crop};
}

Ref<UIImage> edgeCleaned(const Ref<UIImage>& image) {
    return withAlphas(image, [](int alpha) { return alpha <= 128 ? 0 : alpha == 255 ? 255 : (alpha - 128) / 10 * 20; });
}
