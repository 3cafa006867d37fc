/*
 * Paints things onto pictures whose background is computed, removes them with withoutObject and
 * measures how far the result is from that background. The usual pieces are the picture behind,
 * the photo with the thing on it, and a gray mask that is white where somebody painted. An average
 * error is held under a limit, while parts that must not change are compared exactly. The paint is
 * often inexact: it misses a rim, covers a neighbour or touches something else, and the tests fix
 * what goes and what stays.
 */
#include "platform/vision/ObjectRemoval.h"

#include "platform/graphics/CGImage.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace {

constexpr QSize size(900, 600);

// A fence in the evening: light that changes, and lines that have to go on behind what is removed.
QImage fence(QSize size) {
    QImage image(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            // The light follows the share of the width and runs from 90 to 169 at any size, but
            // the gaps come every 75 rows and the grain keeps its step. A picture three times as
            // high therefore has three times as many lines, not thicker ones.
            const int light = 90 + 80 * x / size.width(), grain = (x * 7 + y * 13) % 5;
            const bool isGap = y % 75 < 9;
            image.setPixel(x, y,
                           isGap ? qRgb(30, 25, 20) : qRgb(light + 40 + grain, light + grain, light - 30 + grain));
        }
    }
    return image;
}

// The wave climbs a step every 9 columns and repeats after 63, and each row shifts it by 5 steps.
// It adds 0 to 6 to red and green, so a fill with the wrong phase is off by only a few levels.
QImage water() {
    QImage image(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            image.setPixel(x, y, qRgb(150 + y / 15 + (x / 9 + y * 5) % 7, 120 + (x / 9 + y * 5) % 7, 130 - y / 20));
    return image;
}

// The picture comes by value, so the caller's own stays as it was. What is drawn is the ellipse
// inside the rectangle, so the corners of a thing or a stroke made this way still show the ground.
QImage with(QImage image, const QColor& color, const QRectF& ball) {
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(color);
    painter.drawEllipse(ball);
    return image;
}

Ref<CGImage> mask(QSize size, const QRectF& painted) {
    QImage image(size, QImage::Format_Grayscale8);
    image.fill(0);
    return make<CGImage>(with(image, Qt::white, painted));
}

// On average, by channel and point.
double difference(const QImage& a, const QImage& b, const QRect& part) {
    double sum = 0;
    for (int y = part.top(); y <= part.bottom(); ++y) {
        for (int x = part.left(); x <= part.right(); ++x) {
            const QRgb one = a.pixel(x, y), other = b.pixel(x, y);
            sum += std::abs(qRed(one) - qRed(other)) + std::abs(qGreen(one) - qGreen(other)) +
                   std::abs(qBlue(one) - qBlue(other));
        }
    }
    // Red off by 3 at each point and nothing else gives 1. The part must lie inside both pictures
    // and must not be empty, since its area divides the sum.
    return sum / 3 / (part.width() * part.height());
}

} // namespace

TEST(ObjectRemoval, LeavesWhatWasBehindAndNothingOfTheRim) {
    // The second is worked out in a smaller picture.
    for (const int scale : {1, 3}) {
        const QImage behind = fence(size * scale);
        const QRect ball(370 * scale, 210 * scale, 150 * scale, 150 * scale);
        const QImage photo = with(behind, QColor(40, 90, 200), ball);
        // A quick stroke misses a little all round, and is no sharper than the brush.
        const QRectF stroke(376, 216, 138, 138);
        // The mask keeps 900 × 600 at both scales, so one of its points stands for 3 × 3 in the
        // larger photo. The stroke's radius is 69 against the ball's 75: the missed rim is 6 wide,
        // or 18 in the larger photo, and has to go too.
        const QImage result = withoutObject(make<CGImage>(photo), mask(size, stroke))->pixels();
        EXPECT_LT(difference(result, behind, ball), 4) << scale;
        const QRect beside(0, 0, 250 * scale, size.height() * scale);
        EXPECT_EQ(result.copy(beside), photo.copy(beside));
    }
}

