/*
 * Plays small animations in a view on a driven screen and compares the frame index and the
 * brightness of the view's middle with the time gone by. Frames are decoded apart from the
 * screen's clock, so waitForFrame() first waits for enough of them to be at hand and then lets one
 * frame's length pass. Without that order a late frame would make the timing checks fail by
 * chance.
 */
#include "animated-image/ZqAnimatedImageView.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

namespace {

// Each frame is 0.1 seconds long and brighter than the one before.
Ref<ZqImage> moving(int frames, int loopCount) {
    ZqImageEncoder encoder(ZqImageType::png);
    encoder.loopCount = loopCount;
    for (int i = 0; i < frames; ++i) {
        // With three frames the grays are 85, 170 and 255, so the brightness alone tells which
        // frame is shown.
        encoder.addImage(UIGraphicsImageRenderer({40, 40}, 1).image([&](CGContext& context) {
            context.fill({0, 0, 40, 40}, UIColor::gray((i + 1.0) / frames));
        }),
                         0.1);
    }
    return ZqImage::fromData(encoder.encode());
}

class AnimatedImageView : public testing::Test {
protected:
    ScreenDriver screen;
    Ref<ZqAnimatedImageView> view = make<ZqAnimatedImageView>();

    AnimatedImageView() {
        view->setFrame({10, 10, 40, 40});
        screen.window().addSubview(view);
    }

    // Time goes by for as long as a frame is shown, with so many others at hand.
    void waitForFrame(int others = 1) {
        // If this fails it ends only the helper. The test itself goes on to its next check.
        ASSERT_TRUE(runUntil([&] { return view->bufferedFrameCount() >= others; }));
        screen.wait(0.1);
    }
    // The view begins at 10 and is 40 wide, so 30 is its middle in both directions.
    int brightness() { return qRed(screen.picture(1).pixel(30, 30)); }
};

TEST_F(AnimatedImageView, PlaysByItselfAndStaysOnTheLastFrame) {
    // A loop count of 2 means two rounds in all, and not two more after the first.
    view->setImage(moving(3, 2));
    EXPECT_TRUE(view->isAnimating());
    for (int round = 0; round < 2; ++round) {
        for (int frame = 0; frame < 3; ++frame) {
            EXPECT_EQ(view->currentAnimatedImageIndex(), frame);
            EXPECT_NEAR(brightness(), 85 * (frame + 1), 1);
            // They are kept, and one more is read for each that is shown.
            waitForFrame(round == 0 ? frame + 1 : 3);
        }
    }
    // The rounds are over, and the view rests on the last frame. Starting it again goes back to
    // the first.
    EXPECT_FALSE(view->isAnimating());
    EXPECT_EQ(view->currentAnimatedImageIndex(), 2);

    view->startAnimating();
    screen.wait(0.02);
    EXPECT_EQ(view->currentAnimatedImageIndex(), 0);
    EXPECT_TRUE(view->isAnimating());
}

TEST_F(AnimatedImageView, RestsOutsideOfAWindow) {
    // A loop count of 0 never ends by itself, so only the missing window can be what stops it.
    view->setImage(moving(3, 0));
    view->removeFromSuperview();
    EXPECT_FALSE(view->isAnimating());
    screen.window().addSubview(view);
    EXPECT_TRUE(view->isAnimating());
}

TEST_F(AnimatedImageView, PicturesInARowComeBeforeOneThatMoves) {
    const auto gray = [](double tone) {
        return UIGraphicsImageRenderer({40, 40}, 1).image([&](CGContext& context) {
            context.fill({0, 0, 40, 40}, UIColor::gray(tone));
        });
    };
    view->setImage(moving(3, 0));
    // Two pictures in 0.2 seconds get 0.1 each. The looks at 0.05 and 0.15 fall into the middle of
    // each, and at 0.25 the single round is over.
    view->setAnimationDuration(0.2);
    view->setAnimationRepeatCount(1);
    view->setAnimationImages({gray(0), gray(1)});
    EXPECT_TRUE(view->isAnimating());
    screen.wait(0.05);
    EXPECT_EQ(brightness(), 0);
    screen.wait(0.1);
    EXPECT_EQ(brightness(), 255);
    screen.wait(0.1);
    EXPECT_FALSE(view->isAnimating());
    // The moving image waits at its first frame, whose gray is 85, while the row of pictures has
    // been shown.
    EXPECT_NEAR(brightness(), 85, 1) << "the image itself";

    // Without the row the moving image takes over again by itself, and one frame's time later it
    // has gone from index 0 to 1.
    view->setAnimationImages({});
    EXPECT_TRUE(view->isAnimating());
    waitForFrame();
    EXPECT_EQ(view->currentAnimatedImageIndex(), 1);
}

TEST_F(AnimatedImageView, GoesToAnyFrame) {
    view->setImage(moving(5, 0));
    view->stopAnimating();
    view->setCurrentAnimatedImageIndex(3);
    screen.wait(0.02);
    // Index 3 is the fourth of five grays: 255 * 4 / 5 = 204.
    EXPECT_NEAR(brightness(), 204, 1);
    // The indexes go from 0 to 4, so 5 is ignored and the view stays where it was.
    view->setCurrentAnimatedImageIndex(5);
    EXPECT_EQ(view->currentAnimatedImageIndex(), 3);
}

TEST_F(AnimatedImageView, StillImagesStandStill) {
    view->setImage(UIGraphicsImageRenderer({40, 40}, 1).image([](CGContext& context) {
        context.fill({0, 0, 40, 40}, UIColor::white());
    }));
    // Starting has no effect on an image without frames, and its picture stays in view.
    view->startAnimating();
    screen.wait(0.02);
    EXPECT_FALSE(view->isAnimating());
    EXPECT_EQ(brightness(), 255);
}

TEST_F(AnimatedImageView, KeepsNoMoreFramesThanAllowed) {
    // Room for two frames of 6400 bytes each, set before the image so that it holds from the first
    // frame on.
    view->maxBufferSize = 2 * 40 * 40 * 4;
    view->setImage(moving(8, 0));
    // Twenty steps through eight frames go round more than twice, so frames that were dropped have
    // to be read again within the same limit.
    for (int i = 0; i < 20; ++i) {
        waitForFrame();
        EXPECT_LE(view->bufferedFrameCount(), 2);
    }
}

} // namespace
