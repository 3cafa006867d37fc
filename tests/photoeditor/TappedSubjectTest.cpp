/*
 * Taps on pictures with known contents and looks at the mask that comes back: its alpha must be
 * high on the thing that was tapped and zero on its neighbours, and a tap on bare ground must give
 * nothing. Simple shapes are painted on a plain ground; harder scenes are put together from the
 * program's own pictures on a photo of a room. Mask and photo have the same size, so one pixel
 * position serves for both.
 */
#include "PhotoEditorKit/tappedSubject.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/SourceTree.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Without a pen the shapes get no outline in another colour. Antialiasing leaves mixed colours at
// their rims, as in a real photo.
QImage painted(const std::function<void(QPainter&)>& paint) {
    QImage photo(900, 600, QImage::Format_RGB32);
    photo.fill(QColor(70, 110, 90));
    QPainter painter(&photo);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    paint(painter);
    return photo;
}

Ref<UIImage> tapped(const QImage& photo, QPoint point) {
    // tappedSubject takes the point as fractions of width and height: (300, 300) in 900 by 600
    // becomes (1/3, 0.5).
    return tappedSubject(make<CGImage>(photo), {double(point.x()) / photo.width(), double(point.y()) / photo.height()});
}

QImage picture(const QString& path) {
    // The path must lead to a readable picture, because the result is used without a check.
    return UIImage::fromFile(inSourceTree(u"resources/"_s + path))->cgImage()->pixels();
}

QImage room() {
    // The sides are scaled independently, so the room fills exactly 900 by 600 and the fixed
    // positions in the tests hold for it.
    return picture(u"space/room.jpg"_s).scaled(900, 600).convertToFormat(QImage::Format_RGB32);
}

// Of two things, a tap takes the one that it meets.
void expectEachByItself(const QImage& photo, QPoint one, QPoint other) {
    // Asked both ways round, because a mask that covers both things would pass a single look at
    // the tapped point.
    for (const auto& [here, there] : {std::pair{one, other}, {other, one}}) {
        const auto found = tapped(photo, here);
        ASSERT_TRUE(found) << here.x();
        const QImage mask = found->cgImage()->pixels();
        EXPECT_EQ(mask.size(), photo.size());
        EXPECT_GT(qAlpha(mask.pixel(here)), 200);
        EXPECT_EQ(qAlpha(mask.pixel(there)), 0);
    }
}

} // namespace

TEST(TappedSubject, isAlsoWhatIsOverlookedFromAfar) {
    const QImage photo = painted([](QPainter& painter) {
        painter.setBrush(QColor(200, 40, 30));
        painter.drawEllipse(QPoint(300, 300), 170, 170);
        // Only 30 brighter than the ground in each channel, and with radius 45 much smaller than
        // the other circle: this is the one that is easily overlooked.
        painter.setBrush(QColor(100, 140, 120));
        painter.drawEllipse(QPoint(760, 400), 45, 45);
    });
    expectEachByItself(photo, {300, 300}, {760, 400});
    EXPECT_FALSE(tapped(photo, {600, 40}));

    // What is adjusted ends at its rim, or the ground there would change, too.
    const QPoint beside(473, 300);
    // The circle ends at x = 300 + 170 = 470, so the point lies three pixels outside. It must stay
    // mostly unselected without growth and be mostly selected with a growth of 0.005.
    const auto alphaBeside = [&](double growth) {
        return qAlpha(tappedSubject(make<CGImage>(photo), {1 / 3., 0.5}, growth)->cgImage()->pixels().pixel(beside));
    };
    EXPECT_LT(alphaBeside(0), 40);
    EXPECT_GT(alphaBeside(0.005), 215);
}

TEST(TappedSubject, isSomebodyInFrontOrWhoStandsBlurredBehindHim) {
    const QImage photo = painted([](QPainter& painter) {
        painter.setBrush(QColor(200, 150, 60, 20));
        // 41 faint layers, each a pixel smaller on every side, make a soft edge 40 pixels wide:
        // the outermost covers about 8 percent, all of them together about 96. They are painted
        // first, so that the sharp figure stands in front.
        for (int rim = 20; rim >= -20; --rim)
            painter.drawRoundedRect(QRect(420, 60, 340, 600).adjusted(-rim, -rim, rim, rim), 150 + rim, 150 + rim);
        painter.setBrush(QColor(40, 50, 140));
        painter.drawRoundedRect(200, 260, 260, 380, 60, 60);
        // The head reaches down to y = 270 and the body begins at 260, so the two are one figure
        // of one colour.
        painter.drawEllipse(QPoint(330, 190), 80, 80);
    });
    expectEachByItself(photo, {330, 400}, {600, 300});
}

