/*
 * Puts coloured squares into a room made from a flat photo and checks that what is drawn, what a
 * ray hits and what is recorded agree. The Room fixture owns the view and its session; put() sends
 * a ray through a screen point and fixes a square where it lands, and goTo() moves the eye. Time
 * passes only through wait(), so animations and counts of pictures can be compared with exact
 * moments. Tests then read pixels back from the view or the window.
 */
#include "platform/graphics/CGImage.h"
#include "platform/layers/draw.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/scene/ARSCNView.h"
#include "platform/scene/SCNPlane.h"
#include "platform/scene/SceneRecording.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/WaitFor.h"
#include "tests/support/difference.h"

#include <QPainter>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <numbers>
#include <random>

using namespace Qt::StringLiterals;

namespace {

class Looks final : public Object, public ARSCNViewDelegate {
public:
    // Called before each picture, so the count tells whether the view is drawing at all.
    void willShowPicture() override { ++pictures; }
    int pictures = 0;
};

// The upper 730 rows are wall and the rest is floor; the marks further down are sorted by the same
// limit. Both colours are dull, which sets them apart from the bright things put into the room.
QImage photo() {
    QImage picture(1600, 1000, QImage::Format_RGB32);
    QPainter painter(&picture);
    painter.fillRect(0, 0, 1600, 730, QColor(120, 120, 110));
    painter.fillRect(0, 730, 1600, 270, QColor(70, 60, 50));
    return picture;
}

// A room of grey floor and wall on the screen.
class Room : public ScreenDriver {
public:
    explicit Room(const QImage& picture = photo())
        : view(make<ARSCNView>(CGRect(0, 0, 390, 693))) {
        // The delegate is declared before the view and so exists by now. The photo has to be set
        // before the session runs.
        view->delegate = looks;
        view->session->setPhoto(make<CGImage>(picture));
        view->session->run();
        window().addSubview(view);
        wait(0.2);
    }

    // On whatever is seen at a point, as it lies there.
    Ref<SCNNode> put(CGPoint point, const UIColor& color, double side) {
        // The point must lie on the wall or the floor: an empty query or an empty list of hits is
        // not handled here.
        const auto results = view->session->raycast(view->raycastQuery(point).value());
        const auto holder = make<SCNNode>();
        holder->setWorldTransform(results.front()->worldTransform);
        const auto plane = make<SCNNode>(make<SCNPlane>(side, side, color));
        // A plane stands upright in its own x and y; a quarter turn back about x lays it flat onto
        // the surface described by the holder.
        plane->setEulerAngles({-std::numbers::pi / 2, 0, 0});
        holder->addChildNode(plane);
        view->rootNode->addChildNode(holder);
        // The plane is returned, not its holder, so a later change of position counts from the
        // spot that was hit and along its surface.
        return plane;
    }
    // One of ten places around the room.
    void goTo(int place) {
        // Steps ahead and to the right, turns to the left and up.
        constexpr std::array<std::array<double, 4>, 10> ways{{{0.2, 0, 0, 0},
                                                              {0, 0.3, 0.2, 0},
                                                              {0.3, 0, 0, -0.2},
                                                              {0, -0.4, -0.3, 0},
                                                              {0.2, 0, 0, -0.3},
                                                              {-0.3, 0, 0.1, 0.1},
                                                              {0, 0.5, 0.1, 0},
                                                              {-0.2, 0, -0.2, 0.1},
                                                              {0.6, -0.4, 0.2, -0.3},
                                                              {-0.4, 0, -0.1, 0.2}}};
        // The steps are relative to where the eye is now. A place is reached as intended only
        // after the ones before it, so tests go from 0 to 9 in order.
        const auto [ahead, right, left, up] = ways[std::size_t(place)];
        view->session->walk(ahead, right);
        wait(0.7);
        view->session->turn(left, up);
        wait(0.2);
    }

