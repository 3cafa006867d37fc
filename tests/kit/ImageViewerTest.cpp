/*
 * Tests the full screen image viewer as a user meets it: a tap on a thumbnail opens it, and a tap,
 * Esc, a long drag or a fling closes it. The fixture puts an orange thumbnail on a white screen,
 * so the colour of a single pixel tells whether the image, the viewer's black or the screen below
 * is seen there. Waits let animations end before a pixel is read.
 */
#include "OrvaneKit/KbImageViewerController.h"
#include "OrvaneKit/StyleObject.h"
#include "platform/graphics/CGImage.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

namespace {

Ref<UIImage> orangePicture(int width, int height) {
    QImage pixels(width, height, QImage::Format_ARGB32_Premultiplied);
    pixels.fill(QColor(255, 140, 0));
    return make<UIImage>(make<CGImage>(pixels));
}

class ImageViewerTest : public testing::Test {
protected:
    // The members declared below are ready when this body runs. The picture, 800 by 600, has the
    // same shape as the thumbnail, 120 by 90.
    ImageViewerTest() {
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::white());
        style(thumbnail).frame({20, 100, 120, 90}).image(orangePicture(800, 600)).cornerRadius(12).previewImageOnTap();
        root->view()->addSubview(thumbnail);
    }

    // A failed ASSERT leaves only this helper, not the test that called it.
    void open() {
        screen.tap(CGPoint(80, 140));
        screen.wait(0.3);
        ASSERT_TRUE(root->presentedViewController());
    }
    bool isOpen() { return root->presentedViewController() != nullptr; }
    QColor colorAt(int x, int y) { return screen.picture(1).pixelColor(x, y); }

    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
    const Ref<UIImageView> thumbnail = make<UIImageView>();
    const QColor orange{255, 140, 0};
};

} // namespace

TEST_F(ImageViewerTest, theImageGrowsOutOfItsPlaceAndGoesBack) {
    screen.tap(CGPoint(80, 140));
    screen.wait(0.1);
    screen.save("kit-viewer-arriving");
    screen.wait(0.3);
    ASSERT_TRUE(isOpen());
    // The thumbnail is hidden while its image is away, so that it is not seen twice. The image now
    // reaches the left edge at half height, and where the thumbnail stood it is black.
    EXPECT_EQ(thumbnail->alpha(), 0);
    EXPECT_EQ(colorAt(5, 422), orange);
    EXPECT_EQ(colorAt(80, 140), QColor(Qt::black));

    screen.tap(CGPoint(200, 400));
    // It might have become a double tap.
    screen.wait(1);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(thumbnail->alpha(), 1);
    EXPECT_EQ(colorAt(80, 140), orange);
    EXPECT_EQ(colorAt(200, 400), QColor(Qt::white));
}

TEST_F(ImageViewerTest, escClosesIt) {
    open();
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_FALSE(isOpen());
}

TEST_F(ImageViewerTest, aDoubleTapEnlargesAndTheNextOneShowsTheWhole) {
    open();
    screen.doubleTap(CGPoint(200, 422));
    screen.wait(1);
    // This point lay in the black above the image before; now the enlarged image covers it.
    EXPECT_EQ(colorAt(200, 160), orange);
    // The enlarged image moves within the screen.
    screen.drag(CGPoint(200, 422), {0, 300});
    screen.wait(1);
    // The same downward movement would close the viewer if the image were not enlarged.
    EXPECT_TRUE(isOpen());
    screen.doubleTap(CGPoint(200, 422));
    screen.wait(1);
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(colorAt(200, 160), QColor(Qt::black));
    EXPECT_EQ(colorAt(200, 422), orange);
}

TEST_F(ImageViewerTest, aShortDragComesBackALongOneOrAFlingCloses) {
    open();
    // 190 points are too few to close, and the image returns to its place.
    screen.drag(CGPoint(200, 422), {0, 190}, 1);
    screen.wait(0.5);
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(colorAt(5, 422), orange);

    screen.touchDown(CGPoint(200, 422));
    screen.moveTo({200, 500});
    // 228 points from the start, further than the drag that came back.
    screen.moveTo({200, 650});
    screen.save("kit-viewer-dragged");
    // What lies below shines through.
    EXPECT_GT(colorAt(380, 20).red(), 40);
    // The finger rests before it lifts, so distance alone closes the viewer, not speed.
    screen.wait(0.2);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_FALSE(isOpen());

    open();
    // 150 points are fewer than the 190 that came back above; here it is the speed that closes.
    screen.fling(CGPoint(200, 422), {0, 150});
    screen.wait(0.5);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(thumbnail->alpha(), 1);
}

TEST_F(ImageViewerTest, withoutAPlaceToComeFromItArrivesLikeAnyScreen) {
    // Only a picture is given, with no view it belongs to. A fling does not close the viewer then,
    // but a tap still does.
    root->present(make<KbImageViewerController>(KbImageInfo{orangePicture(100, 100)}), true);
    screen.wait(0.5);
    screen.fling(CGPoint(200, 422), {0, -150});
    screen.wait(0.5);
    EXPECT_TRUE(isOpen());
    screen.tap(CGPoint(200, 422));
    screen.wait(1);
    EXPECT_FALSE(isOpen());
}