TEST(ObjectRemoval, LeavesWhatIsClearlyBesideThePaint) {
    // An ear or a finger of somebody else may have the same colour, and end as soon as a rim that was missed.
    const QColor blue(40, 90, 200);
    // The ear stands 20 out of the ball, and its rows 190 to 199 must come back unchanged. A tip
    // that stands out by only 13 has to go, as LeavesNoTipThatStandsOutOfThePaint asks.
    const QRect ball(370, 210, 150, 150), ear(440, 190, 16, 30);
    const QImage photo = with(with(fence(size), blue, ball), blue, ear);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, ball))->pixels();
    const QRect above(0, 0, size.width(), 200);
    EXPECT_EQ(result.copy(above), photo.copy(above));
}

TEST(ObjectRemoval, KeepsTheShapeOfWhatIsBehind) {
    // Nowhere else has a lamp an edge that stands upright, so borrowing alone gives it a corner.
    QImage ground(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            ground.setPixel(x, y, qRgb(40 + x / 12, 80 + y / 10, 30 + x * y / 8000));
    const QImage behind = with(ground, QColor(250, 250, 245), {450, 60, 480, 480});
    // The lamp's left edge, at x = 450, runs down the middle of this. Lamp and ground differ by
    // about 170 there, so the limit of 22 lets roughly an eighth of the rectangle be wrong.
    const QRect thing(395, 230, 110, 160);
    const QImage photo = with(behind, QColor(200, 40, 30), thing);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, thing.adjusted(-4, -4, 4, 4)))->pixels();
    EXPECT_LT(difference(result, behind, thing), 22);
}

TEST(ObjectRemoval, KeepsTheRhythmOfWhatRepeats) {
    // A chequered floor that runs across the picture.
    QImage floor(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            // The tiles are slanted squares with sides of 200 / √10, about 63 points. 3 * y - x
            // falls to -899, and adding 1200 keeps it positive: division rounds towards zero, so a
            // change of sign would make one row of tiles twice as wide.
            const int across = (3 * x + y + 600) / 200, down = (3 * y - x + 1200) / 200;
            floor.setPixel(x, y, (across + down) % 2 ? qRgb(225, 220, 205 + x / 30) : qRgb(50 + y / 20, 45, 45));
        }
    }
    const QRect stool(340, 190, 200, 230);
    const QImage photo = with(floor, QColor(190, 120, 50), stool);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, stool.adjusted(-8, -8, 8, 8)))->pixels();
    EXPECT_LT(difference(result, floor, stool), 12);
}

TEST(ObjectRemoval, ChoosesTheFillThatLooksMostNatural) {
    // Where a rock lies on the sand, several ways to go on fit equally well, but some of them bend its edge.
    QImage behind(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            const int grain = (x * 7 + y * 13) % 5;
            // The rock's edge runs from about (512, 260) to (631, 430), right across the ball.
            // Rock is chosen before water, so it covers the shore where both conditions hold.
            const bool isRock = x - .7 * y >= 330, isWater = .5 * x + y < 520 + 20 * std::sin(x / 40.);
            behind.setPixel(x, y,
                            isRock    ? qRgb(90, 80, 70 + 4 * grain)
                            : isWater ? qRgb(60 + 3 * grain, 120 + 3 * grain, 150 + y / 20)
                                      : qRgb(215 + 2 * grain, 190 + 2 * grain, 150 - x / 30));
        }
    }
    const QRect ball(520, 260, 160, 170);
    const QImage photo = with(behind, QColor(40, 90, 200), ball);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, ball.adjusted(-8, -8, 8, 8)))->pixels();
    EXPECT_LT(difference(result, behind, ball), 8);
}

TEST(ObjectRemoval, MakesNoCopyOfSomebodyElse) {
    QImage ground(size, QImage::Format_RGB32);
    ground.fill(QColor(70, 110, 90));
    const QColor red(200, 40, 30);
    const QImage photo = with(with(ground, red, {120, 160, 200, 300}), red, {560, 160, 200, 300});
    // Its foot stays, and the one beside it shows how that goes on.
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, {540, 130, 240, 250}))->pixels();
    // The stroke ends at row 380 and the foot goes on to 460. Copying the left figure would fit
    // that foot perfectly, but leave red in the rows 160 to 299 measured here.
    EXPECT_LT(difference(result, ground, {580, 160, 160, 140}), 5);
}

