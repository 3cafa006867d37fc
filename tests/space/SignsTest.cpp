/*
 * Feeds the focus square and the pin made-up input and reads back what they show. The square gets
 * raycast results and cameras through setState; its position, scale and yaw can be read at once,
 * without a view. Its drawing needs a view and time, so one test waits between states and counts
 * coloured pixels. The pin is moved about in a view of known size and asked for its centre, its
 * angle and whether it hides.
 */
#include "Vantile/space/FocusSquare.h"
#include "Vantile/space/SCNPinView.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/scene/ARSCNView.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

// The turn comes before the translation, so the surface spins on its own spot instead of swinging
// around the origin. A null plane stands for a hit without an anchor.
FocusSquare::State found(const SCNVector3& place, const Eye& eye, const Ref<ARPlaneAnchor>& plane, double turn = 0) {
    const CATransform3D there =
        CATransform3D::rotation(turn, 0, 1, 0).concatenating(CATransform3D::translation(place.x, place.y, place.z));
    return {make<ARRaycastResult>(there, plane), make<ARCamera>(eye, ARCamera::TrackingState::normal)};
}

double yaw(const SCNNode& node) {
    return node.eulerAngles().y;
}

} // namespace

TEST(FocusSquareTest, itEvensOutTheLastPlaces) {
    const ScreenDriver screen;
    const auto square = make<FocusSquare>();
    // The places run from 0 to 10, and 5.5 is the mean of 1 to 10: the oldest has dropped out, as
    // all eleven would give 5.
    for (int i = 0; i < 11; ++i)
        square->setState(found({double(i), 0, 0}, {}, nullptr));
    EXPECT_NEAR(square->position().x, 5.5, 1e-9);
}

TEST(FocusSquareTest, itShrinksLessThanOtherThings) {
    const ScreenDriver screen;
    for (const auto& [away, scale] : {std::pair{0.35, 0.5}, {0.7, 1.0}, {2.7, 1.5}}) {
        // Each distance gets a fresh square, since an old one would mix earlier places into its
        // position. 0.35 gives half the size and 0.7 the full one, but 2.7 gives only 1.5, where
        // plain proportion would give about 3.9.
        const auto square = make<FocusSquare>();
        square->setState(found({0, 0, -away}, {}, nullptr));
        EXPECT_NEAR(square->scale().x, scale, 1e-6);
    }
}

TEST(FocusSquareTest, itTurnsWithTheSurfaceNowAndThen) {
    const ScreenDriver screen;
    const auto square = make<FocusSquare>();
    square->setState(found({}, {}, nullptr, 0.3));
    EXPECT_NEAR(yaw(*square), 0.3, 1e-6) << "at once";
    // One state at 0.3 and 29 at 0.8 leave the yaw alone; the next one lets it follow.
    for (int i = 0; i < 29; ++i)
        square->setState(found({}, {}, nullptr, 0.8));
    EXPECT_NEAR(yaw(*square), 0.3, 1e-6);
    square->setState(found({}, {}, nullptr, 0.8));
    EXPECT_NEAR(yaw(*square), 0.8, 1e-6);
}

TEST(FocusSquareTest, itClosesOnAPlane) {
    ScreenDriver screen;
    const auto view = make<ARSCNView>(CGRect(0, 0, 390, 693));
    QImage grey(800, 1000, QImage::Format_RGB32);
    grey.fill(Qt::darkGray);
    view->session->setPhoto(make<CGImage>(grey));
    view->session->run();
    screen.window().addSubview(view);
    const auto square = make<FocusSquare>();
    view->pointOfView->addChildNode(square);
    screen.wait(0.7);
    screen.save("space-square-open");
    // As many yellow pixels as it has sides.
    const auto ink = [&] {
        // The room is plain grey with a saturation of 0, so it stays below the threshold of 60 and
        // only the coloured sign is counted.
        const QImage picture = view->picture(1);
        int count = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                count += picture.pixelColor(x, y).saturation() > 60;
        return count;
    };
    // Counted while the square still hangs before the eye as a child of pointOfView; below it
    // moves to the root node and gets a plane.
    const int open = ink();
    const auto plane = make<ARPlaneAnchor>(CATransform3D());
    view->rootNode->addChildNode(square);
    const Eye eye{{0, 0.84, 0}, 0, -0.3};
    square->setState(found({0, 0, -1.2}, eye, plane));
    screen.wait(0.6);
    screen.save("space-square-flash");
    screen.wait(0.6);
    screen.save("space-square-closed");
    EXPECT_GT(open, 50);
    EXPECT_GT(ink(), 50);
    screen.wait(1);
    EXPECT_FALSE(square->isMoving(screen.clock().mediaTime())) << "a closed square rests";
    square->setState({});
    screen.wait(0.5);
    EXPECT_TRUE(square->isMoving(screen.clock().mediaTime())) << "an open one pulses";
}

TEST(PinTest, itPointsAtThings) {
    ScreenDriver screen;
    const auto view = make<ARSCNView>(CGRect(0, 0, 400, 600));
    const auto pin = make<SCNPinView>(UIImage::named(u"arPinImage"_s), CGSize(36, 43));
    view->addSubview(pin);
    struct Case {
        CGPoint place, tip;
        double angle;
        bool inFocus;
    };
    pin->setFocusPercentage(0.5);
    using std::numbers::pi;
    // The view's centre is (200, 300). A tip straight below it has the angle 0, one to its right a
    // quarter turn, and x = 900 is held at the edge, 400. The last place is only 10 away from the
    // centre, which counts as in focus and hides the pin.
    for (const auto& [place, tip, angle, inFocus] : std::vector<Case>{{{200, 500}, {200, 500}, 0, false},
                                                                      {{350, 300}, {350, 300}, -pi / 2, false},
                                                                      {{900, 300}, {400, 300}, -pi / 2, false},
                                                                      {{200, 310}, {200, 310}, 0, true}}) {
        // Without this, the focus of one case could carry over into the next.
        pin->resetFocus();
        pin->moveTip(place);
        EXPECT_EQ(pin->center(), tip);
        EXPECT_NEAR(std::atan2(pin->transform().b, pin->transform().a), angle, 1e-9);
        EXPECT_EQ(pin->inFocus(), inFocus);
        EXPECT_EQ(pin->isHidden(), inFocus);
    }
    // Values outside 0 to 1 are clamped to the nearer end.
    pin->setFocusPercentage(1.5);
    EXPECT_EQ(pin->focusPercentage(), 1);
    pin->setFocusPercentage(-0.2);
    EXPECT_EQ(pin->focusPercentage(), 0);
}
