/*
 * Sends touches through a ScreenDriver and checks which gesture recognisers answer, in what order
 * and with what values. Canvas and some views declared inside the tests use recognisers as an app
 * would; other tests write states into a log as numbers, where 1 is began, 2 changed, 3 ended and
 * 4 cancelled. What is delayed comes only when the driver waits, so a test has to wait before it
 * reads such results.
 */
#include "platform/foundation/UndoManager.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIRotationGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "tests/support/ScreenDriver.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

using State = UIGestureRecognizer::State;

Ref<UIView> added(UIView& parent, const CGRect& frame) {
    const auto view = make<UIView>(frame);
    parent.addSubview(view);
    return view;
}

// Picks elements up, moves, sizes and turns them as an editor's canvas does: it acts only after its own touches have
// moved, and switches a drag off that hits nothing.
class Canvas : public UIView, public UIGestureRecognizerDelegate {
public:
    Canvas()
        : UIView({0, 0, 390, 600}) {
        const auto pinch = make<UIPinchGestureRecognizer>(this, &Canvas::pinched);
        const auto rotation = make<UIRotationGestureRecognizer>(this, &Canvas::turned);
        const auto pan = make<UIPanGestureRecognizer>(this, &Canvas::panned);
        pan->maximumNumberOfTouches = 3;
        const auto tap = make<UITapGestureRecognizer>(this, &Canvas::tapped);
        for (const Ref<UIGestureRecognizer>& each : std::vector<Ref<UIGestureRecognizer>>{pinch, rotation, pan, tap}) {
            // The canvas keeps isMoving and movesItself in its own touch methods, so a recogniser
            // that begins must not cancel the touches there.
            each->cancelsTouchesInView = false;
            each->delegate = this;
            addGestureRecognizer(each);
        }
    }

    Ref<UIView> selected;
    CGAffineTransform ownTransform;
    double angle = 0;
    const Ref<UndoManager> undo = make<UndoManager>();

    Ref<UndoManager> undoManager() const override { return undo; }

    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }

    // Counts the fingers already down as well as the new ones, so a third finger switches to
    // moving the canvas. isMoving starts again too: after a new finger the actions wait for a
    // movement.
    void touchesBegan(const UITouches&, const UIEvent& event) override {
        movesItself = event.allTouches().size() > 2;
        isMoving = false;
    }
    // Has to come before the recognisers' actions for the same movement. If panned saw began with
    // isMoving still false, it would return without picking an element, and the later states do
    // not look for one.
    void touchesMoved(const UITouches&, const UIEvent&) override { isMoving = true; }
    void touchesEnded(const UITouches&, const UIEvent&) override { movesItself = false; }

private:
    // Frames are grown by 50 on each side, so an element 80 wide at 50 is hit from 0 to 180. Where
    // two overlap, the earlier child wins.
    Ref<UIView> elementAt(const UIGestureRecognizer& gesture) {
        for (const auto& element : subviews()) {
            if (element->frame().insetBy(-50, -50).contains(gesture.locationIn(this))) return element;
        }
        return nullptr;
    }

    // False only if a gesture begins on empty ground. It looks for an element at began alone, so a
    // gesture keeps what it picked when the fingers leave it, and registers one undo step however
    // many actions follow.
    bool begin(const UIGestureRecognizer& gesture) {
        if (gesture.state() != State::began) return true;
        if (const auto hit = elementAt(gesture)) {
            selected = hit;
            remember();
            return true;
        }
        return false;
    }
    void remember() {
        undo->registerUndo(this, [](Canvas&) {});
    }

    void tapped(UITapGestureRecognizer& tap) { selected = elementAt(tap); }
    // Takes the way since the last action and then sets the translation back to zero, so the parts
    // add up: 40 and then 1 make 41. The early return leaves the translation as it is, and that
    // way counts in the next action.
    void panned(UIPanGestureRecognizer& pan) {
        if (!isMoving) return;
        const CGPoint way = pan.translationIn(this);
        if (movesItself) {
            ownTransform.tx += way.x;
            ownTransform.ty += way.y;
        } else if (!begin(pan)) {
            // Off and on again ends this drag and leaves the recogniser ready for the next. The
            // cancel brings one more call, which begin lets pass because it is not began; what was
            // selected stays put, as the translation is zero by then.
            pan.setEnabled(false);
            pan.setEnabled(true);
            return;
        } else if (selected) {
            selected->setCenter(selected->center() + way);
        }
        pan.setTranslation({}, this);
    }
    void pinched(UIPinchGestureRecognizer& pinch) {
        if (!isMoving) return;
        const double scale = pinch.scale();
        // Back to 1, so that each action brings only the factor since the last: two notches of 1.1
        // turn a width of 100 into 121.
        pinch.setScale(1);
        if (movesItself) {
            ownTransform = ownTransform.scaledBy(scale, scale);
        } else if (begin(pinch) && selected) {
            selected->setBounds({{}, selected->bounds().size * scale});
        }
    }
    void turned(UIRotationGestureRecognizer& rotation) {
        if (!isMoving || movesItself) return;
        // Snaps where small steps pass the upright.
        const double step = rotation.rotation() * 180 / std::numbers::pi;
        rotation.setRotation(0);
        if (!begin(rotation)) return;
        const double next = angle + step;
        // A small step that reaches or crosses zero stops there: -2 and a step of 3 give 0, not 1.
        // A step of more than 3 degrees goes through: -2 and 5 give 3. Without the test for 0, the
        // product would be 0 at the upright and small steps could never leave it.
        angle = std::abs(step) <= 3 && angle * next <= 0 && angle != 0 ? 0 : next;
    }

    bool isMoving = false;
    bool movesItself = false;
};

