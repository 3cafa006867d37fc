/*
 * Paints made-up photos with QPainter, runs subjectMask on them and compares the mask with the
 * shape that was painted. The tests get their photo from painted(), and the shape they expect is
 * written down a second time as a path, a polygon or a formula that overlap() asks point by point.
 * A score near 1 therefore needs both a full subject and a clean ground. Two tests go on to cutOut
 * and look at the colours that are left, one of them with a mask made by hand. The last test wants
 * no mask at all. Random scenes use fixed seeds, so a score can be repeated.
 */
#include "platform/vision/SubjectMask.h"

#include "platform/graphics/CGImage.h"

#include <QPainter>
#include <QPainterPath>

#include <gtest/gtest.h>

#include <numbers>
#include <random>

namespace {

// The canvas is 900 by 600 in each test that calls this, and loops and coordinates below count on
// that size. Whatever the callback leaves unpainted keeps the fill colour, which then serves as
// the ground.
QImage painted(const std::function<void(QPainter&)>& paint) {
    QImage image(900, 600, QImage::Format_RGB32);
    image.fill(QColor(70, 110, 90));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    paint(painter);
    return image;
}

// The common area by the joint area.
double overlap(const Ref<CGImage>& mask, const std::function<bool(int x, int y)>& isThere) {
    // Missing and surplus points both lower the score. With 100 points wanted, finding 90 of them
    // gives 90/100 = .9, while finding all 100 and 20 more gives 100/120 = .83.
    int common = 0, joint = 0;
    for (int y = 0; y < mask->height(); ++y) {
        for (int x = 0; x < mask->width(); ++x) {
            // Reads one byte per point, so the mask has to be 8-bit gray. Values of 128 and more
            // count as found, which cuts a soft rim at its middle.
            const bool wanted = isThere(x, y), found = mask->pixels().constScanLine(y)[x] > 127;
            common += wanted && found;
            joint += wanted || found;
        }
    }
    // With nothing wanted and nothing found this is 0/0, which is not a number, and an EXPECT_GT
    // on it fails.
    return double(common) / joint;
}

} // namespace

TEST(SubjectMask, FindsADiscAndItsOwnColours) {
    const QImage photo = painted([](QPainter& painter) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(200, 40, 30));
        painter.drawEllipse(QPoint(430, 310), 170, 170);
    });
    const auto image = make<CGImage>(photo);
    const auto mask = subjectMask(image);
    ASSERT_TRUE(mask);
    EXPECT_TRUE(mask->isGray());
    EXPECT_EQ(mask->width(), 900);
    EXPECT_EQ(mask->height(), 600);
    EXPECT_GT(overlap(mask, [](int x, int y) { return std::hypot(x - 430, y - 310) < 170; }), .95);

    // This format keeps colour apart from alpha, so a half transparent rim point can be judged by
    // its colour alone.
    const QImage alone = cutOut(image, mask)->pixels().convertToFormat(QImage::Format_ARGB32);
    // The disc has a green of 40 and the ground one of 110. A rim point that is half ground would
    // have 75, so the limit of 60 lets through a share of about 29 %. Points with an alpha of 60
    // or less are left out, as they hardly show.
    int greenest = 0;
    for (int y = 0; y < 600; ++y)
        for (int x = 0; x < 900; ++x)
            if (const QRgb color = alone.pixel(x, y); qAlpha(color) > 60) greenest = std::max(greenest, qGreen(color));
    EXPECT_LT(greenest, 60) << "the ground is still in the rim";
}

