/*
 * Builds small view trees, changes one thing, lets layout or time run, and compares frames, hits,
 * callbacks or pixels with numbers worked out by hand. Where timing matters, a TestClock or
 * ScreenDriver moves time in explicit steps, and waiting layout and completion callbacks run at
 * those steps. Tests of pure geometry need no clock. The application tests work on a shared
 * object, so both leave it in the active state.
 */
#include "platform/foundation/FileManager.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/CGContext.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"
#include "tests/support/ScreenDriver.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

using namespace UIViewAutoresizing;

// The mask is set before the view joins, so the parent's first resize finds it. The returned Ref
// lets a test question the view even after its removal.
Ref<UIView> added(const Ref<UIView>& parent, const CGRect& frame, unsigned autoresizing = 0) {
    const auto view = make<UIView>(frame);
    view->setAutoresizingMask(autoresizing);
    parent->addSubview(view);
    return view;
}

// Writes down when it is laid out.
class LoggingView : public UIView {
public:
    LoggingView(const CGRect& frame, QString name, QStringList& log)
        : UIView(frame)
        , name(std::move(name))
        , log(log) {}

    void layoutSubviews() override { log.append(name); }

private:
    const QString name;
    // Owned by the test, which declares it before the views so that it outlives them.
    QStringList& log;
};

} // namespace

// Along an axis, the flexible margins and size share the parent's change in proportion to their
// present lengths. With margins of 20 and 40 around a fixed 40, growth to 390 leaves 350 for both,
// and the left one gets 350 * 20 / 60, about 116.67.
TEST(ViewTest, whatIsFlexibleSharesTheChangeOfTheParent) {
    struct Case {
        unsigned mask;
        CGRect frame, afterGrowth, afterShrinking;
    };
    const Case cases[] = {
        {0, {10, 20, 50, 60}, {10, 20, 50, 60}, {10, 20, 50, 60}},
        {flexibleSize, {0, 0, 100, 200}, {0, 0, 390, 844}, {0, 0, 300, 400}},
        {flexibleWidth, {10, 20, 80, 60}, {10, 20, 370, 60}, {10, 20, 280, 60}},
        {flexibleLeftMargin | flexibleTopMargin, {60, 160, 40, 40}, {350, 804, 40, 40}, {260, 360, 40, 40}},
        {flexibleLeftMargin | flexibleRightMargin, {30, 0, 40, 40}, {175, 0, 40, 40}, {130, 0, 40, 40}},
        {flexibleLeftMargin | flexibleRightMargin, {20, 0, 40, 40}, {350.0 / 3, 0, 40, 40}, {260.0 / 3, 0, 40, 40}},
        {flexibleWidth | flexibleRightMargin, {0, 0, 50, 10}, {0, 0, 195, 10}, {0, 0, 150, 10}},
        {flexibleWidth | flexibleBottomMargin, {0, 0, 100, 36}, {0, 0, 390, 36}, {0, 0, 300, 36}},
        {flexibleTopMargin | flexibleHeight, {0, 100, 10, 100}, {0, 422, 10, 422}, {0, 200, 10, 200}},
    };
    for (const Case& each : cases) {
        const auto parent = make<UIView>(CGRect(0, 0, 100, 200));
        const auto child = added(parent, each.frame, each.mask);
        const auto expectFrame = [&](const CGRect& expected) {
            EXPECT_NEAR(child->frame().minX(), expected.minX(), 1e-9) << each.mask;
            EXPECT_NEAR(child->frame().minY(), expected.minY(), 1e-9) << each.mask;
            EXPECT_NEAR(child->frame().width(), expected.width(), 1e-9) << each.mask;
            EXPECT_NEAR(child->frame().height(), expected.height(), 1e-9) << each.mask;
        };
        parent->setFrame({0, 0, 390, 844});
        expectFrame(each.afterGrowth);
        // Starts from the grown frame, so the proportions must survive a resize: 116.67 to 233.33
        // is still one to two.
        parent->setFrame({0, 0, 300, 400});
        expectFrame(each.afterShrinking);
    }
    // Screens are built before they have a size.
    const auto parent = make<UIView>();
    const auto filling = added(parent, {}, flexibleSize);
    // In a parent without size both margins are negative but equal, -20 across and -10 down. They
    // stay equal: (390 - 40) / 2 is 175 and (844 - 20) / 2 is 412.
    const auto centered = added(parent, {-20, -10, 40, 20},
                                flexibleLeftMargin | flexibleRightMargin | flexibleTopMargin | flexibleBottomMargin);
    parent->setFrame({0, 0, 390, 844});
    EXPECT_EQ(filling->frame(), CGRect(0, 0, 390, 844));
    EXPECT_EQ(centered->frame(), CGRect(175, 412, 40, 20));
}

