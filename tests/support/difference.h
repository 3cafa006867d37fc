/*
 * Sums up how far the red, green and blue of two images lie apart, pixel by pixel; alpha does not
 * count.
 */
#pragma once

#include <QImage>

#include <cmath>

// The mean difference of the channels, 0…255.
inline double difference(const QImage& one, const QImage& other) {
    // Different sizes count as the greatest difference.
    if (one.size() != other.size()) return 255;
    double sum = 0;
    for (int y = 0; y < one.height(); ++y) {
        for (int x = 0; x < one.width(); ++x) {
            const QRgb a = one.pixel(x, y), b = other.pixel(x, y);
            sum += std::abs(qRed(a) - qRed(b)) + std::abs(qGreen(a) - qGreen(b)) + std::abs(qBlue(a) - qBlue(b));
        }
    }
    return sum / (3.0 * one.width() * one.height());
}
