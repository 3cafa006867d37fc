/*
 * Paints strokes into small grey masks and compares single pixels with values that can be worked
 * out by hand, where 255 is fully kept and 0 is erased. The stroke tests feed points to a
 * MaskStroke and read its mask back, once dab by dab and once as a whole way. The window test
 * changes part of a mask and expects the updated picture to equal one built afresh. The last test
 * checks how strongly pixels of different colours answer to the colour of a brush.
 */
#include "MaskableView/MaskStroke.h"

#include "MaskableView/MaskWindow.h"
#include "MaskableView/colorWeights.h"
#include "platform/graphics/UIColor.h"

#include <gtest/gtest.h>

namespace {

QImage plain(int value, QSize size = {200, 100}) {
    QImage mask(size, QImage::Format_Grayscale8);
    mask.fill(value);
    return mask;
}

// Reads one byte per pixel, so it suits 8-bit grey images and not the 32-bit pictures used further
// down.
int at(const QImage& mask, int x, int y) {
    return mask.constScanLine(y)[x];
}

} // namespace

TEST(MaskStroke, ErasesAndRestoresByItsStrength) {
    struct Case {
        const char* name;
        MaskBrush brush;
        // The value the mask is filled with, then what is expected at the centre of the dab and 10
        // pixels beside it, which is half the radius of 20.
        int before, middle, halfway;
    };
    // A map that is white in its first x columns and black in the rest: left(200) is white
    // throughout, left(0) black throughout.
    const auto left = [](int x) {
        QImage map = plain(0);
        for (int y = 0; y < map.height(); ++y)
            std::fill_n(map.scanLine(y), x, uchar(255));
        return map;
    };
    using enum DrawingAction;
    // The guide's 0.18 is the share of the full effect that is left where it holds the brush back.
    // Erasing there keeps 255 × 0.82 = 209, and restoring from 0 reaches 255 × 0.18 = 46. The flag
    // at the end of the guide says which side is held back: white if true, black if false.
    const Case cases[] = {
        {"hard erases all", {erase, 20, 1, true, {}}, 255, 0, 0},
        {"hard at half its strength", {erase, 20, 0.5, true, {}}, 255, 128, 128},
        {"hard restores all", {draw, 20, 1, true, {}}, 40, 255, 255},
        {"soft fades to its edge", {erase, 20, 1, false, {}}, 255, 0, 128},
        {"held back by a white map", {erase, 20, 1, true, StrokeGuide{left(200), 0.18, true}}, 255, 209, 209},
        {"free on a black one", {erase, 20, 1, true, StrokeGuide{left(0), 0.18, true}}, 255, 0, 0},
        {"the other way round", {draw, 20, 1, true, StrokeGuide{left(0), 0.18, false}}, 0, 46, 46},
    };
    for (const Case& each : cases) {
        MaskStroke stroke(plain(each.before), each.brush);
        const QRect changed = stroke.add({{100.5, 50.5}});
        EXPECT_NEAR(at(stroke.mask(), 100, 50), each.middle, 2) << each.name;
        EXPECT_NEAR(at(stroke.mask(), 110, 50), each.halfway, 4) << each.name;
        // 25 pixels from the centre is beyond the radius of 20, so nothing may have changed there.
        EXPECT_EQ(at(stroke.mask(), 125, 50), each.before) << each.name;
        // The reported area may be larger than the dab but must stay inside the mask. It has to
        // cover at least pixels 81 to 118 each way, nearly the full width of the dab.
        EXPECT_TRUE(QRect(0, 0, 200, 100).contains(changed) && changed.contains(QRect(81, 31, 38, 38))) << each.name;
    }
}

TEST(MaskStroke, IsTheSameInOneStepOrMany) {
    const MaskBrush brush{DrawingAction::erase, 15, 0.3, false, StrokeGuide{plain(255), 0.18, true}};
    MaskStroke atOnce(plain(255), brush), inSteps(plain(255), brush);
    std::vector<CGPoint> way;
    for (int i = 0; i < 30; ++i) {
        // The points lie 5 pixels apart, much closer than the radius of 15, so neighbouring dabs
        // overlap and a pixel is hit many times.
        way.push_back({20.0 + 5 * i, 40});
        inSteps.add({way.back()});
    }
    atOnce.add(way);
    EXPECT_EQ(atOnce.mask(), inSteps.mask());
    // The whole stroke takes no more of the subject than the guide lets it.
    EXPECT_GE(at(atOnce.mask(), 90, 40), int(255 * (1 - 0.18)));
}

TEST(MaskWindow, AveragesWhatItMakesSmallerAndFollowsChanges) {
    QImage mask = plain(0, {301, 203});
    for (int y = 0; y < mask.height(); ++y)
        for (int x = 0; x < mask.width(); ++x)
            mask.scanLine(y)[x] = uchar(x < 150 ? 255 : 100);
    for (const double step : {1.0, 1.7, 3.85}) {
        MaskWindow window(mask, {40, 20, 230, 150}, step);
        QImage changed = mask;
        // Clears columns 101 to 177 in rows 60 to 89, which is just the rectangle handed to
        // update(). With steps such as 1.7 its edges fall inside cells of the window, and those
        // have to be averaged anew as well.
        for (int y = 60; y < 90; ++y)
            std::fill_n(changed.scanLine(y) + 101, 77, uchar(0));
        window.update(changed, {101, 60, 77, 30});
        EXPECT_EQ(window.picture(), MaskWindow(changed, {40, 20, 230, 150}, step).picture()) << step;
        EXPECT_EQ(window.picture().pixel(2, 2), 0xFFFFFFFF) << step;
        // Dividing by the step turns distances in the mask into pixels of the window: 80 and 55
        // from the corner at 40, 20 is mask pixel 120, 75, inside the cleared part. In the same
        // way 200 leads to column 240, where the mask holds 100.
        EXPECT_EQ(qAlpha(window.picture().pixel(int(80 / step), int(55 / step))), 0) << step;
        EXPECT_EQ(qAlpha(window.picture().pixel(int(200 / step), 2)), 100) << step;
        EXPECT_NEAR(window.place().width(), 230, step) << step;
    }
}

TEST(ColorWeights, TellWhatHasTheColourOfTheBrush) {
    QImage picture(4, 1, QImage::Format_RGB32);
    // The brush's own red, a blue, the same red at half its brightness, and black.
    const QRgb colors[] = {qRgb(220, 30, 20), qRgb(20, 60, 220), qRgb(110, 15, 10), qRgb(0, 0, 0)};
    for (int x = 0; x < 4; ++x)
        picture.setPixel(x, 0, colors[x]);
    const UIColor red(220 / 255.0, 30 / 255.0, 20 / 255.0);
    const QImage choosy = colorWeights(picture, red, 0.05), easy = colorWeights(picture, red, 1);
    EXPECT_EQ(at(choosy, 0, 0), 255);
    EXPECT_EQ(at(choosy, 1, 0), 0);
    EXPECT_LT(at(easy, 1, 0), 40);
    // The strongest channel falls from 220 to 110, a difference of 110. That gives (1 - 110 / 255)
    // to the power of 1.2, about 0.51.
    EXPECT_NEAR(at(easy, 2, 0) / 255.0, std::pow(1 - 110 / 255.0, 1.2), 0.02) << "darker by this much";
    EXPECT_EQ(at(easy, 3, 0), 0);
    const QImage dark = colorWeights(picture, UIColor::black(), 0.05);
    EXPECT_EQ(at(dark, 3, 0), 255);
    EXPECT_LT(at(dark, 0, 0), 5);
}
