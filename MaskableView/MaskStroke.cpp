/*
 * Paints a stroke in two steps. cover() adds each dab to the coverage, a 16-bit amount for each
 * pixel; paint() then works out the result from that and from the mask as it was before the
 * stroke. As paint() never reads its own result, painting an area twice changes nothing. add()
 * runs both and gives back the area to be shown anew.
 */
#include "MaskableView/MaskStroke.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <new>

namespace {

constexpr float full = 65535;

// How a dab fades from its middle: it is 0 at `reach`, and grows by `slope` with each pixel inwards.
struct Profile {
    float reach, slope, strength;
};

// There is one version for AVX2 and one for other processors, picked when the program runs. `x`
// leads from the middle of the dab to that of the first pixel.
[[gnu::target_clones("avx2", "default")]] void coverRow(std::uint16_t* row, int count, float x, float squaredY,
                                                        Profile dab) {
    for (int i = 0; i < count; ++i) {
        const float across = x + float(i), distance = std::sqrt(across * across + squaredY);
        const float part = std::min(std::max((dab.reach - distance) * dab.slope, 0.0F), 1.0F) * dab.strength;
        // Takes a share of what is still open, so with a strength of at most 1 it never passes
        // full. Two dabs of one half give 32768, then 49152.
        row[i] = std::uint16_t(float(row[i]) + (full - float(row[i])) * part + 0.5F);
    }
}

// Towards 0 or 255, by as much as the pixel is covered.
[[gnu::target_clones("avx2", "default")]] void paintRow(std::uint8_t* row, const std::uint8_t* before,
                                                        const std::uint16_t* coverage, const float* weights, int count,
                                                        float target) {
    for (int i = 0; i < count; ++i) {
        const float old = before[i], part = float(coverage[i]) / full * weights[i];
        // A coverage of 49152 takes 255 down to 64 when erasing.
        row[i] = std::uint8_t(old + (target - old) * part + 0.5F);
    }
}

// How much of the brush counts along a row of the mask.
void readWeights(const StrokeGuide& guide, QSize mask, int y, int begin, std::vector<float>& weights) {
    const QImage& map = guide.map;
    const auto between = [](double place, int length) { return std::clamp(place, 0.0, double(length - 1)); };
    const double perX = double(map.width()) / mask.width(), perY = double(map.height()) / mask.height();
    const double down = between((y + 0.5) * perY - 0.5, map.height());
    const int line = int(down);
    const uchar* upper = map.constScanLine(line);
    const uchar* lower = map.constScanLine(std::min(line + 1, map.height() - 1));
    const auto low = float(down - line), floor = float(guide.floor);
    for (std::size_t i = 0; i < weights.size(); ++i) {
        const double across = between((begin + double(i) + 0.5) * perX - 0.5, map.width());
        const int left = int(across), right = std::min(left + 1, map.width() - 1);
        const auto nearRight = float(across - left);
        const float above = float(upper[left]) + float(upper[right] - upper[left]) * nearRight;
        const float below = float(lower[left]) + float(lower[right] - lower[left]) * nearRight;
        const float white = (above + (below - above) * low) / 255;
        // A floor of 0.18 and a white of 0.5 give 0.59.
        weights[i] = floor + (1 - floor) * (guide.isInverted ? 1 - white : white);
    }
}

} // namespace

MaskStroke::MaskStroke(const QImage& mask, MaskBrush brush)
    : brush(std::move(brush))
    , before(mask)
    , painted(mask)
    , coverage(static_cast<std::uint16_t*>(std::calloc(std::size_t(mask.width()) * std::size_t(mask.height()), 2))) {
    if (!coverage) throw std::bad_alloc();
}

QRect MaskStroke::around(CGPoint dab) const {
    // One more pixel, since a hard edge reaches half a pixel beyond the radius.
    const double reach = brush.radius + 1;
    return QRectF(dab.x - reach, dab.y - reach, 2 * reach, 2 * reach).toAlignedRect() & before.rect();
}

QRect MaskStroke::add(const std::vector<CGPoint>& dabs) {
    QRect changed;
    for (const CGPoint dab : dabs) {
        const QRect area = around(dab);
        cover(dab, area);
        changed |= area;
    }
    // Once for all dabs, as they overlap. Pixels in this area that no dab has touched have no
    // coverage and stay as they were.
    if (!changed.isEmpty()) paint(changed);
    return changed;
}

void MaskStroke::cover(CGPoint dab, const QRect& area) {
    const auto radius = float(brush.radius), strength = float(brush.strength);
    // With radius 10 and full strength a hard dab is whole up to 9.5, half at 10 and gone at 10.5;
    // a soft one falls evenly from the middle to 0 at 10.
    const Profile profile = brush.isHard ? Profile{radius + 0.5F, 1, strength} : Profile{radius, 1 / radius, strength};
    for (int y = area.top(); y <= area.bottom(); ++y) {
        const double down = y + 0.5 - dab.y;
        // The coverage has no padding between its rows, as the lines of a QImage may have, so the
        // width is the step.
        coverRow(coverage.get() + std::size_t(y) * std::size_t(before.width()) + area.left(), area.width(),
                 float(area.left() + 0.5 - dab.x), float(down * down), profile);
    }
}

void MaskStroke::paint(const QRect& area) {
    std::vector<float> weights(std::size_t(area.width()), 1.0F);
    const float target = brush.action == DrawingAction::erase ? 0 : 255;
    for (int y = area.top(); y <= area.bottom(); ++y) {
        if (brush.guide) readWeights(*brush.guide, before.size(), y, area.left(), weights);
        paintRow(painted.scanLine(y) + area.left(), before.constScanLine(y) + area.left(),
                 coverage.get() + std::size_t(y) * std::size_t(before.width()) + area.left(), weights.data(),
                 area.width(), target);
    }
}