// The rim of a soft brush may lie anywhere, also where there is no ground to be taken out.
TEST(SubjectMask, WhatABrushBroughtBackHasTheColoursOfThePhoto) {
    const QImage photo = painted([](QPainter& painter) {
        painter.fillRect(0, 0, 900, 250, QColor(245, 245, 245));
        painter.fillRect(0, 250, 900, 350, QColor(90, 90, 90));
    });
    QImage mask(photo.size(), QImage::Format_Grayscale8);
    // The stroke is strongest at row 300 with 235 and fades evenly to 0 at 60 rows above and
    // below. Its upper end thus reaches past row 250 into the light part of the photo.
    for (int y = 0; y < 600; ++y)
        std::fill_n(mask.scanLine(y), 900, uchar(235 * std::max(0., 1 - std::abs(y - 300) / 60.)));
    const QImage stroke = cutOut(make<CGImage>(photo), make<CGImage>(mask))->pixels();
    // These rows all lie in the gray part, where the mask goes from 62 at row 256 to 235 at row
    // 300. Taking the light area for a ground to be removed would shift the faint rows away from
    // 90.
    for (const int y : {256, 262, 270, 300, 330}) {
        const QColor color = stroke.convertToFormat(QImage::Format_ARGB32).pixelColor(450, y);
        EXPECT_NEAR(color.green(), 90, 12) << y;
    }
}

TEST(SubjectMask, AKiteIsFoundHoweverWideTheSkyIs) {
    // The box around the kite. The kite itself fills 1800 of 540000 points, a third of a percent.
    const QRect kite(600, 130, 60, 60);
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        QLinearGradient sky(0, 0, 0, 600);
        sky.setColorAt(0, QColor(40, 90, 160));
        sky.setColorAt(1, QColor(120, 160, 205));
        painter.fillRect(0, 0, 900, 600, sky);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(220, 60, 30));
        painter.drawPolygon(QPolygon({{630, 130}, {660, 155}, {630, 190}}));
        painter.setBrush(QColor(240, 200, 40));
        painter.drawPolygon(QPolygon({{630, 130}, {600, 155}, {630, 190}}));
    })));
    ASSERT_TRUE(mask);
    // One point in the yellow half and one in the red half, so a mask that holds only one of the
    // two colours fails. In a gray picture red is the gray value itself.
    EXPECT_GT(mask->pixels().pixelColor(620, 155).red(), 200);
    EXPECT_GT(mask->pixels().pixelColor(642, 155).red(), 200);
    // Counts even the faintest trace of mask, since the comparison is with 0 and not with 127. The
    // 8 points around the box leave room for a soft rim.
    int elsewhere = 0;
    for (int y = 0; y < 600; ++y)
        for (int x = 0; x < 900; ++x)
            elsewhere += !kite.adjusted(-8, -8, 8, 8).contains(x, y) && mask->pixels().constScanLine(y)[x] > 0;
    EXPECT_EQ(elsewhere, 0);
}

// On black fur they stand out like a kite in the sky.
TEST(SubjectMask, ABlackCatIsMoreThanItsEyes) {
    // Ears, head and body overlap. Winding fill counts the overlaps as inside, and simplified()
    // then joins the parts into one outline, so that the strokes below do not run through the
    // inside of the cat.
    QPainterPath cat;
    cat.setFillRule(Qt::WindingFill);
    cat.addPolygon(QPolygonF({{330, 40}, {440, 120}, {360, 230}, {330, 40}}));
    cat.addPolygon(QPolygonF({{620, 30}, {600, 230}, {510, 120}, {620, 30}}));
    cat.addEllipse(QPoint(478, 240), 135, 150);
    // Reaches down to row 800, so the cat is cut off by the lower edge. Only points within the
    // photo are compared.
    cat.addEllipse(QPoint(478, 560), 200, 240);
    cat = cat.simplified();
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        const QColor fur(12, 10, 10);
        painter.fillRect(0, 0, 900, 600, QColor(28, 32, 46));
        // Strokes of 70, 66 … 2 points in width lie on top of each other, and each covers half its
        // width outside the outline. Near the outline all 18 add up to about 95 % fur colour, 35
        // points away it is one faint stroke. The cat so has no hard edge against the dark ground.
        for (int rim = 70; rim > 0; rim -= 4)
            painter.strokePath(cat, QPen(QColor(12, 10, 10, 40), rim));
        painter.fillPath(cat, fur);
        painter.setPen(Qt::NoPen);
        // The eyes are the only bright spots. A mask of them alone would cover less than a tenth
        // of the cat and fall far short of .65.
        for (const int x : {425, 532}) {
            painter.setBrush(QColor(225, 185, 60));
            painter.drawEllipse(QPoint(x, 235), 28, 24);
            painter.setBrush(fur);
            painter.drawEllipse(QPoint(x, 235), 7, 20);
        }
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(overlap(mask, [&](int x, int y) { return cat.contains(QPointF(x, y)); }), .65);
}

