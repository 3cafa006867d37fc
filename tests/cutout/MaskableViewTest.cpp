/*
 * Drives a MaskableView with simulated fingers and reads the mask that comes out. Most tests build
 * a Screen, which sets up a photo, its cut-out and the view in a window, send touches through its
 * driver, and look up mask values by points of the view. Touches are given in window points and
 * lie 45 to the right of and 150 below those of the view. Two tests are about the rim, the
 * corrected colours along the edge of the subject: one computes it directly, the other resizes the
 * view while it is being worked out.
 */
#include "MaskableView/MaskableView.h"

#include "MaskableView/rimOfSubject.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/ScreenDriver.h"

#include <QElapsedTimer>
#include <QPainter>

#include <gtest/gtest.h>

namespace {

using BrushKind = MaskableView::BrushKind;

// A photo of 800 × 1200 on 300 × 450 points: a red disc on green ground.
class Screen {
public:
    // A point is 800 / 300 = 2⅔ pixels. The disc, at pixel 400, 600 with a radius of 300, is
    // therefore centred at 150, 225 in the view and 195, 375 in the window, with a radius of 112.5
    // points.
    Screen() {
        QImage picture(800, 1200, QImage::Format_RGB32);
        picture.fill(QColor(40, 120, 60));
        QImage cut(picture.size(), QImage::Format_Grayscale8);
        cut.fill(0);
        // The same ellipse goes into both images, so the edge of the mask lies exactly on the edge
        // of the disc in the photo.
        for (QImage* each : {&picture, &cut}) {
            QPainter painter(each);
            painter.setRenderHint(QPainter::Antialiasing);
            painter.setPen(Qt::NoPen);
            painter.setBrush(each == &cut ? QColor(Qt::white) : QColor(200, 40, 30));
            painter.drawEllipse(QPoint(400, 600), 300, 300);
        }
        driver.window().addSubview(view);
        view->setShowBlurImage(false);
        view->setHighResOriginalImage(make<UIImage>(make<CGImage>(picture)));
        view->maskingAvailable = true;
        view->setMask(make<CGImage>(cut));
        // The reference is taken from the current mask, so the mask has to be set first. It stays
        // the disc even when a test sets another mask later.
        view->setSmartReferenceMask(view->currentMask());
        view->setBrushSize(40);
        // Both handlers hold on to this object, so a Screen has to stay where it was made.
        view->willBeginStroke = [this] { ++begun; };
        view->didCommitStroke = [this] { ++committed; };
        driver.wait(0.1);
    }

    // Takes points of the view and returns the mask there: 150, 225 becomes pixel 400, 600. 255 is
    // kept, 0 is erased.
    int kept(double x, double y) const {
        const QImage mask = view->currentMask()->pixels();
        return mask.constScanLine(int(y * 1200 / 450))[int(x * 800 / 300)];
    }

    ScreenDriver driver;
    const Ref<MaskableView> view = make<MaskableView>(CGRect(45, 150, 300, 450));
    int begun = 0, committed = 0;
};

} // namespace

TEST(MaskableView, EachBrushPaintsInItsOwnWay) {
    struct Case {
        BrushKind kind;
        double strength;
        UIColor color;
        // Of the disc, and of the ground that was restored before.
        int disc, ground;
    };
    const UIColor green(40 / 255.0, 120 / 255.0, 60 / 255.0);
    // The smart brush spares the disc, as the reference holds it back to 255 × 0.82 = 209. The
    // colour brush has the green of the ground and leaves the red disc alone. The hard one at a
    // strength of 0.1 leaves 43 of 100, that is 109.
    for (const Case& each :
         {Case{BrushKind::soft, 1, {}, 15, 15}, Case{BrushKind::hard, 1, {}, 0, 0},
          Case{BrushKind::hard, 0.1, {}, 255 * 43 / 100, 255 * 43 / 100}, Case{BrushKind::smart, 1, {}, 209, 15},
          Case{BrushKind::color, 0.3, green, 255, 15}, Case{BrushKind::airbrush, 0.5, {}, 15, 15}}) {
        Screen screen;
        QImage all(800, 1200, QImage::Format_Grayscale8);
        all.fill(255);
        // The whole photo is kept here, ground and all, while the reference still knows the disc
        // alone. This lets the smart brush tell the two apart.
        screen.view->setMask(make<CGImage>(all));
        screen.view->brushKind = each.kind;
        screen.view->setBrushStrength(each.strength);
        screen.view->setBrushColor(each.color);
        // In the view this runs from 150, 40 down to 150, 190. The disc begins at y = 112.5, so
        // one stroke crosses both the ground, read at 75, and the disc, read at 150.
        screen.driver.drag({195, 190}, {0, 150}, 0.5);
        const std::string name = MaskableView::title(each.kind).toStdString();
        EXPECT_NEAR(screen.kept(150, 150), each.disc, 16) << name;
        EXPECT_NEAR(screen.kept(150, 75), each.ground, 16) << name;
        // 25 points beside the way is outside the brush, whose size of 40 means a radius of 20.
        EXPECT_EQ(screen.kept(150 + 25, 100), 255) << name;
        EXPECT_EQ(screen.committed, 1) << name;
    }
}