TEST(ViewTest, layoutRunsOnceForWhatChangedAndNotForWhatMoved) {
    TestClock clock;
    QStringList log;
    const auto window = make<UIWindow>();
    const auto outer = make<LoggingView>(CGRect(0, 0, 100, 100), u"outer"_s, log);
    const auto inner = make<LoggingView>(CGRect(0, 0, 50, 50), u"inner"_s, log);
    outer->addSubview(inner);
    window->addSubview(outer);
    // Advancing the clock by nothing is enough for waiting layout to run. The result names the
    // views laid out, in order.
    const auto settled = [&](const std::function<void()>& change) {
        log.clear();
        change();
        clock.advance(0);
        return log.join(u' ');
    };
    EXPECT_EQ(settled([] {}), "outer inner");
    // Center and transform leave the size of the bounds alone, so there is nothing to arrange
    // anew.
    EXPECT_EQ(settled([&] { inner->setCenter({60, 60}); }), "");
    EXPECT_EQ(settled([&] { inner->setTransform(CGAffineTransform::scale(2, 2)); }), "");
    EXPECT_EQ(settled([&] {
                  inner->setBounds({0, 0, 40, 40});
                  inner->setBounds({0, 0, 30, 40});
              }),
              "inner");
    EXPECT_EQ(settled([&] { inner->setBounds({0, 5, 30, 40}); }), "inner") << "scrolling";
    EXPECT_EQ(settled([&] { inner->removeFromSuperview(); }), "outer");
    // Inner is marked while it has no parent, and joining marks outer too. Asking inner then
    // starts from outer, and the later clock step finds nothing left to do.
    EXPECT_EQ(settled([&] {
                  inner->setNeedsLayout();
                  outer->addSubview(inner);
                  inner->layoutIfNeeded();
              }),
              "outer inner")
        << "the highest view that waits comes first, and once";
}

TEST(ViewTest, pinsPlaceAViewByItsSuperviewAndSiblings) {
    class Label : public UIView {
    public:
        CGSize intrinsicContentSize() const override { return {80, 20}; }
    };
    const auto parent = make<UIView>(CGRect(0, 0, 200, 100));
    const auto title = make<Label>(), detail = make<Label>(), line = make<Label>();
    // Detail comes before title here although its place depends on title, so the result must not
    // hang on the order of subviews.
    for (const auto& view : {detail, title, line})
        parent->addSubview(view);
    // Made before the title has its own place.
    detail->pin(Anchor::left, *title, Anchor::right, 8);
    // Two pinned sides outweigh the intrinsic width of 80: title ends at 16 + 80 = 96, so detail
    // runs from 104 to 200 - 10 = 190 and is 86 wide.
    detail->pin(Anchor::right, -10);
    const auto drop = detail->pin(Anchor::top, *title, Anchor::bottom);
    title->pin(Anchor::left, 16);
    title->pin(Anchor::centerY);
    line->pin(Anchor::height, 1);
    // The width is 200 - 32 = 168, so centring puts the left edge at 100 - 84 = 16.
    line->pin(Anchor::width, *parent, Anchor::width, -32);
    line->pin(Anchor::centerX);
    line->pin(Anchor::bottom);
    parent->layoutIfNeeded();
    EXPECT_EQ(title->frame(), CGRect(16, 40, 80, 20));
    EXPECT_EQ(detail->frame(), CGRect(104, 60, 86, 20));
    EXPECT_EQ(line->frame(), CGRect(16, 99, 168, 1));

    drop->setConstant(5);
    parent->layoutIfNeeded();
    EXPECT_EQ(detail->frame().minY(), 65);
    // Without pins the last frame stays, however wide the parent becomes.
    detail->removePins();
    parent->setFrame({0, 0, 300, 100});
    parent->layoutIfNeeded();
    EXPECT_EQ(detail->frame(), CGRect(104, 65, 86, 20));
}

