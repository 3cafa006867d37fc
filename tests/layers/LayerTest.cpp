/*
 * Checks layers from several sides: where they hang in the tree, what successive snapshots share,
 * which calls a layer makes when it changes, and how its animations run. Setters change the live
 * layers, while snapshot() gives a LayerTree that later changes leave alone. The animation tests
 * set up a TestClock first and move time by hand with advance(). Animations start once
 * beginShowing() has been called on the root; presentation() then gives the moving value, while
 * opacity() keeps the one that was set.
 */
#include "platform/layers/CATransaction.h"
#include "platform/layers/LayerTree.h"
#include "tests/layers/Pictures.h"
#include "tests/support/TestClock.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

// No end value is given, so it runs from 0 to the opacity beneath it: the layer's own, or the
// current value of an animation added earlier.
CABasicAnimation fade(double duration) {
    CABasicAnimation animation{u"opacity"_s};
    animation.fromValue = 0;
    animation.duration = duration;
    return animation;
}

TEST(Layer, HasOnePlaceInTheTree) {
    const auto first = box({0, 0, 10, 10}), second = box({0, 0, 10, 10}), a = box({}), b = box({}), c = box({});
    for (const auto& layer : {a, b, c})
        first->addSublayer(layer);
    // Index 3 is counted with a still in the list. Taking a out leaves two layers, so the position
    // has to come down to the end: b, c, a.
    first->insertSublayer(a, 3);
    EXPECT_EQ(first->sublayers(), (std::vector{b, c, a}));
    first->insertSublayerBelow(a, *c);
    EXPECT_EQ(first->sublayers(), (std::vector{b, a, c}));
    first->insertSublayerAbove(b, *a);
    EXPECT_EQ(first->sublayers(), (std::vector{a, b, c}));

    // A layer is a sublayer or a mask, never both: this takes b out of first, and adding it as a
    // sublayer below empties the mask again.
    second->setMask(b);
    EXPECT_EQ(first->sublayers(), (std::vector{a, c}));
    EXPECT_EQ(b->superlayer(), nullptr);
    second->addSublayer(b);
    EXPECT_EQ(second->mask(), nullptr);
    EXPECT_EQ(b->superlayer(), second.get());
    second->setMask(a);
    // The new mask pushes a out, so a hangs nowhere and can take second in below without closing a
    // ring.
    second->setMask(c);
    EXPECT_TRUE(first->sublayers().empty());
    a->addSublayer(second);
    EXPECT_EQ(second->superlayer(), a.get());
}

TEST(Layer, ASnapshotSharesWhatDidNotChange) {
    const auto page = box({0, 0, 100, 100}), left = box({0, 0, 10, 10}), right = box({50, 0, 10, 10}),
               leaf = box({1, 1, 5, 5});
    page->addSublayer(left);
    page->addSublayer(right);
    right->addSublayer(leaf);
    const LayerTree before = snapshot(*page);
    EXPECT_EQ(snapshot(*page), before);
    leaf->setOpacity(0.5);
    leaf->setOpacity(0.5);
    const LayerTree after = snapshot(*page);
    EXPECT_NE(after, before);
    // A change renews the nodes from the leaf up to the page. The left box lies beside that path
    // and keeps its node.
    EXPECT_EQ(after.root->sublayers[0], before.root->sublayers[0]);
    EXPECT_NE(after.root->sublayers[1], before.root->sublayers[1]);
    EXPECT_EQ(before.root->sublayers[1]->sublayers[0]->values.opacity, 1);
    EXPECT_EQ(snapshot(*leaf).root, after.root->sublayers[1]->sublayers[0]);
}

TEST(Layer, BoundsAreHeardAtOnceAndAfterEveryChange) {
    const auto layer = box({0, 0, 10, 10});
    QStringList heard;
    // The sink is called on subscribing, with 10, and later only after the layer has taken its new
    // bounds.
    const Token token = layer->boundsPublisher().sink([&](const CGRect& bounds) {
        EXPECT_EQ(layer->bounds(), bounds);
        heard += QString::number(bounds.width());
    });
    layer->setFrame({5, 5, 20, 10});
    // Only the origin moves, so the bounds stay as they are and 20 is heard once.
    layer->setFrame({7, 7, 20, 10});
    layer->setBounds({0, 0, 30, 10});
    EXPECT_EQ(heard.join(u' '), u"10 20 30"_s);
}

struct Painter : CALayer {
    QString log;
    void display() override {
        log += u'd';
        // Changing the layer while it paints must not ask for another frame, or the count in the
        // test below would pass 2.
        setBackgroundColor(UIColor(1, 0, 0));
    }
    void didEnterShownTree() override { log += u'+'; }
    void didLeaveShownTree() override { log += u'-'; }
};

TEST(Layer, TellsItsScreenOnceAndPaintsItselfBeforeTheNextFrame) {
    const auto window = box({0, 0, 10, 10});
    const auto painter = make<Painter>();
    painter->setFrame({0, 0, 10, 10});
    int asked = 0;
    window->beginShowing([&] { ++asked; });
    (void)snapshot(*window);
    asked = 0;
    window->addSublayer(painter);
    painter->setNeedsDisplay();
    painter->setOpacity(0.5);
    // Three changes make one request. The next comes with the first change after a snapshot has
    // been taken.
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(painter->log, u"+"_s);
    // Painting waits for the snapshot inside drawn(). Red at opacity 0.5 is 127.5, rounded to 128,
    // in the premultiplied colour as in alpha. The second drawing paints nothing anew, so the log
    // holds a single d.
    EXPECT_EQ(drawn(*window).pixel(5, 5), qRgba(128, 0, 0, 128));
    EXPECT_EQ(drawn(*window).pixel(5, 5), qRgba(128, 0, 0, 128));
    painter->setOpacity(1);
    EXPECT_EQ(asked, 2);
    painter->removeFromSuperlayer();
    EXPECT_EQ(painter->log, u"+d-"_s);
}