    const Ref<Looks> looks = make<Looks>();
    const Ref<ARSCNView> view;
};

bool isClose(QColor a, QColor b) {
    // The three differences are added up: 4 + 4 + 3 = 11 is close, 4 + 4 + 4 = 12 is not.
    return std::abs(a.red() - b.red()) + std::abs(a.green() - b.green()) + std::abs(a.blue() - b.blue()) < 12;
}

} // namespace

TEST(SceneTest, aRayHitsWhatIsSeenThere) {
    Room room;
    std::map<Ref<SCNNode>, QColor> things;
    // A fixed seed gives the same room in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int i = 0; i < 14; ++i) {
        const UIColor color = UIColor::hsb(i / 14.0, 1, 1);
        const CGPoint place{60.0 + double(random() % 270), 200.0 + double(random() % 450)};
        const auto thing = room.put(place, color, 0.2 + 0.02 * i);
        // Four rendering orders among fourteen things let some be drawn over others regardless of
        // depth, and the hit test has to follow that.
        thing->setRenderingOrder(int(random() % 4));
        // The same hue as above, kept as a QColor to compare with pixels.
        things[thing] = QColor::fromHsvF(float(i) / 14, 1, 1);
    }
    for (int place = 0; place < 10; ++place) {
        room.goTo(place);
        const QImage picture = room.view->picture(1);
        if (place == 5) room.save("scene-things");
        int hits = 0;
        for (int y = 5; y < 690; y += 23) {
            for (int x = 5; x < 385; x += 19) {
                const QColor seen = picture.pixelColor(x, y);
                // Edges are a mixture.
                if (!isClose(seen, picture.pixelColor(x - 2, y - 2)) ||
                    !isClose(seen, picture.pixelColor(x + 2, y + 2)))
                    continue;
                // Half a pixel is added because pixelColor names a whole pixel, while the ray goes
                // through a point, here its middle.
                const auto found = room.view->nodesAt({x + 0.5, y + 0.5});
                // The things have a saturation near 255; the wall has about 21 and the floor about
                // 73.
                const bool isThing = seen.saturation() > 200;
                ASSERT_EQ(!found.empty(), isThing) << place << ": " << x << ", " << y;
                if (!isThing) continue;
                ++hits;
                // The first node found must be the one on top, the one whose colour is seen.
                ASSERT_TRUE(isClose(things[found.front()], seen)) << place << ": " << x << ", " << y;
            }
        }
        // Guards against a place from which nothing is in view, where the comparisons would prove
        // little.
        EXPECT_GT(hits, 10);
    }
}

// The photo has marks; what is put on one covers it from everywhere.
TEST(SceneTest, thingsStayWhereTheyLie) {
    QImage marked = photo();
    constexpr int size = 26;
    const std::array marks{QPoint(760, 820), QPoint(900, 860), QPoint(800, 400), QPoint(700, 640)};
    for (const QPoint& mark : marks)
        QPainter(&marked).fillRect(mark.x() - size / 2, mark.y() - size / 2, size, size, Qt::red);
    Room room(marked);
    room.save("scene-marks");
    for (const QPoint& mark : marks) {
        const RoomPhoto& known = *room.view->session->room();
        const RoomPhoto::Part part = mark.y() < 730 ? known.onWall() : known.onFloor();
        // The part's transform counts rows from its own top edge, so the offset of the part within
        // the photo is taken off.
        const double x = mark.x(), y = mark.y() - part.pixels.minY();
        const CATransform3D& t = part.toRoom;
        // The transform has perspective: the mapped point must be divided by its fourth
        // coordinate. The term for m34 is missing because z is 0.
        const SCNVector3 place = mapped({x, y, 0}, t) * (1 / (x * t.m14 + y * t.m24 + t.m44));
        // Goes from the room to the screen and back by a ray. The square covers the mark only if
        // the photo's transform, the projection and the ray agree.
        room.put(room.view->projectPoint(place), UIColor(0, 1, 0), 0.14);
    }
    // The green squares do not count as red, nor do the dull colours of the photo.
    const auto isRed = [](QColor color) { return color.red() > 200 && color.green() < 60; };
    for (int place = 0; place < 10; ++place) {
        room.goTo(place);
        const QImage picture = room.view->picture(1);
        if (place == 4) room.save("scene-marks-covered");
        int red = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                red += isRed(picture.pixelColor(x, y));
        EXPECT_EQ(red, 0) << place;
    }
}

