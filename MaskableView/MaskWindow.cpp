/*
 * Reduces a part of a mask to a white picture whose opacity is the value of the mask. The
 * constructor fixes part and step and fills everything; update() then averages only what a change
 * touches, so it needs a mask of the same size as the first.
 */
#include "MaskableView/MaskWindow.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

MaskWindow::MaskWindow(const QImage& mask, const QRect& part, double step)
    : part(part & mask.rect())
    , step(std::max(step, 1.0)) {
    // What is left over gets a pixel, too: 10 pixels at a step of 3 make 4.
    const auto count = [&](int length) { return int(std::ceil(length / this->step)); };
    pixels = QImage(count(this->part.width()), count(this->part.height()), QImage::Format_ARGB32_Premultiplied);
    update(mask, part);
}

QRectF MaskWindow::place() const {
    return {double(part.left()), double(part.top()), pixels.width() * step, pixels.height() * step};
}

// Each pixel is the average of those for which it stands.
void MaskWindow::update(const QImage& mask, const QRect& changed) {
    const QRect area = changed.translated(-part.topLeft()) & QRect(QPoint(), part.size());
    if (area.isEmpty() || pixels.isNull()) return;
    const auto first = [&](int place) { return int(place / step); };
    // One more on the right, because begin() rounds down: at a step of 2.5, pixel 2 of the mask
    // gives int(2 / 2.5) = 0 but belongs to pixel 1, which begins at 2.
    const int left = first(area.left()), right = std::min(first(area.right() + 1), pixels.width() - 1);
    const int top = first(area.top()), bottom = std::min(first(area.bottom() + 1), pixels.height() - 1);
    // Where the pixels begin that the next one of the picture stands for.
    const auto edge = [&](int pixel, int length) { return std::min(begin(pixel), length); };
    const int source = begin(left), count = edge(right + 1, part.width()) - source;
    // The lines are summed up column by column first, then the columns for each pixel.
    std::vector<std::uint32_t> sums(std::size_t(std::max(count, 0)));
    for (int y = top; y <= bottom; ++y) {
        std::ranges::fill(sums, 0);
        // At least one line, so that the size is not 0 in the division.
        const int firstLine = begin(y), lastLine = std::max(edge(y + 1, part.height()), firstLine + 1);
        for (int line = firstLine; line < lastLine; ++line) {
            const uchar* values = mask.constScanLine(part.top() + line) + part.left() + source;
            for (std::size_t x = 0; x < sums.size(); ++x)
                sums[x] += values[x];
        }
        auto* target = reinterpret_cast<std::uint32_t*>(pixels.scanLine(y));
        for (int x = left; x <= right; ++x) {
            const int from = begin(x) - source, until = std::max(edge(x + 1, part.width()) - source, from + 1);
            std::uint32_t sum = 0;
            for (int column = from; column < until; ++column)
                sum += sums[std::size_t(column)];
            const auto size = std::uint32_t((until - from) * (lastLine - firstLine));
            // Rounded to the nearest, then set in all four bytes, which is white of that opacity
            // when premultiplied.
            target[x] = (sum + size / 2) / size * 0x01010101U;
        }
    }
}