TEST(ViewTest, touchesFindWhatIsSeenThroughTurnsAndPerspective) {
    class Wide : public UIView {
    public:
        using UIView::UIView;
        bool pointInside(CGPoint point) const override { return bounds().insetBy(-14, -14).contains(point); }
    };
    const auto root = make<UIView>(CGRect(0, 0, 400, 400));
    const auto turned = added(root, {100, 100, 200, 200});
    turned->setTransform(CGAffineTransform::rotation(std::numbers::pi / 6));
    const auto corner = added(turned, {0, 0, 20, 20});
    const CGPoint middleOfCorner = corner->convertTo(root.get(), CGPoint{10, 10});
    // The corner's middle lies 90 left of and 90 above the centre (200, 200). Turned by 30
    // degrees, x is 200 - 77.94 + 45, about 167.06; the 0.5 is the sine.
    EXPECT_NEAR(middleOfCorner.x, 200 - 90 * std::cos(std::numbers::pi / 6) + 90 * 0.5, 1e-9);
    EXPECT_EQ(root->hitTest(middleOfCorner), corner);
    EXPECT_EQ(root->hitTest({102, 102}), root) << "outside of the turned corner";

    CATransform3D tilted;
    tilted.m34 = -1.0 / 500;
    // The turn comes first because the perspective in m34 works on depth, and a flat view has none
    // until it is turned.
    turned->setTransform3D(CATransform3D::rotation(0.8, 0, 1, 0).concatenating(tilted));
    const CGPoint seen = corner->convertTo(root.get(), CGPoint{10, 10});
    EXPECT_EQ(root->hitTest(seen), corner);
    EXPECT_NEAR(corner->convertFrom(root.get(), seen).x, 10, 1e-9);
    turned->removeFromSuperview();

    const auto button = make<Wide>(CGRect(100, 100, 20, 20));
    root->addSubview(button);
    // The frame starts at 100 and the view reaches 14 further, to 86, so 87 hits and 85 misses.
    EXPECT_EQ(root->hitTest({87, 110}), button);
    EXPECT_EQ(root->hitTest({85, 110}), root);
    const auto veil = added(root, {0, 0, 400, 400});
    EXPECT_EQ(root->hitTest({110, 110}), veil);
    // Each entry takes the veil out of the way by one means alone, and an alpha of 0.005 already
    // counts as unseen. The resets undo the first three; the zPosition has no reset and therefore
    // stands last.
    for (const auto& pass : std::vector<std::function<void()>>{
             [&] { veil->setUserInteractionEnabled(false); },
             [&] { veil->setHidden(true); },
             [&] { veil->setAlpha(0.005); },
             [&] { button->layer()->setZPosition(1); },
         }) {
        veil->setUserInteractionEnabled(true);
        veil->setHidden(false);
        veil->setAlpha(1);
        pass();
        EXPECT_EQ(root->hitTest({110, 110}), button);
    }
}

