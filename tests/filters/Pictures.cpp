/*
 * Draws test pictures with QPainter, runs filters over them and measures how far two results lie
 * apart. The drawn pictures leave as CGImage; filtered turns one into a CIImage, sets it on a
 * CIFilter and hands the output to painted, which renders it through a new CIContext and returns
 * the pixels. A missing output or rendering travels on as a null QImage, which difference then
 * counts as 256.
 */
#include "tests/filters/Pictures.h"

#include "platform/filters/CIContext.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"

#include <QPainter>
#include <QPainterPath>
#include <QRandomGenerator>

#include <cmath>

Ref<CGImage> photo(int width, int height) {
    QImage image(width, height, QImage::Format_RGB32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // All shapes below are placed on a ground of 400 by 300 units, so other sizes stretch the same
    // scene.
    painter.scale(width / 400.0, height / 300.0);

    QLinearGradient sky(0, 0, 0, 190);
    sky.setColorAt(0, QColor(38, 66, 120));
    sky.setColorAt(0.6, QColor(222, 140, 110));
    sky.setColorAt(1, QColor(255, 214, 150));
    painter.fillRect(QRect(0, 0, 400, 190), sky);
    QRadialGradient sun(290, 130, 60);
    sun.setColorAt(0, QColor(255, 255, 240));
    sun.setColorAt(0.25, QColor(255, 245, 200));
    sun.setColorAt(0.3, QColor(255, 230, 160, 120));
    sun.setColorAt(1, QColor(255, 220, 150, 0));
    painter.fillRect(QRect(0, 0, 400, 190), sun);

    // Fills everything from a wavy line down to 300. The two sines move the line by at most 1.4
    // times size: the far hill dips no lower than 160 + 25.2 = 185.2, still above the end of the
    // sky at 190, so no part of the uninitialised image stays bare.
    const auto hill = [&](QColor color, double base, double size, double phase) {
        QPainterPath path(QPointF(0, 300));
        for (int x = 0; x <= 400; x += 4)
            path.lineTo(x, base - size * std::sin(x / 70.0 + phase) - size * 0.4 * std::sin(x / 23.0 + phase));
        path.lineTo(400, 300);
        painter.fillPath(path, color);
    };
    hill(QColor(96, 88, 120), 160, 18, 0.5);
    hill(QColor(52, 74, 66), 190, 12, 2);
    QLinearGradient lake(0, 205, 0, 300);
    lake.setColorAt(0, QColor(170, 120, 110));
    lake.setColorAt(1, QColor(24, 40, 60));
    painter.fillRect(QRect(0, 210, 400, 90), lake);

    // The fixed seed gives the same sequence of numbers on each run; grass and grain draw from it
    // in turn.
    QRandomGenerator chance(7);
    const auto between = [&](double low, double high) { return low + chance.generateDouble() * (high - low); };
    for (int i = 0; i < 500; ++i) {
        const double x = between(0, 400), y = between(262, 300), tall = between(8, 26);
        painter.setPen(QPen(QColor(int(between(30, 90)), int(between(70, 150)), int(between(20, 60))), 1.2));
        painter.drawLine(QPointF(x, y), QPointF(x + between(-4, 4), y - tall));
    }
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(228, 178, 150));
    painter.drawEllipse(QRectF(66, 120, 62, 80));
    painter.setBrush(QColor(70, 44, 34));
    // Qt counts angles in sixteenths of a degree, so this is the upper half of the ellipse.
    painter.drawChord(QRectF(62, 112, 70, 76), 0, 180 * 16);
    painter.setBrush(QColor(40, 30, 30));
    painter.drawEllipse(QRectF(80, 156, 7, 5));
    painter.drawEllipse(QRectF(107, 156, 7, 5));
    painter.setBrush(QColor(190, 60, 60));
    painter.drawRoundedRect(QRectF(55, 205, 84, 70), 16, 16);
    for (int i = 0; i < 14; ++i) {
        painter.setBrush(i % 3 ? QColor(255, 244, 200) : QColor(255, 120, 90));
        painter.drawEllipse(QPointF(160 + i * 17, 202 + 5 * std::sin(i)), 1.8, 1.8);
    }
    // Painting has to end before the pixels are changed directly.
    painter.end();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const QRgb pixel = image.pixel(x, y);
            // The cast cuts towards zero, so the grain stays within -4 to 4. One value serves all
            // three channels and changes the brightness rather than the hue.
            const int grain = int(between(-4, 5));
            const auto noisy = [&](int value) { return std::clamp(value + grain, 0, 255); };
            image.setPixel(x, y, qRgb(noisy(qRed(pixel)), noisy(qGreen(pixel)), noisy(qBlue(pixel))));
        }
    }
    return make<CGImage>(image);
}

Ref<CGImage> marked(const UIColor& color, int width, int height) {
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(color.premultipliedPixel());
    QPainter painter(&image);
    // Corner squares take a fifth of the width, 40 for the default 200; the white arrow between
    // them points to the top.
    const int size = width / 5;
    painter.fillRect(0, 0, size, size, Qt::red);
    painter.fillRect(width - size, 0, size, size, Qt::green);
    painter.fillRect(width - size, height - size, size, size, Qt::blue);
    painter.fillRect(0, height - size, size, size, Qt::yellow);
    painter.setPen(QPen(Qt::white, 3));
    painter.drawLine(width / 2, height / 4, width / 2, height * 3 / 4);
    painter.drawLine(width / 2, height / 4, width / 3, height / 3);
    painter.drawLine(width / 2, height / 4, width * 2 / 3, height / 3);
    painter.end();
    return make<CGImage>(image);
}

Ref<CGImage> plain(const UIColor& color, int width, int height) {
    // Unlike the RGB32 pictures above, this format keeps the alpha of the colour.
    QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
    image.fill(color.premultipliedPixel());
    return make<CGImage>(image);
}

QImage painted(const Ref<CIImage>& image) {
    return image ? painted(image, image->extent()) : QImage();
}

QImage painted(const Ref<CIImage>& image, const CGRect& rect) {
    const Ref<CGImage> result = make<CIContext>()->createCGImage(image, rect);
    return result ? result->pixels() : QImage();
}

QImage filtered(const Ref<CGImage>& image, const char* name, std::initializer_list<CIFilter::Parameter> parameters) {
    CIFilter filter(name, parameters);
    const auto input = make<CIImage>(image);
    // Set after the parameters, so the picture replaces an inputImage given among them.
    filter.setValue("inputImage", input);
    const Ref<CIImage> output = filter.outputImage();
    // Rendered over the extent of the input, not of the output, so a filter that spreads past the
    // edges still gives a picture of the original size.
    return output ? painted(output, input->extent()) : QImage();
}

int difference(const QImage& a, const QImage& b) {
    // 256 is more than two channels can differ by, so it fails any limit up to 255. Two null
    // pictures have equal sizes and need the second check.
    if (a.size() != b.size() || a.isNull()) return 256;
    int worst = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x) {
            const QRgb one = a.pixel(x, y), other = b.pixel(x, y);
            // The shifts take blue, green, red and alpha in turn out of the QRgb.
            for (const int shift : {0, 8, 16, 24})
                worst = std::max(worst, std::abs(int(one >> shift & 255) - int(other >> shift & 255)));
        }
    }
    return worst;
}
