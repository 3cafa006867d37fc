/*
 * Puts view controllers on a simulated screen and checks the order in which they are told of
 * appearing, moving in and leaving, along with what can be seen and touched meanwhile.
 * LoggingController writes those calls into a shared list, and taken reads it and leaves it empty,
 * so an expectation covers what happened since the one before. A screen shown or removed with an
 * animation needs a wait before its last calls are in the log. Presenting, custom animators and
 * the navigation stack each have a test, which starts from a fresh ScreenDriver.
 */
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIPresentationController.h"
#include "platform/ui/UITabBarController.h"
#include "platform/ui/UIViewControllerTransitioning.h"
#include "tests/support/ScreenDriver.h"
#include "tests/ui/LoggingController.h"

using namespace Qt::StringLiterals;

using Style = UIModalPresentationStyle;

TEST(ControllerTest, aScreenAppearsWithItsParts) {
    QStringList log;
    ScreenDriver screen;
    const auto a = make<LoggingController>("A", log), part = make<LoggingController>("part", log);
    a->logsLayout = true;
    screen.window().setRootViewController(a);
    screen.wait(0);
    EXPECT_EQ(taken(log), "A will appear, A layout, A did appear");

    // The order of these calls is that of the log: addChild gives will move in, adding the view to
    // a visible parent gives will appear, and didMoveToParent gives did move in. The layout and
    // did appear have followed by the time the wait is over.
    a->addChild(part);
    part->view()->setFrame({0, 300, 390, 100});
    a->view()->addSubview(part->view());
    part->didMoveToParent(a.get());
    screen.wait(0);
    EXPECT_EQ(taken(log), "part will move in, part will appear, part did move in, A layout, part did appear");

    screen.window().setRootViewController(nullptr);
    EXPECT_EQ(taken(log), "A will disappear, part will disappear, A did disappear, part did disappear");

    // The views have already left the window, so taking the part out reports the move alone and no
    // second disappearing.
    part->willMoveToParent(nullptr);
    part->view()->removeFromSuperview();
    part->removeFromParent();
    EXPECT_EQ(taken(log), "part will move out, part did move out");
    EXPECT_EQ(part->parent(), nullptr);
}

TEST(ControllerTest, onlyAFullScreenMakesTheOneBelowDisappear) {
    struct Case {
        Style style;
        const char *arriving, *leaving;
    };
    // For the three styles that leave A visible, A hears nothing at all.
    const char *alone = "B will appear, B did appear, presented",
               *aloneAway = "B will disappear, B did disappear, closed";
    const Case cases[] = {
        {Style::fullScreen, "A will disappear, B will appear, B did appear, A did disappear, presented",
         "B will disappear, A will appear, A did appear, B did disappear, closed"},
        {Style::overFullScreen, alone, aloneAway},
        {Style::pageSheet, alone, aloneAway},
        {Style::popover, alone, aloneAway},
    };
    for (const Case& each : cases) {
        // With and without animation the calls must be the same and in the same order, so the
        // waits are equal too.
        for (const bool animated : {false, true}) {
            QStringList log;
            ScreenDriver screen;
            const auto a = make<LoggingController>("A", log), b = make<LoggingController>("B", log);
            screen.window().setRootViewController(a);
            screen.wait(0);
            log.clear();
            b->setModalPresentationStyle(each.style);
            a->present(b, animated, [&] { log.append(u"presented"_s); });
            // The relation holds at once, before the movement is over.
            EXPECT_EQ(a->presentedViewController(), b);
            screen.wait(0.35);
            EXPECT_EQ(taken(log), each.arriving);
            EXPECT_EQ(screen.shows("A"), each.style != Style::fullScreen);
            EXPECT_TRUE(a->view()->window()) << "others take pictures of what is covered";

            // By the time the closure runs, A must have let go of B, otherwise the log would say
            // still there.
            b->dismiss(animated, [&] { log.append(a->presentedViewController() ? u"still there"_s : u"closed"_s); });
            screen.wait(0.35);
            EXPECT_EQ(taken(log), each.leaving);
            EXPECT_TRUE(screen.shows("A"));
            EXPECT_FALSE(b->view()->window());
        }
    }
}

