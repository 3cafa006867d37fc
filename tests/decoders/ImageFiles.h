#pragma once

#include <QByteArray>
#include <QColor>
#include <QImage>

#include <vector>

// Files made for the tests, in the formats for which the platform has no writer of its own.
QByteArray writtenByQt(const QImage& image, const char* format);
QByteArray tiffFile(const QImage& image, int orientation = 1);
QByteArray withExifOrientation(QByteArray jpeg, int orientation);
QByteArray pngWithExifOrientation(QByteArray png, int orientation);
// With the number that H.273 gives a coding of high dynamic range, the pixels are values of that.
QByteArray heicFile(const QImage& image, int transfer = 0);
// All pixels in printers' colours that a profile of its own shows as `color`.
QByteArray inkJpeg(const QColor& color);
QByteArray inkTiff(const QColor& color);
QByteArray webpFile(const QImage& image, int orientation = 1);

// A GIF frame whose pixels are colour numbers: 0 clear, 1 red, 2 green, 3 blue.
struct GifFrame {
    int x, y, width, height;
    int disposal;
    std::vector<unsigned char> pixels;
    int hundredths = 10;
};
QByteArray gifFile(int width, int height, const std::vector<GifFrame>& frames);