TEST(Layer, AnimationsOfAShownTreeStartNowAndLeaveWhenTheyEnd) {
    TestClock clock;
    const auto window = box({0, 0, 10, 10}), layer = box({0, 0, 10, 10});
    window->addSublayer(layer);
    EXPECT_FALSE(layer->presentation());
    // The five seconds before beginShowing() do not count: this one starts with the tree, at the
    // same moment as the later one.
    layer->add(fade(2), u"early"_s);
    clock.advance(5);
    window->beginShowing([] {});

    QString log;
    CATransaction::begin();
    CATransaction::setCompletionBlock([&] { log += u'c'; });
    CABasicAnimation second = fade(1);
    second.didStop = [&](bool finished) { log += finished ? u'f' : u'x'; };
    layer->add(second, u"late"_s);
    CATransaction::commit();
    EXPECT_NEAR(layer->animation(u"late"_s)->duration, 1, 0);

    clock.advance(0.5);
    // Half of the way to where the first one stands, a quarter.
    EXPECT_NEAR(layer->presentation()->opacity, 0.125, 1e-9);
    EXPECT_EQ(layer->opacity(), 1);
    EXPECT_EQ(nextChange(snapshot(*window), clock.mediaTime()), clock.mediaTime());
    // At 1.1 seconds the one-second fade is over: its didStop comes before the transaction's
    // block, and the first fade stands at 1.1 / 2 = 0.55.
    clock.advance(0.6);
    EXPECT_EQ(log, u"fc"_s);
    EXPECT_EQ(layer->animationKeys(), std::vector{u"early"_s});
    EXPECT_NEAR(layer->presentation()->opacity, 0.55, 1e-9);
    clock.advance(1);
    EXPECT_TRUE(layer->animationKeys().empty());
    EXPECT_EQ(nextChange(snapshot(*window), clock.mediaTime()), std::numeric_limits<double>::infinity());

    // One that stays for its last value ends once, also when its layer leaves and comes back.
    log.clear();
    second.isRemovedOnCompletion = false;
    layer->add(second, u"stays"_s);
    clock.advance(1.1);
    window->addSublayer(layer);
    layer->removeFromSuperlayer();
    window->addSublayer(layer);
    clock.advance(5);
    EXPECT_EQ(log, u"f"_s);
    EXPECT_EQ(layer->animationKeys().size(), 1u);
    second.isRemovedOnCompletion = true;

    // Replaced or removed, it has not finished; the transaction ends all the same.
    log.clear();
    CATransaction::begin();
    CATransaction::setCompletionBlock([&] { log += u'c'; });
    layer->add(second, QString());
    CATransaction::commit();
    // The same key replaces the animation still running, which reports x although no time goes by.
    layer->add(fade(1), QString());
    clock.advance(0);
    EXPECT_EQ(log, u"xc"_s);
}

TEST(Layer, AStandingTreeNeverLosesItsAnimations) {
    TestClock clock;
    const auto window = box({0, 0, 10, 10}), canvas = box({0, 0, 10, 10}), layer = box({0, 0, 10, 10});
    window->addSublayer(canvas);
    canvas->addSublayer(layer);
    canvas->setSpeed(0);
    window->beginShowing([] {});
    CABasicAnimation animation = fade(2);
    // Ties the start to zero on the canvas's own clock, which speed 0 holds still. Only
    // setTimeOffset() moves it: 1 of 2 seconds gives 0.5, however far the TestClock has gone.
    animation.beginTime = AVCoreAnimationBeginTimeAtZero;
    layer->add(animation, QString());
    clock.advance(100);
    EXPECT_EQ(layer->animationKeys().size(), 1u);
    canvas->setTimeOffset(1);
    EXPECT_NEAR(layer->presentation()->opacity, 0.5, 1e-9);
    EXPECT_EQ(nextChange(snapshot(*window), 7), std::numeric_limits<double>::infinity());
}

TEST(Layer, ASlowMovementNeedsFewPictures) {
    TestClock clock;
    const auto window = box({0, 0, 10, 10});
    window->beginShowing([] {});
    CABasicAnimation slow = fade(10);
    slow.preferredFrameRate = 4;
    window->add(slow, QString());
    const double start = clock.mediaTime();
    clock.advance(1.1);
    // Four pictures a second make steps of 0.25 from the start. After 1.1 the next is due at 1.25,
    // so the value at 1.2 is unchanged.
    EXPECT_NEAR(nextChange(snapshot(*window), clock.mediaTime()), start + 1.25, 1e-9);
    const double shown = window->presentation()->opacity;
    clock.advance(0.1);
    EXPECT_EQ(window->presentation()->opacity, shown);
    clock.advance(0.05);
    EXPECT_NE(window->presentation()->opacity, shown);
}

} // namespace