TEST(ControllerTest, screensChangeOneAfterTheOther) {
    QStringList log;
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto a = make<UIViewController>(), b = make<UIViewController>(), c = make<UIViewController>();
    const auto chain = [&] {
        QStringList names;
        // Follows the presented screens upwards from the root and ends at the first that presents
        // nothing, so a bare root gives an empty text.
        for (Ref<UIViewController> each = root->presentedViewController(); each; each = each->presentedViewController())
            names.append(each == a ? "a" : each == b ? "b" : "c");
        return names.join(u' ');
    };
    // A button is hit twice, or a tool opens the next one in the same breath.
    root->present(a, true);
    // The root is already presenting a, so b is presented on top of it once a has arrived. The
    // wait is 0.7, twice the usual 0.35, as two movements follow each other.
    root->present(b, true, [&] { log.append("b is there"); });
    screen.wait(0.7);
    EXPECT_EQ(chain(), "a b") << "on a screen that presents already, the next one goes on top";

    // The first call closes a and b together. The second finds nothing more to close but still
    // runs its closure, and c waits until the way is free. No request is lost, and the closures
    // run in the order of the calls.
    root->dismiss(true, [&] { log.append("closed once"); });
    root->dismiss(true, [&] { log.append("closed twice"); });
    root->present(c, true, [&] { log.append("c is there"); });
    screen.wait(0.7);
    EXPECT_EQ(chain(), "c");
    EXPECT_EQ(taken(log), "b is there, closed once, closed twice, c is there");

    // Closing a part of a screen closes the screen.
    const auto part = make<UIViewController>();
    c->addChild(part);
    part->dismiss(false);
    EXPECT_EQ(chain(), "");
    // With nothing presented the closure runs at once; the log is read without a wait.
    root->dismiss(true, [&] { log.append("nothing to close"); });
    EXPECT_EQ(taken(log), "nothing to close");
}

TEST(ControllerTest, nobodyTouchesWhatIsMoving) {
    ScreenDriver screen;
    int taps = 0;
    const auto a = make<UIViewController>(), b = make<UIViewController>();
    screen.window().setRootViewController(a);
    class Button : public UIView {
    public:
        Button(const CGRect& frame, int& taps)
            : UIView(frame)
            , taps(taps) {}
        // Counts at the first contact, so even a touch that is cancelled afterwards would show.
        void touchesBegan(const UITouches&, const UIEvent&) override { ++taps; }
        int& taps;
    };
    const auto button = make<Button>(CGRect(0, 0, 390, 400), taps);
    a->view()->addSubview(button);
    a->present(b, true);
    // 0.1 seconds in, the movement is still going on and the tap must go nowhere. The second tap
    // falls into the way back in the same manner, and the one after the end counts.
    screen.wait(0.1);
    screen.tap({200, 30});
    screen.wait(0.3);
    b->dismiss(true);
    screen.wait(0.1);
    screen.tap({200, 30});
    EXPECT_EQ(taps, 0);
    screen.wait(0.3);
    screen.tap({200, 30});
    EXPECT_EQ(taps, 1);
}

