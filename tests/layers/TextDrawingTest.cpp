/*
 * Paints a word in a two-coloured pattern on a layer, at scale 1 and 3, and counts pixels to see
 * where the colours meet and how sharp the letters are. Only pure red and pure blue count as
 * solid; whatever is neither these nor white is taken for an edge.
 */
#include "platform/layers/TextDrawing.h"

#include "platform/graphics/UIImage.h"
#include "tests/layers/Pictures.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Letters are painted at the density of the target, and their pattern begins where the layer begins.
TEST(TextDrawing, TextOnALayer) {
    QImage tile(200, 1, QImage::Format_RGB32);
    for (int x = 0; x < tile.width(); ++x)
        tile.setPixel(x, 0, x < 100 ? qRgb(255, 0, 0) : qRgb(0, 0, 255));
    const NSAttributedString text(u"MMMMM"_s,
                                  {.font = UIFont::system(40, UIFont::Weight::black),
                                   .foregroundColor = UIColor::pattern(make<UIImage>(make<CGImage>(tile)))});
    const auto page = box({0, 0, 240, 60}, UIColor::white());
    // The label starts at 20 and the tile turns blue after 100, so the colours meet at 120 on the
    // page, which is pixel 360 at scale 3.
    const auto label = box({20, 0, 220, 60});
    label->setDrawing(std::make_shared<TextDrawing>(TextLayout(text), CGPoint{0, 5}));
    page->addSublayer(label);

    for (const int scale : {1, 3}) {
        const QImage image = keep(scale == 1 ? "text-layer-1x" : "text-layer-3x", drawn(*page, scale));
        int red = 0, blue = 0, soft = 0;
        for (int y = 0; y < image.height(); ++y) {
            for (int x = 0; x < image.width(); ++x) {
                const QColor color = image.pixelColor(x, y);
                const bool isRed = color == QColor(255, 0, 0), isBlue = color == QColor(0, 0, 255);
                red += isRed, blue += isBlue;
                soft += !isRed && !isBlue && color != QColor(Qt::white);
                ASSERT_FALSE(isRed && x > 120 * scale) << x;
                ASSERT_FALSE(isBlue && x < 120 * scale - 1) << x;
            }
        }
        // Areas grow with the square of the scale, outlines only with the scale: at 3 the solid
        // colours must pass 9000 each, while soft pixels must stay below 4500. Letters painted
        // small and stretched would blur more.
        EXPECT_GT(red, 1000 * scale * scale);
        EXPECT_GT(blue, 1000 * scale * scale);
        // Edges stay one pixel wide.
        EXPECT_LT(soft, 1500 * scale);
    }
}