TEST(SubjectMask, WhoStandsAmongBushesIsFoundFromNear) {
    // Scales first and moves then: the head's centre at (0, -95) lands at (300, 183.5). The same
    // transform serves the expected outline and the painter, so both stay in step.
    const QTransform there = QTransform::fromTranslate(300, 250).scale(.7, .7);
    // A coarser figure than the one painted below: the hands, for one, reach out of it at the
    // bottom. The bar of .8 has to leave room for that.
    QPainterPath body;
    body.setFillRule(Qt::WindingFill);
    body.addEllipse(QPoint(0, -95), 20, 25);
    body.addRoundedRect(-52, -66, 104, 90, 18, 18);
    body.addRoundedRect(-32, 20, 64, 120, 8, 8);
    body = there.map(body);
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        painter.fillRect(0, 0, 900, 600, QColor(110, 120, 90));
        painter.setPen(Qt::NoPen);
        // The standard fixes the numbers of this generator for a given seed, but not those of its
        // distributions. Taking the remainder keeps the picture the same with each standard
        // library.
        std::mt19937 random(9);
        const auto next = [&](int most) { return int(random() % unsigned(most)); };
        for (int i = 0; i < 500; ++i) {
            // Separate variables keep the draws in this order. As arguments of one call they could
            // be drawn in any order, which would change the scene.
            const int x = next(900), y = next(600), reach = 20 + next(35);
            const int red = 70 + next(130), green = 70 + next(90), blue = 40 + next(80);
            QRadialGradient bush(QPointF(x, y), reach);
            // Solid up to 70 % of the radius, then fading to nothing, so the bushes run into each
            // other without sharp edges.
            bush.setColorAt(.7, QColor(red, green, blue));
            bush.setColorAt(1, QColor(red, green, blue, 0));
            painter.setBrush(bush);
            painter.drawEllipse(QPoint(x, y), reach, reach);
        }
        // Set only after the bushes, which are placed in the coordinates of the photo.
        painter.setTransform(there);
        const QColor skin(205, 160, 130), shirt(60, 70, 110), trousers(40, 45, 80);
        painter.setBrush(skin);
        painter.drawEllipse(QPoint(0, -95), 20, 25);
        painter.setBrush(QColor(50, 35, 25));
        // Angles count sixteenths of a degree, so this is the upper half of the circle: hair over
        // the top of the head.
        painter.drawChord(QRect(-22, -122, 44, 44), 0, 180 * 16);
        painter.setBrush(shirt);
        painter.drawRoundedRect(-34, -68, 68, 95, 18, 18);
        for (const int side : {-1, 1}) {
            painter.setBrush(shirt);
            painter.drawRoundedRect(side * 42 - 10, -64, 20, 85, 9, 9);
            painter.setBrush(skin);
            painter.drawEllipse(QPoint(side * 42, 28), 9, 11);
            painter.setBrush(trousers);
            painter.drawRoundedRect(side * 17 - 14, 20, 29, 115, 8, 8);
            painter.setBrush(QColor(30, 30, 30));
            painter.drawRoundedRect(side * 20 - 18, 128, 36, 14, 6, 6);
        }
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(overlap(mask, [&](int x, int y) { return body.contains(QPointF(x, y)); }), .8);
}