TEST(SceneTest, theEyeStopsWhereThePhotoEnds) {
    Room room;
    // Magenta occurs nowhere in the photo, so it shows wherever the photo does not reach.
    room.window().setBackgroundColor(UIColor(1, 0, 1));
    const auto places = [&] { return room.view->session->currentFrame()->camera->transform; };
    // Requests far beyond the photo, one after another from wherever the last one ended; the
    // session has to shorten them.
    for (const auto& [left, up, ahead, right] : std::vector<std::array<double, 4>>{{2, 0, 0, 0},
                                                                                   {-4, 0, 0, 0},
                                                                                   {0, 2, 0, 0},
                                                                                   {0, -2, 0, 0},
                                                                                   {0, 0, 9, 0},
                                                                                   {0, 0, -9, 0},
                                                                                   {0, 0, 0, 9},
                                                                                   {1, 1, 1, -9},
                                                                                   {0, -1, 2, 0}}) {
        const CATransform3D before = places();
        room.view->session->turn(left, up);
        room.view->session->walk(ahead, right);
        room.wait(1);
        const QImage picture = room.picture(1);
        for (int i = 0; i < 690; ++i) {
            // Only the outermost columns are looked at, 0 and 389 of a view 390 wide, since a gap
            // at the side would begin there.
            EXPECT_FALSE(isClose(picture.pixelColor(0, i), Qt::magenta));
            EXPECT_FALSE(isClose(picture.pixelColor(389, i), Qt::magenta));
        }
        EXPECT_GT(translation(places()).z, -1.8) << "before the wall";
        // Being stopped must not mean being stuck: a request to go ahead still has to change the
        // camera.
        if (ahead > 0) EXPECT_NE(before, places());
    }
    room.save("scene-edge");
}

TEST(SceneTest, nothingRunsWhileNothingMoves) {
    Room room;
    const auto thing = room.put({195, 600}, UIColor(1, 1, 0), 0.2);
    // Lets the pictures caused by putting the thing there run out before counting.
    room.wait(2);
    const int before = room.looks->pictures;
    room.wait(2);
    EXPECT_EQ(room.looks->pictures, before);

    // A second of movement has sixty pictures.
    SCNTransaction::begin();
    SCNTransaction::setAnimationDuration(1);
    bool isOver = false;
    SCNTransaction::setCompletionBlock([&] { isOver = true; });
    thing->setPosition({0.3, 0, 0});
    SCNTransaction::commit();
    room.wait(0.5);
    // Halfway through the second, half of 0.3 is reached. The node itself already has its final
    // position; only the presentation moves.
    EXPECT_NEAR(translation(thing->presentationTransform(room.clock().mediaTime())).x, 0.15, 0.01);
    EXPECT_FALSE(isOver);
    room.wait(0.6);
    EXPECT_TRUE(isOver);
    // Sixty pictures for the second of movement and one for the final state, give or take 2. The
    // same count a second later shows that drawing has stopped again.
    EXPECT_NEAR(room.looks->pictures - before, 61, 2);
    room.wait(1);
    EXPECT_NEAR(room.looks->pictures - before, 61, 2);
}

