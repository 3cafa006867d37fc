#include "platform/layers/PixelSource.h"

#include <algorithm>
#include <cstring>

void ColorSource::read(int, int begin, int end, Pixel* row) const {
    std::fill(row, row + (end - begin), color);
}

void BitmapSource::read(int y, int begin, int end, Pixel* row) const {
    const int first = std::max(begin, bitmap.area.left()), last = std::min(end, bitmap.area.right() + 1);
    if (y < bitmap.area.top() || y > bitmap.area.bottom() || first >= last) {
        std::fill(row, row + (end - begin), Pixel(0));
        return;
    }
    std::fill(row, row + (first - begin), Pixel(0));
    std::memcpy(row + (first - begin), bitmap.at(first, y), std::size_t(last - first) * sizeof(Pixel));
    std::fill(row + (last - begin), row + (end - begin), Pixel(0));
}