TEST(TappedSubject, isASmallerThingThatStandsForItself) {
    // A bird on a trunk, and an egg in a bowl.
    struct Case {
        QRect large;
        QPoint small;
        int radius;
        QPoint beside;
    };
    // The trunk runs out of the picture on three sides and ends at x = 340, so the bird, from 305
    // to 395, sits across its edge. The egg lies wholly inside the bowl. In both cases the point
    // beside is on the large thing, which has to stay unselected.
    for (const auto& [large, small, radius, beside] : {Case{{-20, -20, 360, 640}, {350, 300}, 45, {150, 300}},
                                                       Case{{200, 120, 500, 380}, {450, 310}, 80, {260, 310}}}) {
        const QImage photo = painted([&](QPainter& painter) {
            painter.setBrush(QColor(90, 60, 45));
            painter.drawRoundedRect(large, 180, 180);
            painter.setBrush(QColor(240, 200, 90));
            painter.drawEllipse(small, radius, radius);
        });
        const auto found = tapped(photo, small);
        ASSERT_TRUE(found);
        const QImage mask = found->cgImage()->pixels();
        EXPECT_GT(qAlpha(mask.pixel(small)), 200);
        EXPECT_EQ(qAlpha(mask.pixel(beside)), 0);
    }
}

TEST(TappedSubject, isOneOfTwoThatTouchButNoHeadWithoutItsBody) {
    // The centres are 240 apart in both arrangements, less than 150 + 110 = 260, so the circles
    // overlap by 20. Sizes and colours stay the same as well: only the position decides whether
    // they are two things side by side or a head on its body.
    constexpr int large = 150, small = 110;
    const auto photo = [](QPoint one, QPoint other) {
        return painted([&](QPainter& painter) {
            painter.setBrush(QColor(90, 60, 45));
            painter.drawEllipse(one, large, large);
            painter.setBrush(QColor(40, 50, 140));
            painter.drawEllipse(other, small, small);
        });
    };
    expectEachByItself(photo({300, 300}, {540, 300}), {300, 300}, {540, 300});

    const QPoint body(450, 400), head(450, 160);
    const auto found = tapped(photo(body, head), head);
    ASSERT_TRUE(found);
    EXPECT_GT(qAlpha(found->cgImage()->pixels().pixel(body)), 200);
}

TEST(TappedSubject, isABeeAndNotTheFlowerUnderIt) {
    QImage photo = room();
    const QPoint flower(260, 150), bee(400, 280);
    QPainter painter(&photo);
    painter.drawImage(flower,
                      picture(u"catalogue/Garden/sunflower.png"_s).scaledToHeight(380, Qt::SmoothTransformation));
    painter.drawImage(bee, picture(u"catalogue/Garden/honeybee.png"_s).scaledToHeight(90, Qt::SmoothTransformation));
    // The painter lives until the end of the test, so it is ended by hand before the photo is
    // read.
    painter.end();

    const auto found = tapped(photo, bee + QPoint(45, 45));
    ASSERT_TRUE(found);
    const QImage mask = found->cgImage()->pixels();
    EXPECT_GT(qAlpha(mask.pixel(bee + QPoint(45, 45))), 200);
    // Points on the flower above, to the left and to the right of the bee.
    for (const QPoint petal : {QPoint(445, 190), QPoint(360, 330), QPoint(530, 330)})
        EXPECT_EQ(qAlpha(mask.pixel(petal)), 0) << petal.x();
}

TEST(TappedSubject, isOneOfSeveralAnimalsThatCoverEachOtherAndNothingOnTheGround) {
    QImage photo = room();
    // Whose point it is: the number of the one in front.
    QImage owners(photo.size(), QImage::Format_Grayscale8);
    owners.fill(0);
    int count = 0;
    for (const char* name : {"dog-face", "dog-face", "owl", "fox"}) {
        const QImage animal = picture(u"catalogue/LittleFriends/%1.webp"_s.arg(QLatin1StringView(name)))
                                  .scaledToHeight(240, Qt::SmoothTransformation);
        // The place uses the count before it is raised, the number written into owners the one
        // after: the first animal stands at x = 80 and is number 1, which leaves 0 for the ground.
        // The last begins at 530, so an animal wider than 370 would be written past the end of a
        // row.
        const QPoint place(80 + 150 * count++, 230);
        // This painter ends with the statement, which leaves the photo free for the next round.
        QPainter(&photo).drawImage(place, animal);
        for (int y = 0; y < animal.height(); ++y)
            for (int x = 0; x < animal.width(); ++x)
                if (qAlpha(animal.pixel(x, y)) > 127) owners.scanLine(place.y() + y)[place.x() + x] = uchar(count);
    }

    for (int animal = 1; animal <= count; ++animal) {
        // 90 pixels from the animal's left side, before the next one begins at 150.
        const auto found = tapped(photo, {20 + 150 * animal, 370});
        ASSERT_TRUE(found) << animal;
        // One byte for each pixel, as in owners, so that both can be read row by row.
        const QImage mask = found->cgImage()->pixels().convertToFormat(QImage::Format_Alpha8);
        double own = 0, selected = 0, common = 0;
        for (int y = 0; y < mask.height(); ++y) {
            for (int x = 0; x < mask.width(); ++x) {
                const bool isOwn = owners.constScanLine(y)[x] == animal, isSelected = mask.constScanLine(y)[x] > 127;
                own += isOwn;
                selected += isSelected;
                common += isOwn && isSelected;
            }
        }
        // The common part divided by everything that either of them covers, so too much counts
        // against the mask as well as too little: 80 common points of 100 own and 90 selected give
        // 80 / 110 = 0.73, which is enough.
        EXPECT_GT(common / (own + selected - common), .7) << animal;
    }
    for (const QPoint ground : {QPoint(450, 60), QPoint(60, 560), QPoint(850, 560)})
        EXPECT_FALSE(tapped(photo, ground)) << ground.x();
}
