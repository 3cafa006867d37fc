/*
 * Drives the overlay that covers the window during an export. The tests write to the shared
 * observers or tap Cancel, let the screen run for a while, and then look at the texts, the idle
 * timer and the observers. The observers outlive a test, so the overlay has to put progress and
 * cancelExport back when it goes.
 */
#include "Vantile/rendering/ExportVideoLoadingView.h"
#include "Vantile/rendering/ExportVideoObservers.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

class ExportOverlay : public testing::Test {
protected:
    ExportOverlay() {
        const auto controller = make<UIViewController>();
        controller->view()->setBackgroundColor(UIColor(0.2, 0.4, 0.5));
        screen.window().setRootViewController(controller);
        const auto view = make<ExportVideoLoadingView>(UIBlurEffect::Style::prominent, controller->view()->bounds());
        view->loadingText = u"Making your video\nKeep this window open for a moment."_s;
        controller->view()->addSubview(view);
        // Held weakly: once the window lets go of the view, isGone() turns true.
        overlay = view;
        screen.wait(0.5);
    }

    ScreenDriver screen;
    ExportVideoObservers& observers = ExportVideoObservers::shared();
    Weak<ExportVideoLoadingView> overlay;
};

TEST_F(ExportOverlay, ShowsHowFarItHasComeAndLeavesAtTheEnd) {
    observers.progress = 0.3F;
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("30%"));
    EXPECT_TRUE(UIApplication::shared().isIdleTimerDisabled());
    observers.progress = 0.64F;
    screen.wait(0.5);
    screen.save("export-overlay");
    screen.resize({900, 700});
    EXPECT_EQ(overlay.lock()->frame(), CGRect(0, 0, 900, 700)) << "nothing below it can be clicked";
    EXPECT_EQ(screen.placeOf("Cancel").x, 450);

    // 99.5 rounds to 100 per cent and counts as the end. The text still shows after 0.4 seconds,
    // and half a second later the view is gone.
    observers.progress = 0.995F;
    screen.wait(0.4);
    EXPECT_TRUE(screen.shows("100%"));
    screen.wait(0.5);
    EXPECT_TRUE(overlay.isGone());
    EXPECT_FALSE(UIApplication::shared().isIdleTimerDisabled());
    EXPECT_EQ(observers.progress, 0.0F);
}

TEST_F(ExportOverlay, TellsOnceThatAPersonCancels) {
    int cancellations = 0;
    // Adds 1 for true and 0 for false, so the return to false does not count.
    const Token token = observers.cancelExport.sink([&](bool isCancelled) { cancellations += isCancelled; });
    screen.tap("Cancel");
    screen.wait(0.5);
    EXPECT_EQ(cancellations, 1);
    EXPECT_TRUE(overlay.isGone());
    EXPECT_FALSE(observers.cancelExport.get()) << "ready for the next export";
}

} // namespace
