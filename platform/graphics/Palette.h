#pragma once

#include <QRgb>

#include <vector>

class QImage;

// A picture in at most 256 colours. Number 0 is clear; half transparent pixels become one or the other.
struct IndexedPicture {
    explicit IndexedPicture(const QImage& image);

    std::vector<QRgb> palette;
    std::vector<unsigned char> pixels;
};