TEST(ObjectRemoval, ALongStrokeReachesNoFurtherThanAShortOne) {
    QImage sky(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            sky.setPixel(x, y, qRgb(220 - y / 20, 170 - y / 10, 140 - y / 8));
    // The trail of a plane, painted down to the tip of a mast.
    const QImage photo = with(with(sky, Qt::white, {60, 220, 780, 30}), QColor(60, 30, 40), {430, 240, 24, 60});
    // The stroke is 860 long but only 72 high and ends at row 272. From row 290 on, the mast and
    // the sky must stay exactly as they were, however long the stroke is.
    const QRectF stroke(20, 200, 860, 72);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, stroke))->pixels();
    EXPECT_LT(difference(result, sky, {100, 220, 300, 30}), 3);
    const QRect below(0, 290, size.width(), size.height() - 290);
    EXPECT_EQ(result.copy(below), photo.copy(below));
}

TEST(ObjectRemoval, TakesNothingOfWhatTheBrushOnlyTouches) {
    const QColor dark(40, 35, 30);
    const QRect post(520, 0, 40, size.height()), thing(440, 100, 70, 400);
    QImage photo = with(water(), dark, thing);
    // The painter is a temporary that ends with this statement, so the photo is finished before
    // the next line reads it.
    QPainter(&photo).fillRect(post, dark);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, {430, 60, 110, 480}))->pixels();
    EXPECT_LT(difference(result, water(), thing), 6);
    // The stroke reaches x = 540, halfway across the post, and the columns from 546 on may not
    // change at all. Post and thing have the same colour, so colour alone cannot tell them apart.
    const QRect untouched = post.adjusted(26, 0, 0, 0);
    EXPECT_EQ(result.copy(untouched), photo.copy(untouched));
}

TEST(ObjectRemoval, LeavesWhatAWideBrushCoversBesideTheThing) {
    // A cup, and beside it a crumb on the table.
    QImage table(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            table.setPixel(x, y, qRgb(205 + x / 90, 190 + y / 60, 170 + (x * 7 + y * 13) % 4));
    const QImage behind = with(with(table, Qt::white, {200, 120, 360, 360}), QColor(150, 95, 50), {220, 140, 320, 320});
    const QRect crumb(580, 270, 34, 50);
    const QRectF stroke(515, 210, 160, 160);
    const QImage photo = with(behind, QColor(45, 35, 30), crumb);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, stroke))->pixels();
    EXPECT_LT(difference(result, behind, crumb), 6);
    // These columns are partly under the stroke but hold nothing of the crumb, which starts at x =
    // 580. They have to stay nearly as they were, hence 1.5 here against 6 for the place that is
    // filled.
    const QRect rim(515, 210, 45, 160);
    EXPECT_LT(difference(result, behind, rim), 1.5);
}

TEST(ObjectRemoval, LeavesTheMugThatAStickStoodIn) {
    // The brush is several times as wide as the stick.
    const QImage behind = with(
        with(with(water(), QColor(225, 225, 220), {330, 300, 240, 260}), QColor(245, 245, 240), {330, 270, 240, 90}),
        QColor(95, 55, 30), {346, 280, 208, 70});
    QImage photo = behind, painted(size, QImage::Format_Grayscale8);
    painted.fill(0);
    const QLineF stick(470, 310, 560, 90);
    // One line is drawn twice, as the stick in the photo and as the stroke in the mask. With its
    // round cap the stroke goes 28 beyond the lower end, so it covers part of the mug as well.
    for (const auto& [image, color, width] :
         {std::tuple(&photo, QColor(60, 45, 40), 10), std::tuple(&painted, QColor(Qt::white), 56)}) {
        QPainter painter(image);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(color, width, Qt::SolidLine, Qt::RoundCap));
        painter.drawLine(stick);
    }
    const QImage result = withoutObject(make<CGImage>(photo), make<CGImage>(painted))->pixels();
    EXPECT_LT(difference(result, behind, {440, 80, 140, 180}), 1);
    // At row 270 the stick ends near x = 492, while the stroke reaches about 517. So this piece of
    // rim is partly painted without being part of the stick, and is compared with the photo
    // itself.
    const QRect rimBesideTheStick(500, 270, 20, 30);
    EXPECT_LT(difference(result, photo, rimBesideTheStick), 1);
}