TEST(ControllerTest, anAnimatorMovesTheScreenInItsOwnWay) {
    // A project opens from its cell.
    class Growing : public Object,
                    public UIViewControllerTransitioningDelegate,
                    public UIViewControllerAnimatedTransitioning {
    public:
        Ref<UIViewControllerAnimatedTransitioning> animatorForPresenting(UIViewController&) override {
            // The delegate is its own animator, so one object decides on the transition and
            // carries it out.
            return Ref(this);
        }
        void animateTransition(const Ref<UIViewControllerContextTransitioning>& context) override {
            const Ref<UIView> view = context->toView();
            // The final frame has to be read before the transform is set, since the transform
            // changes the frame.
            const CGRect end = view->frame();
            // 195 of 390 and 422 of 844 both give 0.5. Around the middle of the cell, at 117.5 and
            // 411, the view starts by covering exactly x 20 to 215 and y 200 to 622.
            view->setTransform(CGAffineTransform::scale(cell.width() / end.width(), cell.height() / end.height()));
            view->setCenter({cell.midX(), cell.midY()});
            context->containerView()->addSubview(view);
            UIView::animate(
                0.3,
                [&] {
                    view->setTransform({});
                    view->setCenter({end.midX(), end.midY()});
                },
                [context](bool) { context->completeTransition(); });
        }
        const CGRect cell{20, 200, 195, 422};
    };
    ScreenDriver screen;
    const auto growing = make<Growing>();
    const auto a = make<UIViewController>(), b = make<UIViewController>();
    screen.window().setRootViewController(a);
    b->setModalPresentationStyle(Style::fullScreen);
    b->transitioningDelegate = growing;
    b->view()->setBackgroundColor(UIColor::white());
    a->present(b, true);
    screen.wait(0.01);
    // Hardly grown, the white view covers x 100 but not 300, where the dark ground still shows.
    // Later the point 385, 840 near the far corner is white as well.
    const QImage early = screen.picture(1);
    EXPECT_GT(qGray(early.pixel(100, 400)), 250);
    EXPECT_LT(qGray(early.pixel(300, 400)), 5);
    screen.wait(0.4);
    EXPECT_GT(qGray(screen.picture(1).pixel(385, 840)), 250);
    EXPECT_EQ(b->view()->frame(), CGRect(0, 0, 390, 844));
}

TEST(ControllerTest, screensOfAStack) {
    QStringList log;
    ScreenDriver screen;
    const auto a = make<LoggingController>("A", log), b = make<LoggingController>("B", log),
               c = make<LoggingController>("C", log);
    const auto stack = make<UINavigationController>(a);
    screen.window().setRootViewController(stack);
    screen.wait(0);
    EXPECT_EQ(taken(log), "A will move in, A did move in, A will appear, A did appear");

    b->setTitle("Second");
    stack->pushViewController(b, true);
    // The stack changes at once and the movement follows.
    EXPECT_EQ(stack->topViewController(), b) << "whoever asks during the movement hears the new one";
    screen.wait(0.35);
    EXPECT_EQ(taken(log),
              "B will move in, B did move in, A will disappear, B will appear, A did disappear, B did appear");
    EXPECT_EQ(b->view()->safeAreaInsets().top, 50);

    // From the left edge 60 of 390 points are too few to go back. A was already on its way in, so
    // both screens are told of the turn before B appears again, and nobody moves out.
    screen.drag({2, 400}, {60, 0});
    screen.wait(0.35);
    EXPECT_EQ(taken(log),
              "B will disappear, A will appear, A will disappear, B will appear, A did disappear, B did appear");
    // 300 points are enough. B moves out only now that the way back is completed.
    screen.drag({2, 400}, {300, 0});
    screen.wait(0.35);
    EXPECT_EQ(taken(log),
              "B will disappear, A will appear, B did disappear, B will move out, B did move out, A did appear");

    screen.drag({2, 400}, {300, 0});
    screen.wait(0.35);
    EXPECT_EQ(taken(log), "") << "nothing is behind the first one";

    // The program goes on while a finger is on its way back.
    stack->pushViewController(b, false);
    screen.touchDown({2, 400});
    screen.moveTo({60, 400});
    // The finger has begun to pull B away when C is pushed. The rest of its way, though long
    // enough to go back, must neither remove C nor leave it displaced.
    stack->pushViewController(c, true);
    screen.moveTo({300, 400});
    screen.touchUp();
    screen.wait(0.7);
    EXPECT_TRUE(screen.shows("C"));
    EXPECT_EQ(c->view()->frame().minX(), 0);
    stack->popToRootViewController(false);

    stack->pushViewController(b, false);
    stack->pushViewController(c, false);
    EXPECT_TRUE(screen.shows("C"));
    // Goes from C past B straight to A in one movement, and a single screen remains.
    stack->popToRootViewController(true);
    screen.wait(0.35);
    EXPECT_TRUE(screen.shows("A"));
    EXPECT_EQ(stack->viewControllers().size(), 1u);
    // The first screen cannot be popped, so the stack is never left empty here.
    stack->popViewController(true);
    EXPECT_EQ(stack->topViewController(), a);
}