TEST(MaskableView, AStrokeLeavesAllElseAsFineAsItWas) {
    Screen screen;
    QImage fine(800, 1200, QImage::Format_Grayscale8);
    for (int y = 0; y < 1200; ++y)
        for (int x = 0; x < 800; ++x)
            fine.scanLine(y)[x] = (x + y) % 2 ? 255 : 0;
    screen.view->setMask(make<CGImage>(fine));
    screen.view->brushKind = BrushKind::hard;
    screen.driver.drag({195, 375}, {30, 0});
    const QImage after = screen.view->currentMask()->pixels();
    // The stroke goes from pixel 400 to 480 at a height of 600. The radius of 20 points is 53.3
    // pixels, rounded up to 55 on all sides.
    const QRect touched(400 - 55, 600 - 55, 80 + 110, 110);
    for (int y = 0; y < 1200; ++y)
        for (int x = 0; x < 800; ++x)
            if (!touched.contains(x, y))
                ASSERT_EQ(after.constScanLine(y)[x], fine.constScanLine(y)[x]) << x << ' ' << y;
    EXPECT_EQ(screen.kept(160, 225), 0);
}

TEST(MaskableView, ATapIsOneDabAndASecondFingerTakesItBack) {
    Screen screen;
    screen.view->brushKind = BrushKind::hard;
    screen.driver.tap({195, 375});
    EXPECT_EQ(screen.committed, 1);
    EXPECT_EQ(screen.kept(150, 225), 0);
    // Two points beyond the radius of 20, and still on the disc, which was kept before.
    EXPECT_EQ(screen.kept(150 + 22, 225), 255);

    const Ref<CGImage> before = screen.view->currentMask();
    screen.driver.touchDown({195, 300});
    screen.driver.moveTo({195, 330});
    screen.driver.save("cutout-brush");
    // The second finger comes and goes while the first is still down. Lifting the first one
    // afterwards must not commit the stroke after all.
    screen.driver.window().sendTouches({{7, UITouch::Phase::began, {250, 300}}}, screen.driver.clock().mediaTime());
    screen.driver.window().sendTouches({{7, UITouch::Phase::ended, {250, 300}}}, screen.driver.clock().mediaTime());
    screen.driver.touchUp();
    // Compares the objects and not their pixels: the very mask from before has to be back.
    EXPECT_EQ(screen.view->currentMask(), before);
    // The tap and the stroke that was taken back have both begun, but only the tap was committed.
    EXPECT_EQ(screen.begun, 2);
    EXPECT_EQ(screen.committed, 1);

    screen.view->maskingAvailable = false;
    screen.driver.tap({195, 300});
    EXPECT_EQ(screen.view->currentMask(), before);
}

TEST(MaskableView, TheBrushKeepsItsSizeOnTheScreen) {
    Screen screen;
    screen.view->brushKind = BrushKind::hard;
    // The view grows around its centre, which is where the finger goes down, so the dab is still
    // at 150, 225 in the view.
    screen.view->setTransform(CGAffineTransform::scale(4, 4));
    screen.view->setCanvasScale(4);
    screen.view->updatePreviewMask();
    screen.driver.touchDown({195, 375});
    screen.driver.save("cutout-brush-near");
    screen.driver.touchUp();
    // At four times the size, a radius of 20 points on the screen covers 5 points of the view: 4
    // is inside, 6 is outside.
    EXPECT_EQ(screen.kept(150 + 4, 225), 0);
    EXPECT_EQ(screen.kept(150 + 6, 225), 255);
}

