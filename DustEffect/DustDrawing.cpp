/*
 * Paints the dust of one moment with a QPainter and keeps nothing between calls. paint() goes
 * through the grains row by row, draws their chance from their index, works out place and opacity
 * from the phase and lays their pixels into an image with a margin. bounds() widens the frame by
 * the same margin, counted in points, so that the image falls on it without a shift. The picture
 * must hold 32-bit premultiplied pixels, since they are read as they are.
 */
#include "DustEffect/DustDrawing.h"

#include "platform/graphics/Pixel.h"

#include <QPainter>

#include <cmath>

namespace {

// Four numbers 0…1 for each grain, always the same.
struct Chance {
    explicit Chance(std::uint32_t number) {
        number = (number ^ number >> 16) * 0x7feb352d;
        number = (number ^ number >> 15) * 0x846ca68b;
        number ^= number >> 16;
        delay = part(number);
        life = part(number >> 8);
        across = part(number >> 16);
        down = part(number >> 24);
    }

    float delay, life, across, down;

private:
    static float part(std::uint32_t number) { return float(number & 255) / 255; }
};

// Where a grain is by now, in grains, and how much of it.
struct Grain {
    Grain(const Chance& chance, float column, float phase) {
        const float start = column * 0.9F + chance.delay * 0.3F, life = 1.1F + chance.life * 1.6F;
        const float age = phase - start;
        // Not loose yet: the grain stays whole and in its place, as the members are set below.
        if (age <= 0) return;
        x = age * (14 + chance.across * 28);
        y = age * (chance.down * 36 - 18) - age * age * 7;
        const float left = std::max(1 - age / life, 0.0F);
        alpha = Pixel(left * left * (3 - 2 * left) * 255);
    }

    float x = 0, y = 0;
    Pixel alpha = 255;
};

void put(Pixel& below, Pixel above) {
    below = above + scaled(below, 255 - (above >> 24));
}

} // namespace

DustDrawing::DustDrawing(QImage picture, const CGRect& frame, double phase)
    : picture(std::move(picture))
    , frame(frame)
    , phase(phase) {}

int DustDrawing::reach() const {
    // Up to an age of 2.7 no grain rises or falls further than the 42 for each unit of age that it
    // may go to the right, so one margin does for all sides. At phase 1 it is 43, at phase 4 it is
    // 115.
    constexpr double longestLife = 2.7, fastest = 42;
    return int(std::ceil(std::min(phase, longestLife) * fastest)) + 1;
}

CGRect DustDrawing::bounds() const {
    const double columns = picture.width() / double(grain), rows = picture.height() / double(grain);
    // With 200 pixels in a frame of 100 points a grain is one point wide, and phase 1 adds 43
    // points on each side.
    return frame.insetBy(-reach() * frame.width() / columns, -reach() * frame.height() / rows);
}

void DustDrawing::paint(QPainter& painter) const {
    const int columns = picture.width() / grain, rows = picture.height() / grain, margin = reach() * grain;
    QImage dust(picture.width() + 2 * margin, picture.height() + 2 * margin, QImage::Format_ARGB32_Premultiplied);
    dust.fill(0);
    const qsizetype width = dust.bytesPerLine() / qsizetype(sizeof(Pixel));
    auto* target = reinterpret_cast<Pixel*>(dust.bits());
    for (int row = 0; row < rows; ++row) {
        const auto* upper = reinterpret_cast<const Pixel*>(picture.constScanLine(row * grain));
        const auto* lower = reinterpret_cast<const Pixel*>(picture.constScanLine(row * grain + 1));
        for (int column = 0; column < columns; ++column) {
            const Grain now(Chance(std::uint32_t(row * columns + column)), float(column) / float(columns),
                            float(phase));
            // A grain past its life may be beyond the margin, so it has to be left out before
            // anything is written at its place.
            if (now.alpha == 0) continue;
            const int x = margin + column * grain + int(std::lround(now.x * grain));
            const int y = margin + row * grain + int(std::lround(now.y * grain));
            Pixel* place = target + y * width + x;
            const Pixel* from[] = {upper + column * grain, lower + column * grain};
            for (int line = 0; line < grain; ++line) {
                put(place[line * width], scaled(from[line][0], now.alpha));
                put(place[line * width + 1], scaled(from[line][1], now.alpha));
            }
        }
    }
    const CGRect place = bounds();
    painter.drawImage(QRectF(place.minX(), place.minY(), place.width(), place.height()), dust);
}