struct CanvasScreen : ScreenDriver {
    CanvasScreen() {
        window().addSubview(canvas);
        clock().advance(0);
    }

    const Ref<Canvas> canvas = make<Canvas>();
    const Ref<UIView> first = added(*canvas, {50, 100, 80, 80}), second = added(*canvas, {200, 300, 100, 100});
};

// Tells every state of a recogniser in a log.
template <class Recognizer>
Ref<Recognizer> logging(UIView& view, const QString& name, QStringList& log) {
    const auto recognizer = make<Recognizer>();
    // The name is copied, but the log is a reference and has to exist as long as actions can come.
    recognizer->addAction(
        [&log, name](UIGestureRecognizer& self) { log.append(name + QString::number(int(self.state()))); });
    view.addGestureRecognizer(recognizer);
    return recognizer;
}

} // namespace

TEST(GestureTest, oneJumpPicksAnElementAndMovesItByAllOfItsWay) {
    CanvasScreen screen;
    screen.touchDown({90, 140});
    // One movement of 40 points from the centre of first: the pan must begin with it and report
    // the whole way, not just the part beyond its threshold.
    screen.moveTo({130, 140});
    EXPECT_EQ(screen.canvas->selected, screen.first);
    EXPECT_EQ(screen.first->center(), (CGPoint{130, 140}));
    screen.moveTo({131, 142});
    screen.touchUp();
    EXPECT_EQ(screen.first->center(), (CGPoint{131, 142}));

    // On empty ground nothing moves, not even what was selected, and the next drag works.
    screen.drag({20, 500}, {60, 0});
    EXPECT_EQ(screen.first->center(), (CGPoint{131, 142}));
    screen.drag({250, 350}, {0, 40});
    EXPECT_EQ(screen.canvas->selected, screen.second);
    EXPECT_EQ(screen.second->center(), (CGPoint{250, 390}));
}

TEST(GestureTest, wheelWithKeysSizesTurnsAndMovesInOneStepEach) {
    CanvasScreen screen;
    // Counts by undoing until nothing is left, so the next count starts from none.
    const auto undoSteps = [&] {
        int count = 0;
        for (; screen.canvas->undo->canUndo(); ++count)
            screen.canvas->undo->undo();
        return count;
    };
    screen.pinch({250, 350}, 2);
    EXPECT_NEAR(screen.second->bounds().width(), 121, 1e-6);
    EXPECT_EQ(screen.second->center(), (CGPoint{250, 350}));
    EXPECT_EQ(undoSteps(), 1);

    screen.canvas->angle = -9;
    screen.turn({250, 350}, 2);
    EXPECT_EQ(undoSteps(), 1);
    EXPECT_GT(screen.canvas->angle, -1e-6);
    EXPECT_LT(screen.canvas->angle, 3) << "it caught at the upright and turned on from there";

    screen.dragWithMiddleButton({250, 350}, {30, -20}, true);
    EXPECT_NEAR(screen.canvas->ownTransform.tx, 30, 1e-9);
    EXPECT_NEAR(screen.canvas->ownTransform.ty, -20, 1e-9);
    // The fingers are on first, yet with movesItself the scale goes to the canvas.
    screen.pinch({90, 140}, 1, true);
    EXPECT_NEAR(screen.canvas->ownTransform.a, 1.1, 1e-9);
    EXPECT_EQ(screen.first->center(), (CGPoint{90, 140}));
    EXPECT_EQ(screen.second->center(), (CGPoint{250, 350}));
}