TEST(SubjectMask, WhatIsSmallOnABeachKeepsThePartsThatLookLikeSand) {
    QPolygonF star;
    // Even corners lie 90 points from the centre and odd ones 49.5, which makes a star with 14
    // tips.
    for (int i = 0; i < 28; ++i) {
        const double turn = std::numbers::pi * i / 14, reach = i % 2 ? 49.5 : 90;
        star << QPointF(300 + reach * std::cos(turn), 330 + reach * std::sin(turn));
    }
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        painter.fillRect(0, 0, 900, 280, QColor(190, 190, 195));
        painter.fillRect(0, 280, 900, 320, QColor(150, 145, 140));
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(70, 65, 60));
        painter.drawPolygon(star);
        // Paints the star again, but only its part above row 310 and between columns 250 and 350.
        // There it differs from the sand by 10 in each channel, so colour alone hardly tells them
        // apart.
        painter.setClipRect(250, 0, 100, 310);
        painter.setBrush(QColor(140, 135, 130));
        painter.drawPolygon(star);
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(overlap(mask, [&](int x, int y) { return star.containsPoint(QPointF(x, y), Qt::WindingFill); }), .93);
}

TEST(SubjectMask, APlantIsCutOutLeafByLeafWithItsPot) {
    QPainterPath plant;
    plant.addPolygon(QPolygonF({{380, 420}, {520, 420}, {500, 560}, {400, 560}, {380, 420}}));
    std::vector<QPolygonF> leaves;
    for (int i = 0; i < 26; ++i) {
        const double turn = std::numbers::pi * (i + .5) / 26, x = std::cos(turn), y = -std::sin(turn);
        // `side` stands at a right angle to the leaf's direction (x, y), so a leaf is 26 wide at
        // its middle and 13 at the root. y is negative because rows count downwards and the leaves
        // point up.
        const QPointF root(450, 430), side(-13 * y, 13 * x), middle = root + QPointF(165 * x, 198 * y);
        leaves.push_back(
            {{root - side / 2, middle - side, root + QPointF(330 * x, 363 * y), middle + side, root + side / 2}});
    }
    QImage drawn(900, 600, QImage::Format_Grayscale8);
    drawn.fill(Qt::black);
    // Runs twice, in white on black for the expected shape and in colours for the photo. Sharing
    // the geometry keeps the two from drifting apart.
    const auto paint = [&](QPainter& painter, bool isMask) {
        painter.setPen(Qt::NoPen);
        painter.fillPath(plant, isMask ? Qt::white : QColor(180, 90, 50));
        for (std::size_t i = 0; i < leaves.size(); ++i) {
            painter.setBrush(isMask ? Qt::white
                                    : QColor(70 + int(i % 2) * 20, 150 + int(i % 4) * 15, 60 + int(i % 3) * 20));
            painter.drawPolygon(leaves[i], Qt::WindingFill);
        }
    };
    QPainter painter(&drawn);
    paint(painter, true);
    // Ends the painting before `drawn` is read. The callback below has a painter of its own by the
    // same name.
    painter.end();
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        painter.fillRect(0, 0, 900, 600, QColor(225, 215, 200));
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(215, 170, 150));
        for (int y = 0; y < 600; y += 40)
            for (int x = 0; x < 900; x += 40)
                painter.drawEllipse(QPoint(x + y / 40 % 2 * 20, y), 7, 7);
        paint(painter, false);
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(overlap(mask, [&](int x, int y) { return drawn.constScanLine(y)[x] > 127; }), .93);
}

TEST(SubjectMask, WhoStandsBlurredFarBehindSomebodyStaysInThePhoto) {
    QPainterPath inFront;
    inFront.addRoundedRect(200, 260, 260, 380, 60, 60);
    inFront.addEllipse(QPoint(330, 190), 80, 80);
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        painter.setPen(Qt::NoPen);
        // The 41 shapes shrink by one point each time, so opacity grows from about 8 % at the
        // outermost rim to about 96 % inside, over some 40 points. That is the blur. The figure in
        // front is filled last and has a sharp edge, also where the two overlap.
        painter.setBrush(QColor(200, 150, 60, 20));
        for (int rim = 20; rim >= -20; --rim)
            painter.drawRoundedRect(QRect(420, 60, 340, 600).adjusted(-rim, -rim, rim, rim), 150 + rim, 150 + rim);
        painter.fillPath(inFront.simplified(), QColor(40, 50, 140));
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(overlap(mask, [&](int x, int y) { return inFront.contains(QPointF(x, y)); }), .93);
}