TEST(ViewTest, movementsBeginFromWhatIsOnScreenAndTellHowTheyEnded) {
    TestClock clock;
    const auto window = make<UIWindow>();
    window->layer()->beginShowing([] {});
    const auto view = added(window, {0, 0, 100, 100});
    const auto placeSeen = [&] { return view->layer()->presentation()->position.x; };
    QStringList log;
    // The callback runs after this lambda has returned, so x is copied, while log lives as long as
    // the test. The log gets the target and 1 for finished or 0 for interrupted.
    const auto move = [&](double duration, double x) {
        UIView::animate(
            {.duration = duration, .curve = CAMediaTimingFunction::linear()}, [&] { view->setCenter({x, 50}); },
            [&log, x](bool finished) { log.append(u"%1 %2"_s.arg(x).arg(finished)); });
    };
    UIView::animate(0.3, [&] {
        view->setFrame({0, 0, 100, 200});
        // On failure ASSERT_TRUE leaves just this inner lambda, which keeps the next line from
        // using a null animation.
        const auto joined = view->layer()->animation(u"position"_s);
        ASSERT_TRUE(joined);
        EXPECT_EQ(joined->duration, 0.3);
    });
    clock.advance(1);

    move(1, 150);
    clock.advance(0.5);
    EXPECT_NEAR(placeSeen(), 100, 1e-9);
    view->setCenter({150, 50});
    EXPECT_NEAR(placeSeen(), 100, 1e-9) << "an equal value changes nothing";
    // Starts from the 100 on screen, not from the 150 that the view already holds, so nothing
    // jumps. The movement it replaces reports 0.
    move(1, 0);
    EXPECT_NEAR(placeSeen(), 100, 1e-9);
    clock.advance(0.5);
    EXPECT_NEAR(placeSeen(), 50, 1e-9);
    EXPECT_EQ(log.join(u','), "150 0");
    clock.advance(0.6);
    EXPECT_EQ(log.join(u','), "150 0,0 1");

    log.clear();
    move(1, 80);
    // A plain change outside of an animation block ends the running movement and shows at once.
    view->setCenter({90, 50});
    EXPECT_EQ(placeSeen(), 90);
    move(0, 30);
    EXPECT_EQ(placeSeen(), 30);
    EXPECT_EQ(log.join(u','), "") << "never within the call";
    clock.advance(0);
    EXPECT_EQ(log.join(u','), "80 0,30 1");
}

TEST(ViewTest, barsReachOnlyTheViewsThatTheyCover) {
    const auto sheet = make<UIView>(CGRect(0, 0, 390, 390));
    const auto list = added(sheet, {0, 0, 390, 390}, flexibleSize), middle = added(sheet, {0, 50, 390, 200});
    // A view gets the part of an inset that overlaps it. Middle spans 50 to 250: the top inset
    // ends at 68 and covers 18, while the bottom one begins at 390 - 52 = 338, below it.
    sheet->setAdditionalSafeAreaInsets({68, 0, 52, 0});
    EXPECT_EQ(list->safeAreaInsets(), (UIEdgeInsets{68, 0, 52, 0}));
    EXPECT_EQ(middle->safeAreaInsets(), (UIEdgeInsets{18, 0, 0, 0}));
    // Middle has no mask and keeps its frame, but the bottom inset now begins at 240 - 52 = 188
    // and covers 250 - 188 = 62.
    sheet->setFrame({0, 0, 390, 240});
    EXPECT_EQ(middle->safeAreaInsets(), (UIEdgeInsets{18, 0, 62, 0}));
    list->removeFromSuperview();
    EXPECT_EQ(list->safeAreaInsets(), UIEdgeInsets());
}

TEST(ViewTest, keyframesFollowEachOtherAndRestBetween) {
    TestClock clock;
    const auto window = make<UIWindow>();
    window->layer()->beginShowing([] {});
    const auto view = added(window, {0, 0, 100, 100});
    bool isFinished = false;
    // Starts and lengths are fractions of the 2 seconds: the view moves from 0 to 0.5 s, rests at
    // 150, and moves on from there between 1 and 2 s.
    UIView::animateKeyframes(
        {.duration = 2, .curve = CAMediaTimingFunction::linear()},
        [&] {
            UIView::addKeyframe(0, 0.25, [&] { view->setCenter({150, 50}); });
            UIView::addKeyframe(0.5, 0.5, [&] { view->setCenter({350, 50}); });
        },
        [&](bool finished) { isFinished = finished; });
    std::vector<double> places;
    // Each place is read before the clock advances, so the last sample is from 1.75 s.
    for (int quarter = 0; quarter < 8; ++quarter) {
        places.push_back(view->layer()->presentation()->position.x);
        clock.advance(0.25);
    }
    EXPECT_EQ(places, (std::vector<double>{50, 100, 150, 150, 150, 200, 250, 300}));
    clock.advance(0.01);
    EXPECT_TRUE(isFinished);
}