TEST(SceneTest, actionsFollowOneAnother) {
    Room room;
    const auto thing = room.put({195, 600}, UIColor(1, 1, 0), 0.2);
    std::vector<double> elapsed;
    thing->runAction(
        SCNAction::sequence({SCNAction::wait(0.5), SCNAction::fadeOpacity(0.2, 1),
                             SCNAction::custom(0.25, [&](SCNNode&, double time) { elapsed.push_back(time); })}),
        u"show"_s);
    room.wait(0.4);
    EXPECT_EQ(thing->opacity(), 1);
    room.wait(0.6);
    // The fade runs from 0.5 to 1.5 seconds. After one second it is half done: 1 - 0.8 / 2 = 0.6.
    EXPECT_NEAR(thing->opacity(), 0.6, 0.03);
    room.wait(1);
    EXPECT_EQ(thing->opacity(), 0.2);
    ASSERT_FALSE(elapsed.empty());
    // The custom action must be called a last time with its full duration, not just with the last
    // step before it.
    EXPECT_EQ(elapsed.back(), 0.25);
    EXPECT_FALSE(thing->hasAction(u"show"_s));

    thing->runAction(
        SCNAction::repeatForever(SCNAction::sequence({SCNAction::fadeOpacity(1, 0.5), SCNAction::fadeOpacity(0, 0.5)})),
        u"pulse"_s);
    room.wait(10.5);
    // A round takes one second, so after 10.5 the eleventh has just finished fading in.
    EXPECT_NEAR(thing->opacity(), 1, 0.05);
    thing->removeAction(u"pulse"_s);
    const double before = thing->opacity();
    room.wait(0.5);
    // Removing an action leaves the opacity where it was; it neither finishes the fade nor goes
    // back.
    EXPECT_EQ(thing->opacity(), before);
}

TEST(SceneTest, picturesAndFilmsShowWhatIsSeen) {
    Room room;
    for (int i = 0; i < 6; ++i)
        room.put({60.0 + 50 * i, 250.0 + 70 * i}, UIColor::hsb(i / 6.0, 0.7, 0.9), 0.3);
    room.wait(1);
    // At scale 2 the view of 390 by 693 covers 780 by 1386 pixels; the rest of the window is cut
    // away.
    const QImage shown = room.picture(2).copy(0, 0, 780, 1386);
    EXPECT_LT(difference(room.view->picture(2), shown), 0.01);

    const QTemporaryDir folder;
    const QUrl url = QUrl::fromLocalFile(folder.filePath(u"film.mov"_s));
    const auto recording = make<SceneRecording>(room.view, url, QSize(900, 1600));
    room.wait(0.5);
    room.view->session->turn(0.2, 0);
    room.view->session->walk(0.4, 0);
    room.wait(1);
    // The film can be read only once the recording has finished writing. It lasts 0.5 + 1 seconds,
    // the time waited since it began.
    waitFor(recording->finish());
    const auto film = make<AVURLAsset>(url);
    EXPECT_NEAR(film->duration().seconds(), 1.5, 0.1);
    const auto pictures = make<AVAssetImageGenerator>(film);
    // Without zero tolerance the generator may return a neighbouring picture instead of the one
    // asked for.
    pictures->requestedTimeToleranceBefore = pictures->requestedTimeToleranceAfter = CMTime::zero;
    const auto end = pictures->copyCGImage(film->duration() - CMTime::fromSeconds(0.02, 600));
    QImage seen(900, 1600, QImage::Format_ARGB32_Premultiplied);
    const double scale = 1600 / room.view->bounds().height();
    // The film fills its height, at 1600 / 693 = 2.309 pixels a unit, so 900 pixels show 389.8 of
    // the 390 units. The remainder is cut equally from both sides.
    draw(room.view->scene(), 0, seen, scale, {(390 - 900 / scale) / 2, 0, 900 / scale, 693});
    // The limit is wider than for the still picture, since the film has been encoded. The first
    // picture must differ clearly, or a film without the movement would pass as well.
    EXPECT_LT(difference(end->pixels(), seen), 3);
    EXPECT_GT(difference(pictures->copyCGImage(CMTime::zero)->pixels(), seen), 10) << "it began elsewhere";
}