TEST(ObjectRemoval, TakesOneOfSeveralPostsAway) {
    // They stand on a jetty, so there is always another one to copy.
    const QColor dark(40, 35, 30);
    QImage behind = water();
    QPainter painter(&behind);
    painter.fillRect(0, 400, size.width(), 60, QColor(80, 70, 60));
    for (const int x : {60, 140, 230, 310, 400, 560, 650, 730, 820})
        painter.fillRect(x, 250, 30, 150, dark);
    // Ended here so that the copy below is taken from a finished picture.
    painter.end();
    QImage photo = behind;
    const QRect post(480, 250, 30, 150);
    QPainter(&photo).fillRect(post, dark);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, {460, 205, 70, 220}))->pixels();
    // A post left standing, or copied from a neighbour, would measure about 100. The last 20 rows
    // above the jetty are left out of the measurement.
    EXPECT_LT(difference(result, behind, post.adjusted(0, 0, 0, -20)), 12);
}

TEST(ObjectRemoval, TakesSeveralThingsAsIfOneAfterTheOther) {
    const QImage behind = water();
    const QRect balls[] = {{150, 150, 60, 60}, {600, 350, 60, 60}};
    QImage photo = behind, painted(size, QImage::Format_Grayscale8), first = painted;
    painted.fill(0);
    first.fill(0);
    for (const QRect& ball : balls) {
        photo = with(photo, QColor(200, 60, 40), ball);
        painted = with(painted, Qt::white, ball.adjusted(-8, -8, 8, 8));
    }
    first = with(first, Qt::white, balls[0].adjusted(-8, -8, 8, 8));
    const QImage together = withoutObject(make<CGImage>(photo), make<CGImage>(painted))->pixels();
    for (const QRect& ball : balls)
        EXPECT_LT(difference(together, behind, ball), 6);
    const QImage alone = withoutObject(make<CGImage>(photo), make<CGImage>(first))->pixels();
    // The same place is filled once with the other ball painted and once without. A mean of .1
    // allows next to no change between the two.
    EXPECT_LT(difference(together, alone, balls[0]), 0.1) << "the other one lies elsewhere";

    // Many go at once.
    photo = behind;
    painted.fill(0);
    // Twelve balls, from x = 40 to 810. They cover about 14 of 100 points in the measured band, so
    // leaving them all would give between 7 and 8 and break the limit.
    for (int x = 40; x < size.width() - 40; x += 70) {
        photo = with(photo, QColor(200, 60, 40), QRect(x, 280, 12, 12));
        painted = with(painted, Qt::white, QRect(x - 4, 276, 20, 20));
    }
    const QImage clean = withoutObject(make<CGImage>(photo), make<CGImage>(painted))->pixels();
    EXPECT_LT(difference(clean, behind, {40, 280, size.width() - 80, 12}), 6);
}

TEST(ObjectRemoval, TakesNothingFromWhereItWasFilledBefore) {
    // The first stroke has left rags around what a second one takes away.
    const QImage original = water();
    const QRect rags(300, 150, 300, 300), again(370, 220, 160, 160);
    QImage photo = original;
    for (int y = rags.top(); y <= rags.bottom(); ++y)
        for (int x = rags.left(); x <= rags.right(); ++x)
            if ((x / 20 + y / 20) % 2) photo.setPixel(x, y, qRgb(60, 90 + x % 7, 50));
    // The last argument is the picture from before the first stroke, and it differs from the photo
    // just where the rags are. They surround the stroke by 70 points or more, so its nearest
    // surroundings are the wrong place to borrow from.
    const auto result = withoutObject(make<CGImage>(photo), mask(size, again), nullptr, make<CGImage>(original));
    EXPECT_LT(difference(result->pixels(), original, again.adjusted(50, 50, -50, -50)), 10);
}

TEST(ObjectRemoval, TakesTheRimThatAQuickHandHasMissed) {
    const QImage behind = water();
    const QRect ball(350, 200, 200, 200);
    const QImage photo = with(behind, QColor(190, 60, 110), ball);
    // The stroke's radius is 86 against the ball's 100. The ring between them is a fifth of the
    // measured rectangle, and left in place it would give nearly 6, twice the limit.
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, ball.adjusted(14, 14, -14, -14)))->pixels();
    EXPECT_LT(difference(result, behind, ball), 3);
}