TEST(ViewTest, anOldLookMeltsIntoTheNewOne) {
    ScreenDriver screen;
    const auto view = make<UIView>(CGRect(0, 0, 100, 100));
    view->setBackgroundColor({1, 0, 0});
    screen.window().addSubview(view);
    const auto red = [&] { return screen.picture(1).pixelColor(50, 50).red(); };
    UIView::crossDissolve(view, 1, [&] { view->setBackgroundColor({0, 0, 1}); });
    EXPECT_EQ(red(), 255);
    screen.wait(0.5);
    EXPECT_NEAR(red(), 128, 10);
    screen.wait(0.6);
    EXPECT_EQ(red(), 0);
    // Nothing of the transition may remain: the view is opaque and the window has its one
    // sublayer.
    EXPECT_EQ(view->alpha(), 1);
    EXPECT_EQ(screen.window().layer()->sublayers().size(), 1u);

    // The piece spans x from 50 to 150 of a view that ends at 100. Centred at 200 it starts at
    // 150, so pixel 160 shows x = 60 of the view, still blue, and pixel 240 shows x = 140, beyond
    // its edge.
    const auto copy = view->snapshotView({50, 50, 100, 20});
    EXPECT_EQ(copy->bounds(), CGRect(0, 0, 100, 20));
    copy->setCenter({200, 200});
    screen.window().addSubview(copy);
    view->setBackgroundColor({1, 0, 0});
    EXPECT_EQ(screen.picture(1).pixelColor(160, 200), QColor(0, 0, 255));
    EXPECT_EQ(screen.picture(1).pixelColor(240, 200), QColor(0, 0, 0)) << "nothing was there";
}

TEST(ViewTest, aViewThatPaintsIsPaintedInEachNewSize) {
    struct Dial : UIView {
        Dial()
            : UIView({0, 0, 40, 40}) {
            setNeedsDisplay();
        }
        void draw(CGContext& context, const CGRect& rect) override {
            context.fill(CGRect(0, 0, rect.width() / 2, rect.height()), color);
        }
        UIColor color{1, 0, 0};
    };
    ScreenDriver screen;
    const auto dial = make<Dial>();
    screen.window().addSubview(dial);
    EXPECT_EQ(screen.picture(1).pixelColor(15, 20), QColor(255, 0, 0));
    dial->color = {0, 1, 0};
    EXPECT_EQ(screen.picture(1).pixelColor(15, 20), QColor(255, 0, 0)) << "nobody asked";
    // The new size calls for fresh painting. Half of 100 is 50, so 45 is green and 55 stays bare;
    // the old picture stretched would be red.
    dial->setFrame({0, 0, 100, 40});
    EXPECT_EQ(screen.picture(1).pixelColor(45, 20), QColor(0, 255, 0));
    EXPECT_EQ(screen.picture(1).pixelColor(55, 20), QColor(0, 0, 0));
}

TEST(ApplicationTest, statesAreToldOneByOne) {
    QStringList log;
    Tokens tokens;
    // Cutting 13 characters in front and 12 behind removes UIApplication and Notification, which
    // leaves names such as WillResignActive.
    for (const QString& name :
         {UIApplication::didBecomeActiveNotification, UIApplication::willResignActiveNotification,
          UIApplication::willEnterForegroundNotification, UIApplication::didEnterBackgroundNotification})
        tokens.add(NotificationCenter::default_().addObserver(
            name, [&log](const Notification& notification) { log.append(notification.name.mid(13).chopped(12)); }));
    UIApplication& application = UIApplication::shared();
    // Going from active to background passes through inactive and gives two notices. The repeated
    // state gives none, and the way back gives two more. The test relies on an active start.
    application.setApplicationState(UIApplication::State::background);
    application.setApplicationState(UIApplication::State::background);
    application.setApplicationState(UIApplication::State::active);
    EXPECT_EQ(log.join(u' '), "WillResignActive DidEnterBackground WillEnterForeground DidBecomeActive");
}

TEST(ApplicationTest, settingsAreOnDiskWhenTheWindowIsLeft) {
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), "settings.plist");
    UserDefaults settings(file);
    // These settings live on the stack, so the former ones must be put back before the test
    // returns.
    UserDefaults* const former = UserDefaults::replaceStandard(&settings);
    settings.set(1, "key");
    UIApplication::shared().setApplicationState(UIApplication::State::inactive);
    // EXPECT_TRUE goes on after a failure, so the state and the standard settings are restored
    // even then.
    EXPECT_TRUE(FileManager::fileExists(file));
    UIApplication::shared().setApplicationState(UIApplication::State::active);
    UserDefaults::replaceStandard(former);
}