// Most networks see the stripes.
TEST(SubjectMask, ABoardOnAStripedRoadIsFound) {
    QPainterPath board;
    board.addRoundedRect(380, 90, 140, 420, 70, 70);
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        painter.fillRect(0, 0, 900, 600, QColor(60, 70, 76));
        painter.setPen(QPen(QColor(150, 150, 150), 150));
        // Four stripes begin below the photo and end above it, so their ends are never seen.
        for (int x = -900; x < 900; x += 510)
            painter.drawLine(x, 650, x + 760, -50);
        painter.fillPath(board, QColor(232, 72, 70));
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(60, 20, 20));
        for (const int y : {170, 200, 400, 430})
            for (const int x : {430, 470})
                painter.drawEllipse(QPoint(x, y), 5, 5);
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(overlap(mask, [&](int x, int y) { return board.contains(QPointF(x, y)); }), .93);
}

TEST(SubjectMask, SkyIsNotKeptBetweenThePillarsOfAGate) {
    // The first of three openings. Moved by 85 and 170, they leave two pillars of 15 points
    // between them, at columns 400 to 414 and 485 to 499.
    const QRect gate(190, 170, 520, 350), open(330, 260, 70, 260);
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        QLinearGradient sky(0, 0, 0, 600);
        sky.setColorAt(0, QColor(60, 110, 190));
        sky.setColorAt(1, QColor(150, 185, 225));
        painter.fillRect(0, 0, 900, 600, sky);
        painter.fillRect(0, 520, 900, 80, QColor(90, 110, 60));
        painter.fillRect(gate, QColor(190, 150, 100));
        for (int y = 200; y < 250; y += 18)
            painter.fillRect(200, y, 500, 4, QColor(140, 105, 70));
        // The gradient is laid over the whole canvas and not over the rectangle, so an opening
        // shows exactly the sky that would be seen there.
        for (const int x : {0, 85, 170})
            painter.fillRect(open.translated(x, 0), sky);
    })));
    ASSERT_TRUE(mask);
    // Row 400 crosses the openings. The first four columns hit the outer walls and both pillars,
    // the next three the middles of the openings.
    const uchar* line = mask->pixels().constScanLine(400);
    for (const int x : {260, 408, 493, 640})
        EXPECT_GT(line[x], 200) << x;
    for (const int x : {365, 450, 535})
        EXPECT_LT(line[x], 50) << x;
}

// It fills half of the photo and stands alone nowhere.
TEST(SubjectMask, GrassBeforeTheSeaIsCutOut) {
    const auto mask = subjectMask(make<CGImage>(painted([](QPainter& painter) {
        painter.fillRect(0, 0, 900, 210, QColor(150, 185, 220));
        painter.fillRect(0, 210, 900, 390, QColor(50, 110, 170));
        std::mt19937 random(3);
        const auto next = [&](int most) { return int(random() % unsigned(most)); };
        for (int i = 0; i < 5000; ++i) {
            // Roots start at row 330 or lower and blades rise by at most 179, so single tips reach
            // row 151, far above the dense part.
            const int x = next(960) - 30, y = 330 + next(330), high = 60 + next(120), bend = 20 + next(60);
            const int red = 150 + next(80), green = 120 + next(60), blue = 40 + next(40);
            QPainterPath blade(QPointF(x, y));
            blade.quadTo(x + 10, y - high / 2., x + bend, y - high);
            painter.strokePath(blade, QPen(QColor(red, green, blue), 2 + next(4)));
        }
    })));
    ASSERT_TRUE(mask);
    // The expected shape is simply everything below row 220. The blades do not end in a straight
    // line, hence a bar of .9.
    EXPECT_GT(overlap(mask, [](int, int y) { return y > 220; }), .9);
}

// An empty result is how subjectMask says that there is no subject. The picture of one point is
// never filled, so its answer may not depend on a colour.
TEST(SubjectMask, NothingStandsOutOfAPlainGround) {
    EXPECT_FALSE(subjectMask(make<CGImage>(painted([](QPainter&) {}))));
    EXPECT_FALSE(subjectMask(make<CGImage>(QImage(1, 1, QImage::Format_RGB32))));
}