TEST(ObjectRemoval, LeavesNoTipThatStandsOutOfThePaint) {
    const QColor blue(40, 90, 200);
    const QRect ball(370, 210, 150, 150);
    const QImage photo = with(with(water(), blue, ball), blue, {440, 197, 16, 30});
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, ball))->pixels();
    // Rows 195 to 208 lie above both ball and paint, which begin at 210. The tip starts at 197, so
    // it must be removed where nobody painted.
    EXPECT_LT(difference(result, water(), {440, 195, 16, 14}), 1);
}

TEST(ObjectRemoval, LeavesNoShadowThatFadesBesideTheThing) {
    const QImage ground = water();
    const QRect ball(370, 210, 150, 150);
    QImage shaded = ground;
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            // The light is .6 up to 75 points from (460, 300), then rises evenly to 1 at 135;
            // halfway, at 105, it is .8. The centre lies 15 right of and below the ball's, so most
            // of the shadow that shows is on that side, and the measured part is 40 larger there.
            const double away = std::hypot(x - 460, y - 300) - 75, light = 1 - .4 * std::clamp(1 - away / 60, 0., 1.);
            const QRgb color = ground.pixel(x, y);
            shaded.setPixel(x, y,
                            qRgb(int(qRed(color) * light), int(qGreen(color) * light), int(qBlue(color) * light)));
        }
    }
    const QImage photo = with(shaded, QColor(200, 40, 30), ball);
    const QImage result = withoutObject(make<CGImage>(photo), mask(size, ball.adjusted(-4, -4, 4, 4)))->pixels();
    EXPECT_LT(difference(result, ground, ball.adjusted(0, 0, 40, 40)), 6);
}

TEST(ObjectRemoval, LeavesWhatWasTakenOutOfTheSelection) {
    const QColor blue(40, 90, 200);
    const QRect ball(370, 210, 150, 150), ear(435, 340, 24, 34), middle(440, 362, 14, 8);
    const QImage photo = with(with(water(), blue, ball), blue, ear);
    const auto without = [&](const Ref<CGImage>& spared) {
        return withoutObject(make<CGImage>(photo), mask(size, ball), spared)->pixels();
    };
    // Without a spared part the ear goes with the ball, although it hangs 14 below the paint. This
    // shows that the next check passes because of the spared mask and not by itself.
    EXPECT_GT(difference(without(nullptr), photo, middle), 20);
    const QImage result = without(mask(size, {420, 345, 54, 42}));
    EXPECT_EQ(difference(result, photo, middle), 0);
    // The last 30 rows are left out because the spared ellipse begins at row 345, inside the ball.
    EXPECT_LT(difference(result, water(), ball.adjusted(0, 0, 0, -30)), 3);
}

TEST(ObjectRemoval, LeavesNoSliverBetweenTwoStrokes) {
    const QImage photo = with(water(), QColor(50, 70, 45), {420, 250, 60, 90});
    QImage painted(size, QImage::Format_Grayscale8);
    painted.fill(0);
    QPainter painter(&painted);
    painter.setPen(QPen(Qt::white, 100, Qt::SolidLine, Qt::RoundCap));
    for (const int x : {393, 507})
        painter.drawLine(x, 210, x, 330);
    painter.end();
    const QImage result = withoutObject(make<CGImage>(photo), make<CGImage>(painted))->pixels();
    EXPECT_LT(difference(result, water(), {443, 260, 14, 70}), 12);
}

