/*
 * Breaks a picture up into grains of its own pixels and draws them, moved and faded, into the
 * texture of a layer. The constructor fits picture and frame to each other. setPhase() stores the
 * moment and asks for an update; update() then works out the grains in a buffer and hands it on to
 * paint(), which fills one part of the texture. Where a grain is follows from its chance and the
 * phase alone, not from the frame before, so phases may come in any order.
 */
#include "DustEffect/DustCloud.h"

#include "MetalEngine/MetalEngineSubjectContext.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

// A grain is so many pixels wide. There is one for each point of the frame.
constexpr int size = 2;
// How far grains drift from where they were, in grains.
constexpr int rightwards = 115, upwards = 101, downwards = 13;

// Four numbers of chance, and what has become of the grain by now: how far it is, in pixels, and how much is left.
struct Grain {
    std::uint8_t delay, life, across, down;
    std::int16_t x, y;
    std::uint8_t alpha;
};

// Mixes the index, so that neighbouring grains get unlike bytes, and the same index gets the same
// ones each time.
void begin(Grain& grain, std::uint32_t number) {
    number = (number ^ number >> 16) * 0x7feb352d;
    number = (number ^ number >> 15) * 0x846ca68b;
    number ^= number >> 16;
    grain = {std::uint8_t(number),
             std::uint8_t(number >> 8),
             std::uint8_t(number >> 16),
             std::uint8_t(number >> 24),
             0,
             0,
             255};
}

// Grains come loose from left to right, the last at 0.9 + 0.3 = 1.2, and live 1.1 to 2.7, so all
// are gone by 3.9, before lastPhase. The limits of drifting follow from this: 42 * 2.7 = 113.4 to
// the right, 18 * 2.7 + 7 * 2.7 * 2.7 = 99.6 upwards, and 11.6 downwards at an age of 1.3. These
// numbers have to change together.
void move(Grain& grain, float column, float phase) {
    const auto part = [](std::uint8_t chance) { return float(chance) / 255; };
    const float start = column * 0.9F + part(grain.delay) * 0.3F, life = 1.1F + part(grain.life) * 1.6F;
    const float age = std::max(phase - start, 0.0F), left = std::max(1 - age / life, 0.0F);
    grain.x = std::int16_t(age * (14 + part(grain.across) * 28) * size + 0.5F);
    // This can be negative, and a cast alone would round towards 0.
    grain.y = std::int16_t(std::floor((age * (part(grain.down) * 36 - 18) - age * age * 7) * size + 0.5F));
    grain.alpha = std::uint8_t(left * left * (3 - 2 * left) * 255);
}

void put(Pixel& below, Pixel above) {
    below = above + scaled(below, 255 - (above >> 24));
}

// Those grains of the picture that are in this part of the texture by now.
void paint(const QImage& picture, const Grain* grains, QPoint origin, const MTLCanvas& canvas) {
    const int columns = picture.width() / size, rows = picture.height() / size;
    const int top = canvas.area.top() - origin.y(), bottom = canvas.area.bottom() - origin.y();
    // A grain in this part may have come from up to 13 rows above it or 101 below it.
    const int firstRow = std::max(top / size - downwards - 1, 0),
              lastRow = std::min(bottom / size + upwards + 1, rows - 1);
    for (int row = firstRow; row <= lastRow; ++row) {
        const Grain* grain = grains + std::ptrdiff_t(row) * columns;
        for (int column = 0; column < columns; ++column, ++grain) {
            const int y = row * size + grain->y;
            if (grain->alpha == 0 || y > bottom || y + size <= top) continue;
            const int x = origin.x() + column * size + grain->x;
            // A grain across the border of two parts is drawn by both, each taking the lines that
            // are its own.
            for (int line = std::max(top - y, 0); line < size && y + line <= bottom; ++line) {
                const auto* from =
                    reinterpret_cast<const Pixel*>(picture.constScanLine(row * size + line)) + column * size;
                Pixel* to = canvas.texture.at(x, origin.y() + y + line);
                put(to[0], scaled(from[0], grain->alpha));
                put(to[1], scaled(from[1], grain->alpha));
            }
        }
    }
}

} // namespace

DustCloud::DustCloud(const QImage& image, const CGRect& frame)
    : picture(image.convertToFormat(QImage::Format_ARGB32_Premultiplied)
                  .scaled(int(frame.width()) * size, int(frame.height()) * size, Qt::IgnoreAspectRatio,
                          Qt::SmoothTransformation)) {
    // Points for each grain, a bit more than 1 if the frame has a fraction: 100.5 / 100 = 1.005.
    // The frame must be at least one point wide and high.
    const double across = frame.width() / int(frame.width()), down = frame.height() / int(frame.height());
    setFrame(frame.inset({-upwards * down, 0, -downwards * down, -rightwards * across}));
}

void DustCloud::setPhase(double phase) {
    now = phase;
    MetalEngine::shared().setNeedsUpdate(this);
}

void DustCloud::update(MetalEngineSubjectContext& context) {
    const int columns = picture.width() / size, count = columns * (picture.height() / size);
    const bool isNew = !grains;
    if (isNew) grains = MTLBuffer::withLength(std::size_t(count) * sizeof(Grain));
    if (!grains) return;
    const auto moved = context.compute([=, grains = grains, phase = float(now)](MTLCommandBuffer& commands) {
        commands.compute(count, [=](int first, int end) {
            auto* grain = grains->contents<Grain>();
            for (int i = first; i < end; ++i) {
                // Chance is drawn once; later updates only move the grains.
                if (isNew) begin(grain[i], std::uint32_t(i));
                move(grain[i], float(i % columns) / float(columns), phase);
            }
        });
        return grains;
    });
    // The picture with room for drifting, in the same grains by which the constructor widened the
    // frame.
    const RenderLayerSpec format{picture.width() + rightwards * size, picture.height() + (upwards + downwards) * size};
    context.renderToLayer(
        format, this,
        [picture = picture](const MTLCanvas& canvas, const QRect& place, const Ref<MTLBuffer>& grains) {
            paint(picture, grains->contents<Grain>(), place.topLeft() + QPoint(0, upwards * size), canvas);
        },
        moved);
}
