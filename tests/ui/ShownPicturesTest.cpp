/*
 * Renders views to a picture and compares single pixels, to check how images are scaled, stretched
 * and tinted and how a blurring view treats what lies behind it. The tests place a view in the
 * ScreenDriver's window, take a picture at scale 1, where a pixel is a point, and read colours at
 * places chosen close to an expected edge. A two-coloured image serves the image tests, as its
 * seam shows how it was laid out.
 */
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIVisualEffectView.h"
#include "tests/support/ScreenDriver.h"

#include <QColor>

namespace {

// Opaque ARGB values, written as QImage::pixel returns them, so they can be compared directly.
constexpr QRgb red = 0xFFFF0000, blue = 0xFF0000FF, white = 0xFFFFFFFF, green = 0xFF00FF00;

UIColor color(QRgb value) {
    return {qRed(value) / 255.0, qGreen(value) / 255.0, qBlue(value) / 255.0};
}

// Two squares of 20 points side by side.
Ref<UIImage> redAndBlue() {
    QImage pixels(40, 20, QImage::Format_RGB32);
    for (int y = 0; y < 20; ++y) {
        for (int x = 0; x < 40; ++x)
            pixels.setPixel(x, y, x < 20 ? red : blue);
    }
    return make<UIImage>(make<CGImage>(pixels));
}

} // namespace

TEST(ImageViewTest, fillsItsShapeAsItsModeSays) {
    using Mode = UIViewContentMode;
    struct Case {
        Mode mode;
        // Just within the left edge, at the top of the middle, and a quarter to the left of the middle.
        QRgb left, top, quarter;
    };
    // The image is 40 by 20 and the view 100 by 100. Fit scales by 2.5 to 100 by 50, leaving white
    // above y 125. Fill scales by 5 to 200 by 100 and cuts off the sides. Centre keeps the size,
    // so the image covers only x 130 to 170 and y 140 to 160, and all three places are white.
    const Case cases[] = {{Mode::scaleToFill, red, red, red},
                          {Mode::scaleAspectFit, red, white, red},
                          {Mode::scaleAspectFill, red, red, red},
                          {Mode::center, white, white, white}};
    for (const Case& each : cases) {
        ScreenDriver screen;
        screen.window().setBackgroundColor(UIColor::white());
        const auto view = make<UIImageView>(redAndBlue());
        view->setFrame({100, 100, 100, 100});
        view->setContentMode(each.mode);
        screen.window().addSubview(view);
        const QImage picture = screen.picture(1);
        const int mode = int(each.mode);
        EXPECT_EQ(picture.pixel(102, 150), each.left) << mode;
        EXPECT_EQ(picture.pixel(145, 103), each.top) << mode;
        EXPECT_EQ(picture.pixel(125, 150), each.quarter) << mode;
        // In all four modes the seam stays at the view's middle, x 150.
        EXPECT_EQ(picture.pixel(145, 150), red) << mode;
        EXPECT_EQ(picture.pixel(155, 150), blue) << mode;
    }
}

TEST(ImageViewTest, bordersKeepTheirWidth) {
    ScreenDriver screen;
    // The left 20 columns and the right 19 keep their width, so only column 20, a blue one, is
    // stretched. In a view 200 wide the seam stays 20 points from the left, at x 120; plain
    // scaling would move it to x 200.
    const auto view = make<UIImageView>(redAndBlue()->resizableImage({0, 20, 0, 19}));
    view->setFrame({100, 100, 200, 20});
    screen.window().addSubview(view);
    const QImage picture = screen.picture(1);
    EXPECT_EQ(picture.pixel(118, 110), red);
    EXPECT_EQ(picture.pixel(122, 110), blue);
}

TEST(ImageViewTest, templatesTakeTheTintThatTheyInherit) {
    ScreenDriver screen;
    const auto bar = make<UIView>(CGRect(0, 0, 390, 100));
    const auto view = make<UIImageView>(redAndBlue()->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
    bar->addSubview(view);
    screen.window().addSubview(bar);
    // The second colour shows that a view already drawn follows a later change of its parent's
    // tint.
    for (const QRgb tint : {green, blue}) {
        bar->setTintColor(color(tint));
        EXPECT_EQ(screen.picture(1).pixel(10, 10), tint);
    }
    // A tint of its own wins over the inherited one, even when the parent's changes afterwards.
    view->setTintColor(color(red));
    bar->setTintColor(color(green));
    EXPECT_EQ(screen.picture(1).pixel(10, 10), red);
}

// A screen is veiled but for the place that is spoken of.
TEST(VisualEffectViewTest, blursWhatLiesBehindAndHasHoles) {
    ScreenDriver screen;
    screen.window().setBackgroundColor(UIColor::white());
    const auto behind = make<UIView>(CGRect(0, 0, 195, 844));
    behind->setBackgroundColor(color(red));
    screen.window().addSubview(behind);
    const auto glass = make<UIVisualEffectView>(UIBlurEffect{UIBlurEffect::Style::systemUltraThinMaterialDark});
    glass->setFrame(screen.window().bounds());
    screen.window().addSubview(glass);
    const auto greenAt = [&](int x, int y) { return qGreen(screen.picture(1).pixel(x, y)); };

    // Red has no green, white all of it; between them it grows slowly, all under the dark tint.
    EXPECT_LT(greenAt(100, 400), 20);
    // x 195 is the edge between red and white. Blurred, it should be about halfway between the two
    // sides; a sharp edge would match one of them.
    EXPECT_NEAR(greenAt(195, 400), (greenAt(100, 400) + greenAt(300, 400)) / 2, 6);
    EXPECT_LT(greenAt(300, 400), 160);

    const auto hole = make<CAShapeLayer>();
    // With the even-odd rule a point within both rectangles is counted twice and left unfilled.
    // The mask therefore covers the whole glass except the inner square.
    CGPath path = CGPath::rect(glass->bounds());
    path.append(CGPath::rect({150, 500, 90, 90}));
    hole->setPath(path);
    hole->setFillRule(FillRule::evenOdd);
    const auto mask = make<UIView>(glass->bounds(), hole);
    glass->setMask(mask);
    // Both places are in the hole, 5 points to either side of the edge. Exact 0 and 255 mean that
    // neither blur nor tint reaches them.
    EXPECT_EQ(greenAt(190, 545), 0);
    EXPECT_EQ(greenAt(200, 545), 255);
    EXPECT_LT(greenAt(300, 400), 160);
}
