/*
 * Lets a yellow square turn to dust on a test screen and measures how much of it is left. The
 * layer gets its item before it is on screen, then has to lose a visible part at every look,
 * report once that it is empty and drop its sublayers.
 */
#include "DustEffect/DustEffectLayer.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

namespace {

// How much is to be seen of a yellow square, in parts of it.
double left(ScreenDriver& screen) {
    const QImage picture = screen.picture(1);
    double sum = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            sum += qRed(picture.pixel(x, y));
    // Only red is summed, which is 255 in a whole yellow pixel. A full square of 200 by 200 gives
    // 1.
    return sum / 255 / (200 * 200);
}

} // namespace

TEST(Dust, APictureBlowsAwayAndTheLayerTellsItOnce) {
    ScreenDriver screen;
    const auto dust = make<DustEffectLayer>();
    dust->setFrame(screen.window().bounds());
    int emptied = 0;
    dust->becameEmpty = [&] { ++emptied; };
    QImage square(400, 400, QImage::Format_ARGB32_Premultiplied);
    square.fill(QColor(255, 220, 80));
    // 400 pixels at scale 2 make the 200 points of the frame.
    dust->addItem(make<UIImage>(make<CGImage>(square), 2), {60, 300, 200, 200});
    screen.wait(5);
    screen.window().layer()->addSublayer(dust);
    screen.wait(0.05);
    EXPECT_NEAR(left(screen), 1, 0.03) << "It has waited to be seen";
    double before = 1;
    for (const char* name : {"dust-1", "dust-2", "dust-3"}) {
        screen.wait(0.9);
        screen.save(name);
        const double now = left(screen);
        EXPECT_LT(now, before - 0.05) << name;
        before = now;
    }
    // About 2.75 seconds on screen are still too early; 1.5 more must be enough.
    EXPECT_EQ(emptied, 0);
    screen.wait(1.5);
    EXPECT_EQ(emptied, 1);
    EXPECT_EQ(left(screen), 0);
    EXPECT_TRUE(dust->sublayers().empty());
}