// The first movement decides, at the end of a press as in its middle.
TEST(GestureTest, aNoticeTellsTapHoldAndPullApart) {
    struct Notice : UIView {
        Notice()
            : UIView({8, 8, 374, 64}) {
            const auto press = make<UILongPressGestureRecognizer>(this, &Notice::pressed);
            press->minimumPressDuration = 0;
            addGestureRecognizer(press);
            const auto pan = make<UIPanGestureRecognizer>(this, &Notice::panned);
            // The press has begun before the finger moves, and would keep the pan from beginning
            // without this.
            pan->delegate = &both;
            addGestureRecognizer(pan);
        }
        void pressed(UILongPressGestureRecognizer& press) {
            if (press.state() == State::began) began = Clock::current().mediaTime();
            const double held = Clock::current().mediaTime() - began;
            // As a difference of two times, a hold of 0.3 seconds may come out a hair shorter; the
            // margin keeps it from counting as a tap.
            if (press.state() == State::ended && held < 0.3 - 1e-9) ++leaves;
        }
        void panned(UIPanGestureRecognizer& pan) {
            if (pan.state() == State::ended && pan.translationIn(this).y < -40) ++leaves;
        }
        struct Both : Object, UIGestureRecognizerDelegate {
            bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override {
                return true;
            }
        };
        const Ref<Both> held = make<Both>();
        Both& both = *held;
        double began = 0;
        int leaves = 0;
    };
    struct Case {
        double seconds, way;
        int leaves;
    };
    // Both limits are strict: 0.29 seconds make a tap and 0.3 do not, -41 pulls the notice away
    // and -40 does not. If both recognisers counted the same touch, leaves would be 2.
    for (const Case& each : {Case{0.29, 0, 1}, {0.3, 0, 0}, {0.4, -40, 0}, {0.4, -41, 1}, {0.4, -39, 0}}) {
        ScreenDriver screen;
        const auto notice = make<Notice>();
        screen.window().addSubview(notice);
        screen.touchDown({100, 60});
        screen.wait(each.seconds);
        if (each.way != 0) screen.moveTo({100, 60 + each.way});
        screen.touchUp();
        EXPECT_EQ(notice->leaves, each.leaves) << each.seconds << " s, " << each.way;
    }
}

TEST(GestureTest, theDeepestWinsUnlessItMustWait) {
    ScreenDriver screen;
    QStringList log;
    const auto outer = added(screen.window(), {0, 0, 300, 300}), inner = added(*outer, {0, 0, 200, 200});
    const auto said = [&](const std::function<void()>& act) {
        log.clear();
        act();
        screen.wait(1);
        return log.join(u' ');
    };
    const auto outerPan = logging<UIPanGestureRecognizer>(*outer, u"outer"_s, log);
    const auto innerPan = logging<UIPanGestureRecognizer>(*inner, u"inner"_s, log);
    const auto pull = [&] {
        screen.touchDown({100, 100});
        screen.moveTo({100, 120});
        screen.touchUp();
    };
    EXPECT_EQ(said(pull), "inner1 inner3");
    // This holds for the rest of the test; the steps below change only whether the outer one can
    // still begin.
    innerPan->requireToFail(outerPan);
    EXPECT_EQ(said(pull), "outer1 outer3");
    innerPan->requireToFail(make<UIRotationGestureRecognizer>()); // attached nowhere, so nobody waits for it
    outerPan->setEnabled(false);
    EXPECT_EQ(said(pull), "inner1 inner3");
    outerPan->setEnabled(true);
    outerPan->minimumNumberOfTouches = 2;
    EXPECT_EQ(said([&] {
                  screen.touchDown({100, 100});
                  screen.moveTo({100, 120});
                  screen.touchUp();
              }),
              "")
        << "the outer one fails as the finger goes up, with the inner one";

    const auto single = logging<UITapGestureRecognizer>(*inner, u"tap"_s, log);
    const auto twice = logging<UITapGestureRecognizer>(*inner, u"twice"_s, log);
    twice->numberOfTapsRequired = 2;
    EXPECT_EQ(said([&] { screen.tap({50, 50}); }), "tap3");
    EXPECT_EQ(said([&] { screen.doubleTap({50, 50}); }), "tap3 tap3 twice3");
    single->requireToFail(twice);
    EXPECT_EQ(said([&] { screen.doubleTap({50, 50}); }), "twice3");
    EXPECT_EQ(said([&] {
                  screen.tap({50, 50});
                  // Still within the time for a second tap, so the single one is silent. The wait
                  // in said then lets it speak.
                  screen.wait(0.3);
                  EXPECT_EQ(log.join(u' '), "");
              }),
              "tap3");
}