TEST(MaskableView, TheRimGetsTheColoursOfTheSubject) {
    const auto disc = [](QColor ground, QColor color, QImage::Format format) {
        QImage image(600, 600, format);
        image.fill(ground);
        QPainter painter(&image);
        painter.setPen(Qt::NoPen);
        painter.setBrush(color);
        painter.drawEllipse(QPoint(300, 300), 200, 200);
        // Shrinking to a sixth and enlarging again leaves a soft edge several pixels wide, in
        // which photo and mask blend alike.
        return image.scaled(100, 100, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
            .scaled(600, 600, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    };
    const QImage photo = disc(Qt::white, QColor(200, 40, 30), QImage::Format_RGB32);
    QImage mask = disc(Qt::transparent, Qt::white, QImage::Format_ARGB32_Premultiplied);
    // One pixel well inside the disc gets an alpha of 252, as strokes may leave it. It must not be
    // taken for part of the rim.
    mask.setPixel(300, 250, qPremultiply(qRgba(255, 255, 255, 252)));
    const QImage rim = rimOfSubject(*make<CGImage>(photo), {0, 0, 1, 1}, mask)->pixels();
    EXPECT_EQ(qAlpha(rim.pixel(300, 300)), 0) << "There the photo is right";
    EXPECT_EQ(qAlpha(rim.pixel(300, 250)), 0) << "and here, where strokes have left nearly all of it";
    double before = 0, after = 0;
    int count = 0;
    for (int x = 0; x < 300; ++x) {
        // Row 300 crosses the left edge of the disc near x = 100. Pixels with an alpha from 60 to
        // 200 are counted, the middle of the soft edge.
        if (const int alpha = qAlpha(mask.pixel(x, 300)); alpha < 60 || alpha > 200) continue;
        before += qGreen(photo.pixel(x, 300));
        after += qGreen(rim.pixel(x, 300));
        ++count;
    }
    // Makes sure that there was an edge to measure, and keeps the averages below from dividing by
    // zero.
    ASSERT_GT(count, 1);
    EXPECT_GT(before / count, 100);
    // Green is 255 in the white ground and 40 in the subject. The photo mixes the two along the
    // edge; the rim has to come close to the 40.
    EXPECT_LT(after / count, 60);
}

// It is worked out in the background, and the window may have another size when it comes.
TEST(MaskableView, ALateRimLiesAroundTheSubjectOfNow) {
    Screen screen;
    screen.view->setMask(screen.view->currentMask());
    // Half the size, and set right after the mask, so that a rim still being worked out for the
    // old size would arrive in the smaller view.
    screen.view->setFrame({45, 150, 150, 225});
    screen.driver.wait(0);
    QElapsedTimer time;
    time.start();
    bool isPlain = true;
    runUntil([&] {
        // The disc is now centred at 120, 262.5 with a radius of 56. The corners of a square of 70
        // are 49.5 from its middle, so it lies wholly on the disc and has to be plain red.
        const QImage disc = screen.driver.picture(1).copy(120 - 35, 262 - 35, 70, 70);
        QImage plain(disc.size(), disc.format());
        plain.fill(QColor(200, 40, 30));
        // Stays false once a picture was not plain, so a rim that flashes up for a moment is
        // caught too. Without one, the loop ends after a second.
        isPlain = isPlain && disc == plain;
        return !isPlain || time.elapsed() > 1000;
    });
    EXPECT_TRUE(isPlain);
}

TEST(MaskableView, InvertsAndGoesBack) {
    Screen screen;
    const Ref<CGImage> before = screen.view->currentMask();
    screen.view->invertMask();
    EXPECT_EQ(screen.kept(150, 225), 0);
    EXPECT_EQ(screen.kept(5, 5), 255);
    screen.driver.wait(0.1);
    screen.driver.save("cutout-inverted");
    // Going back works only if inverting has made a new mask and left the pixels of the old one as
    // they were.
    screen.view->setMask(before);
    EXPECT_EQ(screen.kept(150, 225), 255);
}