TEST(ObjectRemoval, LeavesNothingSharpWhereAPhotoIsOutOfFocus) {
    // Grass over snow, in front of it bark that is not blurred.
    QImage ground(size, QImage::Format_RGB32);
    // Rises from 0 to 1 and is .5 where value equals middle; a larger blur makes the step wider.
    // With both signs turned it falls instead, as for the post's right side and foot.
    const auto soft = [](double value, double middle, double blur) {
        return 1 / (1 + std::exp((middle - value) / blur));
    };
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x) {
            const double snow = soft(y, 380, 14);
            const int bark = (x * 5 + y / 3) % 40 * 3;
            ground.setPixel(x, y,
                            x < 220 ? qRgb(60 + bark, 50 + bark, 45 + bark)
                                    : qRgb(int(190 + 50 * snow), int(185 + 55 * snow), int(120 + 130 * snow)));
        }
    }
    QImage photo = ground;
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 400; x < size.width(); ++x) {
            // A post that ends in the snow.
            const double seen = soft(x, 560, 12) * soft(-x, -640, 12) * soft(-y, -380, 14);
            const QRgb color = ground.pixel(x, y);
            const auto mixed = [&](int value, int post) { return int(value + seen * (post - value)); };
            photo.setPixel(x, y, qRgb(mixed(qRed(color), 70), mixed(qGreen(color), 55), mixed(qBlue(color), 50)));
        }
    }
    struct Case {
        const char* name;
        QRect stroke;
        // Only a reference, so the pictures ground and photo have to outlive the cases.
        const QImage& expected;
        QRect seen;
    };
    // The first case takes the post away and looks 66 points beyond the stroke on both sides,
    // where its blur ends. In the second nothing has to go, so the photo itself is expected: a
    // fill that borrowed the sharp bark would stand out. Both strokes reach over the picture's
    // border and are clipped.
    for (const auto& [name, stroke, expected, seen] :
         std::initializer_list<Case>{{"the post", {556, -20, 88, 420}, ground, {490, 0, 220, 400}},
                                     {"a strip at the side", {770, -20, 200, 700}, photo, {770, 0, 130, 600}}}) {
        QImage painted(size, QImage::Format_Grayscale8);
        painted.fill(0);
        QPainter(&painted).fillRect(stroke, Qt::white);
        const QImage result = withoutObject(make<CGImage>(photo), make<CGImage>(painted))->pixels();
        EXPECT_LT(difference(result, expected, seen), 3) << name;
    }
}

TEST(ObjectRemoval, TakesAnyPhotoAndAnyStroke) {
    struct Case {
        const char* name;
        QSize size;
        QRectF stroke;
    };
    // Inside the loop, size is the one of the case and hides the constant above. In the case named
    // all, the ellipse has a radius of 350 around (150, 150) and covers each corner, so no point
    // is left to borrow from.
    for (const auto& [name, size, stroke] :
         std::initializer_list<Case>{{"nothing", {300, 200}, {}},
                                     {"all", {300, 200}, {-200, -200, 700, 700}},
                                     {"a corner", {300, 200}, {270, 170, 60, 60}},
                                     {"a point", {1, 1}, {-1, -1, 3, 3}},
                                     {"a line", {400, 3}, {100, -5, 30, 20}},
                                     {"odd sides", {1999, 1201}, {1500, 700, 600, 600}}}) {
        const QImage photo = fence(size);
        const QImage result = withoutObject(make<CGImage>(photo), mask(size, stroke))->pixels();
        // What is filled in stays open here; only the size is fixed. An empty stroke is stricter
        // and must give back the same picture.
        EXPECT_EQ(result.size(), size) << name;
        if (stroke.isEmpty()) EXPECT_EQ(result, photo);
    }
}

TEST(ObjectRemoval, KeepsWhatIsClear) {
    QImage photo(400, 300, QImage::Format_ARGB32_Premultiplied);
    photo.fill(Qt::transparent);
    const QRect figure(60, 60, 120, 180), thing(230, 100, 60, 60);
    photo = with(photo, QColor(60, 90, 140), figure);
    // As soft as the edge of a cut-out.
    QRadialGradient light(QRectF(thing).center(), 34);
    light.setColorAt(.8, QColor(200, 60, 40));
    light.setColorAt(1, Qt::transparent);
    QPainter(&photo).fillRect(photo.rect(), light);
    struct Case {
        const char* name;
        QRectF stroke;
        bool keepsFigure;
    };
    for (const auto& [name, stroke, keepsFigure] :
         std::initializer_list<Case>{{"the thing", thing.adjusted(-5, -5, 5, 5), true},
                                     {"not all of its edge", thing.adjusted(1, 1, -1, -1), true},
                                     {"all", {-300, -300, 1000, 900}, false}}) {
        // The figure ends at x = 180 and the thing starts at 226, so clearing from column 200 on
        // removes the thing alone. Where the stroke covers everything, the figure is cleared as
        // well.
        QImage expected = photo;
        for (int y = 0; y < photo.height(); ++y)
            for (int x = keepsFigure ? 200 : 0; x < photo.width(); ++x)
                expected.setPixel(x, y, 0);
        // Compared exactly: cleared points must be 0 in all four channels, and the figure's soft
        // edge may not change by a single level.
        EXPECT_EQ(withoutObject(make<CGImage>(photo), mask(photo.size(), stroke))->pixels(), expected) << name;
    }
}