TEST(GestureTest, aViewLosesItsTouchToARecogniserAndAControlKeepsItsTaps) {
    struct Button : UIView {
        explicit Button(QStringList& log)
            : UIView({0, 0, 100, 100})
            , log(log) {}
        bool keepsTaps() const override { return true; }
        void touchesBegan(const UITouches&, const UIEvent&) override { log.append(u"down"_s); }
        void touchesMoved(const UITouches&, const UIEvent&) override { log.append(u"move"_s); }
        void touchesEnded(const UITouches&, const UIEvent&) override { log.append(u"up"_s); }
        void touchesCancelled(const UITouches&, const UIEvent&) override { log.append(u"cancel"_s); }
        QStringList& log;
    };
    ScreenDriver screen;
    QStringList log;
    const auto page = added(screen.window(), {0, 0, 300, 300});
    page->addSubview(make<Button>(log));
    logging<UITapGestureRecognizer>(*page, u"tap"_s, log);
    logging<UIPanGestureRecognizer>(*page, u"pan"_s, log);
    screen.tap({50, 50});
    EXPECT_EQ(log.join(u' '), "down up");
    log.clear();
    screen.touchDown({50, 50});
    // 5 points are too few for a pan, so the view gets the move. At 15 the pan begins, and the
    // view gets a cancel in place of a second move and no up at the end.
    for (const double y : {55, 65, 70})
        screen.moveTo({50, y});
    screen.touchUp();
    EXPECT_EQ(log.join(u' '), "down move cancel pan1 pan2 pan3");
}

// Switched off in the middle, a recogniser says so once, without any movement, and leaves the fingers alone.
TEST(GestureTest, switchingOffCancelsOnce) {
    ScreenDriver screen;
    const auto view = added(screen.window(), {0, 0, 300, 300});
    QStringList log;
    const auto pan = make<UIPanGestureRecognizer>();
    pan->addAction([&](UIGestureRecognizer&) {
        log.append(u"%1:%2"_s.arg(int(pan->state())).arg(pan->translationIn(nullptr).x));
        // Only changed switches off, so the cancelled call just writes its line. That line stands
        // after "back": the cancel is told once this action has returned, not from within
        // setEnabled.
        if (pan->state() != State::changed) return;
        pan->setEnabled(false);
        pan->setEnabled(true);
        log.append(u"back"_s);
    });
    view->addGestureRecognizer(pan);
    screen.touchDown({100, 100});
    // The finger is still down at 150 and 170, but the recogniser, though on again, waits for a
    // new touch.
    for (const double x : {120, 130, 150, 170})
        screen.moveTo({x, 100});
    screen.touchUp();
    EXPECT_EQ(log.join(u' '), "1:20 2:30 back 4:0");
    log.clear();
    screen.drag({100, 100}, {11, 0}, 0.01);
    EXPECT_EQ(log.join(u' '), "1:11 3:11");
}

