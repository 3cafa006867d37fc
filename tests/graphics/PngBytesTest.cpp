/*
 * Writes pictures as PNG with pngBytes, reads them with Qt's own reader and expects the same
 * pixels again. The pictures are computed, not loaded, and are the same in each run. Formats,
 * sizes and levels are tried in all combinations, and an empty image must give no bytes.
 */
#include "platform/graphics/PngBytes.h"

#include <QColorSpace>
#include <QImage>

#include <gtest/gtest.h>

namespace {

// Colours that run, with something sharp and some noise: every filter has its rows.
QImage picture(QSize size, QImage::Format format) {
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    const bool isOpaque = format != QImage::Format_ARGB32_Premultiplied;
    unsigned noise = 1;
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            // The noise comes from a fixed start and relies on unsigned numbers wrapping around.
            // Its top four bits give a grain of 0 to 15, in ten of every forty rows.
            noise = noise * 1664525 + 1013904223;
            const int grain = y % 40 < 10 ? int(noise >> 28) : 0;
            image.setPixelColor(x, y,
                                QColor(x * 255 / size.width(), y * 200 / size.height() + grain, (x / 7) % 2 * 90,
                                       isOpaque ? 255 : 255 - y * 255 / size.height()));
        }
    }
    return image.convertToFormat(format);
}

TEST(PngBytes, AreReadAsThePictureThatWasWritten) {
    for (const QImage::Format format :
         {QImage::Format_RGB32, QImage::Format_ARGB32_Premultiplied, QImage::Format_Grayscale8}) {
        // The last one is made in several pieces.
        for (const QSize size : {QSize(1, 1), QSize(3, 200), QSize(257, 5), QSize(1500, 1100)}) {
            const QImage written = picture(size, format);
            for (const int level : {1, 2}) {
                const QByteArray bytes = pngBytes(written, level);
                QImage read = QImage::fromData(bytes, "png");
                ASSERT_EQ(read.size(), size);
                EXPECT_EQ(read.hasAlphaChannel(), written.hasAlphaChannel());
                EXPECT_EQ(read.colorSpace(), QColorSpace(QColorSpace::SRgb));
                // The written image was given no colour space and may have another pixel format
                // than the reader chooses, so both are evened out before the comparison.
                read.setColorSpace({});
                EXPECT_TRUE(read.convertToFormat(format) == written) << int(format) << ", " << size.width();
            }
        }
    }
    EXPECT_TRUE(pngBytes(QImage(), 1).isEmpty());
}

} // namespace
