/*
 * Checks how drawings made of strokes are measured, painted and stored. The helpers line and wave
 * build strokes from points with a place and a width; a PKDrawing made of them is turned into an
 * image, and single pixels are compared with what the widths promise. The coding tests send
 * drawings through JSON and also feed in content that cannot be read as a drawing, which has to
 * come out again unchanged.
 */
#include "platform/graphics/PKDrawing.h"

#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/KeptPictures.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <numbers>

namespace {

PKStroke line(const PKInk& ink, CGPoint from, CGPoint to, double width) {
    return {ink, {{from, width}, {to, width}}};
}

// As a mouse sees it: few places, far apart.
PKStroke wave(const PKInk& ink, double top) {
    PKStroke stroke{ink, {}};
    // Makes 25 points from x = 20 to 308. Eight steps are one full wave, so there are three, while
    // the width grows from 3 to 19.8.
    for (int i = 0; i <= 24; ++i)
        stroke.points.push_back({{20.0 + 12 * i, top + 25 * std::sin(i * std::numbers::pi / 4)}, 3.0 + i * 0.7});
    return stroke;
}

} // namespace

TEST(Drawings, fillTheirBounds) {
    EXPECT_EQ(PKDrawing().bounds(), CGRect());
    // An empty drawing has bounds without size, and for these there is no image.
    EXPECT_FALSE(PKDrawing().image(PKDrawing().bounds(), 2));

    const PKDrawing drawing({line({PKInkType::pen, UIColor(1, 0, 0)}, {10, 10}, {50, 10}, 6)});
    const CGRect bounds = drawing.bounds();
    // Half the width, 3, lies around the ends on each side: x from 7 to 53 and y from 7 to 13. The
    // next check allows the bounds at most 2 more in width.
    EXPECT_TRUE(bounds.contains(CGRect(7, 7, 46, 6)));
    EXPECT_LE(bounds.width(), 48);
    const auto image = drawing.image(bounds, 3);
    EXPECT_EQ(image->size(), bounds.size);
    const QImage pixels = image->cgImage()->pixels();
    // Turns a place in the drawing into a pixel of the image, which begins at the corner of the
    // bounds and has 3 pixels to a unit.
    const auto at = [&](double x, double y) {
        return pixels.pixelColor(int((x - bounds.minX()) * 3), int((y - bounds.minY()) * 3));
    };
    EXPECT_EQ(at(30, 10), QColor(Qt::red));
    EXPECT_EQ(at(8, 10), QColor(Qt::red)) << "ends are round";
    // This corner is about 4 away from the end at (10, 10), more than the radius of 3, so a round
    // end leaves it clear.
    EXPECT_EQ(at(7.2, 7.2).alpha(), 0);
    // Near the upper and lower edge the ink must be fading, or the bounds would cut it off. The
    // 0.34, a little more than one pixel, keeps the lower sample inside the image.
    for (const double edge : {bounds.minY(), bounds.maxY() - 0.34})
        EXPECT_LT(at(30, edge).alpha(), 128);
}

TEST(Drawings, strokesCoverThemselvesOnce) {
    const PKInk marker{PKInkType::marker, UIColor(0, 0, 1)};
    const PKStroke there = line(marker, {10, 10}, {50, 10}, 10);
    // Goes to the end and back over the same way. Within one stroke the see-through ink counts
    // once; only a second stroke makes it denser.
    PKStroke andBack = there;
    andBack.points.push_back(there.points.front());
    const auto alpha = [](const std::vector<PKStroke>& strokes) {
        return PKDrawing(strokes).image({0, 0, 60, 20}, 1)->cgImage()->pixels().pixelColor(30, 10).alpha();
    };
    EXPECT_EQ(alpha({andBack}), alpha({there}));
    EXPECT_GT(alpha({there, there}), alpha({there}));
}

TEST(Drawings, comeBackFromTheirStoredForm) {
    const PKDrawing drawing({wave({PKInkType::pencil, UIColor(0.1, 0.2, 0.3, 0.4)}, 50), {}});
    const auto again = decodeJSON<std::vector<PKDrawing>>(encodeJSON(std::vector{drawing, PKDrawing()}));
    ASSERT_EQ(again.front().strokes().size(), 2u);
    EXPECT_EQ(again.front().strokes()[0].ink, drawing.strokes()[0].ink);
    // Places come back only nearly the same, so they are compared with a tolerance, while the ink
    // has to be equal.
    EXPECT_NEAR(again.front().strokes()[0].points[7].location.y, drawing.strokes()[0].points[7].location.y, 1e-4);
    EXPECT_EQ(again.back(), PKDrawing());
}

TEST(Drawings, ofOthersAreKeptAsTheyAre) {
    const QByteArray ours = encodeJSON(std::vector{PKDrawing({line({}, {1, 2}, {3, 4}, 5)})});
    // Takes off the closing quote and bracket with ten characters before them and puts the two
    // marks back: the JSON is still whole, but the drawing in it is not.
    const QByteArray cutOff = ours.chopped(12) + "\"]";
    for (const QByteArray& stored : {QByteArray(R"(["d3Jk8AEACAASEAAAAAAAAA=="])"), QByteArray(R"(["§$%"])"),
                                     QByteArray(R"([{"strokes":[1,2.5]}])"), QByteArray("[17]"), cutOff}) {
        const auto read = decodeJSON<std::vector<PKDrawing>>(stored);
        // What cannot be read acts like an empty drawing instead of throwing, and still writes out
        // exactly what was stored, so that saving loses nothing.
        EXPECT_TRUE(read.front().strokes().empty());
        EXPECT_EQ(read.front().bounds(), CGRect());
        EXPECT_EQ(encodeJSON(std::vector{read.front()}), stored);
    }
}

TEST(Drawings, sheet) {
    // The last stroke has a single point and so no length, only its width of 12.
    const PKDrawing drawing({
        wave({PKInkType::pen, UIColor(0.1, 0.1, 0.15)}, 50),
        wave({PKInkType::marker, UIColor(1, 0.8, 0)}, 70),
        wave({PKInkType::pencil, UIColor(0.2, 0.2, 0.3)}, 120),
        line({PKInkType::marker, UIColor(0, 0.6, 1)}, {40, 20}, {280, 140}, 16),
        line({PKInkType::pen, UIColor(0.9, 0.1, 0.2)}, {20, 160}, {320, 158}, 1),
        {{PKInkType::pen, UIColor(0, 0.5, 0.2)}, {{{20, 20}, 12}}},
    });
    const CGRect all(0, 0, 340, 180);
    QImage paper(1020, 540, QImage::Format_RGB32);
    paper.fill(Qt::white);
    // The painter is a temporary and ends with this statement, so the paper is finished before it
    // is kept.
    QPainter(&paper).drawImage(0, 0, drawing.image(all, 3)->cgImage()->pixels());
    keep("drawing", paper);
}