// As when a held finger opens a menu: the others end, and so does the hold itself, after its action.
TEST(GestureTest, anActionMayTakeAllFingersAway) {
    ScreenDriver screen;
    QStringList log;
    const auto view = added(screen.window(), {0, 0, 390, 800});
    struct Both : Object, UIGestureRecognizerDelegate {
        bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override {
            return true;
        }
    };
    const auto both = make<Both>();
    logging<UIPanGestureRecognizer>(*view, u"pan"_s, log)->delegate = both.get();
    const auto hold = make<UILongPressGestureRecognizer>();
    hold->delegate = both.get();
    // The finger moves 30 points before the hold begins, and that must not make it fail.
    hold->allowableMovement = 100;
    hold->addAction([&](UIGestureRecognizer& self) {
        log.append(u"hold%1"_s.arg(int(self.state())));
        // The recognisers hear of it after this action has returned, as the dot ahead of "pan4"
        // shows. The movement to 150 then reaches neither of them.
        if (self.state() == State::began) screen.window().cancelTouches();
        log.append(u"."_s);
    });
    view->addGestureRecognizer(hold);
    screen.touchDown({100, 100});
    screen.moveTo({130, 100});
    screen.wait(0.6);
    screen.moveTo({150, 100});
    screen.touchUp();
    EXPECT_EQ(log.join(u' '), "pan1 hold1 . pan4 hold4 .");
}

// A tap that waits for a second one is not lost when that lands elsewhere.
TEST(GestureTest, aTapThatWaitsKeepsItsPlace) {
    ScreenDriver screen;
    const auto view = added(screen.window(), {0, 0, 390, 800});
    const auto single = make<UITapGestureRecognizer>(), twice = make<UITapGestureRecognizer>();
    twice->numberOfTapsRequired = 2;
    single->requireToFail(twice);
    std::vector<CGPoint> taps;
    single->addAction([&](UIGestureRecognizer& self) { taps.push_back(self.locationIn(nullptr)); });
    view->addGestureRecognizer(single);
    view->addGestureRecognizer(twice);
    screen.tap({50, 50});
    // Too far away to complete a double tap, so the first tap is reported, at its own place.
    screen.tap({300, 300});
    screen.wait(1);
    EXPECT_EQ(taps, (std::vector<CGPoint>{{50, 50}}));
}

TEST(GestureTest, fingersThatComeAndGoCauseNoJump) {
    ScreenDriver screen;
    const auto view = added(screen.window(), {0, 0, 390, 800});
    const auto pan = make<UIPanGestureRecognizer>();
    std::vector<double> ways;
    pan->addAction([&](UIGestureRecognizer&) { ways.push_back(pan->translationIn(view.get()).x); });
    view->addGestureRecognizer(pan);
    using Phase = UITouch::Phase;
    double time = screen.clock().mediaTime();
    const auto send = [&](const std::vector<TouchStep>& steps) { screen.window().sendTouches(steps, time += 0.01); };
    send({{1, Phase::began, {100, 100}}});
    send({{1, Phase::moved, {130, 100}}});
    send({{2, Phase::began, {300, 400}}});
    send({{1, Phase::moved, {140, 100}}, {2, Phase::moved, {310, 400}}});
    send({{1, Phase::ended, {140, 100}}});
    send({{2, Phase::moved, {315, 400}}});
    send({{2, Phase::ended, {315, 400}}});
    // The way grows by the mean movement of the fingers that are down: 30 for the first, 10 for
    // both, 5 for the second alone, and the last 45 is the end. Measured by their mean place, it
    // would jump by 85 as the second lands, from 130 to 215.
    EXPECT_EQ(ways, (std::vector<double>{30, 40, 45, 45}));

    // Two fingers: what the first did alone does not count.
    ways.clear();
    pan->minimumNumberOfTouches = 2;
    send({{1, Phase::began, {100, 100}}});
    send({{1, Phase::moved, {180, 100}}});
    send({{2, Phase::began, {300, 100}}});
    // 4 points each are too few to begin. At 200 and 320 both fingers are 20 from where they were
    // when the second landed; the 80 the first went alone are left out.
    send({{1, Phase::moved, {184, 100}}, {2, Phase::moved, {304, 100}}});
    EXPECT_TRUE(ways.empty());
    send({{1, Phase::moved, {200, 100}}, {2, Phase::moved, {320, 100}}});
    EXPECT_EQ(ways, (std::vector<double>{20}));
}
