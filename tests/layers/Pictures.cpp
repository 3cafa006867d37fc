/*
 * Builds layers and images whose pixels can be worked out by hand, and turns layers into images
 * that a test can measure. drawn() takes a snapshot of a layer and has draw() paint it for a given
 * scale and time. Such results can go to sheet(), which lays them out in a grid and hands it to
 * keep().
 */
#include "tests/layers/Pictures.h"

#include <QPainter>
#include <QPainterPath>

#include <cmath>
#include <numbers>

Ref<CALayer> box(const CGRect& frame, const UIColor& color) {
    const auto layer = make<CALayer>();
    layer->setFrame(frame);
    layer->setBackgroundColor(color);
    return layer;
}

Ref<CALayer> picture(const CGRect& frame, const Ref<CGImage>& image) {
    const auto layer = box(frame);
    layer->setContents(image);
    return layer;
}

Ref<CGImage> photo(int width, int height) {
    QImage image(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Both run from 0 to 255 across the picture; max() keeps a side of one pixel from
            // dividing by zero.
            const int right = x * 255 / std::max(width - 1, 1), down = y * 255 / std::max(height - 1, 1);
            const bool isLine = x % 20 == 0 || y % 20 == 0;
            // Off the lines, red falls only towards the top right: right 255 with down 0 gives 0,
            // with down 255 it gives 255. A line sets red to 40 and lets green and blue run on.
            image.setPixel(x, y, qRgb(isLine ? 40 : 255 - right * (255 - down) / 255, right, down));
        }
    }
    return make<CGImage>(image);
}

Ref<CGImage> star(int size) {
    QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainterPath path;
    for (int i = 0; i < 10; ++i) {
        // Ten points, 36 degrees apart from straight up, lie far out and close in by turns: for
        // size 200, at 96 and 40 from the centre.
        const double angle = i * std::numbers::pi / 5, radius = size * (i % 2 ? 0.2 : 0.48);
        const QPointF point(size / 2.0 + radius * std::sin(angle), size / 2.0 - radius * std::cos(angle));
        i ? path.lineTo(point) : path.moveTo(point);
    }
    path.closeSubpath();
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillPath(path, QColor(255, 200, 0));
    painter.end();
    return make<CGImage>(image);
}

Ref<CGImage> stripes(int width, int height, int stripe) {
    QImage image(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            image.setPixel(x, y, x / stripe % 2 ? qRgb(255, 255, 255) : qRgb(0, 0, 0));
    }
    return make<CGImage>(image);
}

QImage drawn(CALayer& layer, double scale, double time) {
    const CGRect& bounds = layer.bounds();
    // Rounded up so that part of a pixel still gets a whole one: 10.5 points at scale 1 make 11.
    QImage image(int(std::ceil(bounds.width() * scale)), int(std::ceil(bounds.height() * scale)),
                 QImage::Format_ARGB32_Premultiplied);
    draw(snapshot(layer), time, image, scale, bounds);
    return image;
}

QImage sheet(const char* name, int columns, const std::vector<QImage>& pictures) {
    int width = 0, height = 0;
    for (const QImage& picture : pictures) {
        width = std::max(width, picture.width() + 8);
        height = std::max(height, picture.height() + 8);
    }
    // Rounds up for a last row that is not full: 5 pictures in 2 columns need (5 + 1) / 2 = 3
    // rows. columns must not be 0.
    const int rows = (int(pictures.size()) + columns - 1) / columns;
    QImage result(columns * width, rows * height, QImage::Format_RGB32);
    for (int y = 0; y < result.height(); ++y) {
        for (int x = 0; x < result.width(); ++x)
            result.setPixel(x, y, (x / 8 + y / 8) % 2 ? qRgb(200, 200, 200) : qRgb(170, 170, 170));
    }
    QPainter painter(&result);
    for (std::size_t i = 0; i < pictures.size(); ++i)
        painter.drawImage(int(i) % columns * width + 4, int(i) / columns * height + 4, pictures[i]);
    painter.end();
    return keep(name, result);
}
