/*
 * Shows toasts, a tutorial card and a banner, and follows them until they leave by time, touch or
 * key. The fixture's show() waits half a second after showing, so that much of a toast's time is
 * already spent when a test goes on. The sums of the waits therefore matter: they are chosen to
 * fall just before or after the moment of leaving. Whether a toast is there is judged by its title
 * on the screen, so nothing else may say "Saved".
 */
#include "PellamComponents/ToastView.h"
#include "PellamComponents/TutorialCardView.h"
#include "PellamComponents/TutorialView.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class Listener final : public Object, public PopupDelegate {
public:
    void popupTapped() override { ++taps; }
    int taps = 0;
};

class ToastTest : public testing::Test {
protected:
    ToastTest() {
        const auto root = make<UIViewController>();
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
        screen.wait(0.1);
    }

    // It has come to rest.
    Ref<ToastView> show(double delay) {
        const auto toast = make<ToastView>();
        toast->setTitle(u"Saved"_s);
        toast->setMessage(u"Your video is in Photos."_s);
        toast->setDismisTimer(delay);
        toast->delegate = listener;
        toast->showNotification();
        screen.wait(0.5);
        return toast;
    }
    bool isThere() { return screen.shows("Saved"); }

    ScreenDriver screen;
    const Ref<Listener> listener = make<Listener>();
};

constexpr double middle = 30 + 32;

} // namespace

TEST_F(ToastTest, itLeavesByItself) {
    const auto toast = show(2);
    EXPECT_EQ(toast->center(), (CGPoint{195, middle}));
    // This is 0.96 of the window's width of 390.
    EXPECT_NEAR(toast->bounds().width(), 374.4, 1e-9);
    screen.save("toast");
    EXPECT_FALSE(screen.shows("xmark"));
    toast->setBackgroundColor(UIColor(0, 0, 1));
    EXPECT_EQ(screen.picture(1).pixelColor(300, int(middle)), QColor(Qt::blue));
    // With the 0.5 from show() this makes 1.9 of its 2 seconds, and the next wait takes it to 2.5,
    // past its end and the way out.
    screen.wait(1.4);
    EXPECT_TRUE(isThere());
    screen.wait(0.6);
    EXPECT_FALSE(isThere());
    EXPECT_FALSE(toast->superview());
}

TEST_F(ToastTest, moreWordsStayLonger) {
    // Measures in steps of 0.25 with the way out included, and returns only when the toast is
    // gone, so the next one begins on an empty screen.
    const auto secondsOf = [this](const QString& message) {
        showToast(u"Saved"_s, message);
        double seconds = 0;
        for (; isThere(); seconds += 0.25)
            screen.wait(0.25);
        return seconds;
    };
    const double short_ = secondsOf(QString());
    EXPECT_GE(short_, 2);
    EXPECT_GE(secondsOf(QString(100, u'a')), short_ + 3);
}

TEST_F(ToastTest, onAWideScreenItIsAsWideAsItsWords) {
    const auto widthOf = [this](CGSize window, const QString& message) {
        screen.resize(window);
        const Ref<ToastView> toast = showToast(u"Saved"_s, message);
        screen.wait(0.5);
        EXPECT_NEAR(toast->center().x, window.width / 2, 0.5);
        return toast->bounds().width();
    };
    const QString sentence(64, u'a');
    const double usual = widthOf({1366, 768}, u"Short"_s);
    EXPECT_GT(widthOf({1366, 768}, sentence), usual + 50);
    screen.save("toast-wide");
    // A centred toast narrower than 966 leaves at least 200 points free on either side.
    EXPECT_LT(widthOf({1366, 768}, QString(400, u'a')), 1366 - 400) << "the buttons of the header stay free";
}

TEST_F(ToastTest, withoutATimeItStaysAndCanBeClosed) {
    // A delay of 0 means no end, not an end at once. Such a toast has the cross, which one with a
    // time lacks.
    const auto toast = show(0);
    int closed = 0;
    toast->setCancelHandlerBlock([&] { ++closed; });
    toast->setImage(UIImage::named(u"blendmodeImage"_s));
    screen.wait(60);
    screen.save("toast-stays");
    toast->subtitleLabel->setText(u"48%"_s);
    EXPECT_TRUE(screen.shows("48%"));
    screen.tap("xmark");
    screen.wait(0.5);
    EXPECT_FALSE(isThere());
    EXPECT_EQ(closed, 1);
    // Closing by the cross calls the cancel handler and does not count as a tap for the delegate.
    EXPECT_EQ(listener->taps, 0);
}

TEST_F(ToastTest, aTapTakesItAwayOrDoesWhatItIsFor) {
    show(2);
    screen.tap({100, middle});
    screen.wait(0.5);
    EXPECT_FALSE(isThere());
    // Without onTap, a tap tells the delegate and sends the toast away.
    EXPECT_EQ(listener->taps, 1);

    int taps = 0;
    show(2)->onTap = [&] { ++taps; };
    screen.wait(1);
    screen.tap({100, middle});
    EXPECT_EQ(taps, 1);
    // By now 0.5 + 1 + 1.8 = 3.3 seconds have passed since it was shown, more than its 2, but only
    // 1.8 since the tap. The delegate is not told when onTap is set.
    screen.wait(1.8);
    EXPECT_TRUE(isThere()) << "its time begins anew";
    screen.wait(0.6);
    EXPECT_FALSE(isThere());
    EXPECT_EQ(listener->taps, 1);
}

TEST_F(ToastTest, theNextTabLeadsToWhatItIsFor) {
    const auto page = make<UIViewController>();
    const auto save = make<UIButton>(UIButtonConfiguration::quiet(), u"Save"_s);
    save->setFrame({20, 300, 200, 48});
    page->view()->addSubview(save);
    // Tab would come to this button after the first one, so it shows whether the toast is really
    // put in between.
    const auto next = make<UIButton>(UIButtonConfiguration::quiet(), u"Share"_s);
    next->setFrame({20, 400, 200, 48});
    page->view()->addSubview(next);
    screen.window().rootViewController()->present(page, false);
    screen.press(UIKey::Code::tab);
    ASSERT_TRUE(save->isFirstResponder());

    const auto toast = make<ToastView>();
    toast->setTitle(u"Saved"_s);
    int opened = 0;
    toast->onTap = [&] { ++opened; };
    toast->setDismisTimer(2);
    toast->showNotification();
    screen.wait(1);
    screen.press(UIKey::Code::tab);
    // Six seconds after being shown it is still there, as the focus holds back its time of 2
    // seconds. The time runs again after Enter, and then the focus returns to where it came from.
    screen.wait(5);
    screen.save("toast-keys");
    EXPECT_TRUE(isThere()) << "it waits for whoever has come there";
    screen.press(UIKey::Code::enter);
    EXPECT_EQ(opened, 1);
    screen.wait(2.5);
    EXPECT_FALSE(isThere());
    EXPECT_TRUE(save->isFirstResponder());

    showToast(u"Saved"_s, {})->onTap = [] {};
    screen.wait(0.5);
    screen.press(UIKey::Code::tab);
    EXPECT_FALSE(save->isFirstResponder() || next->isFirstResponder());
    screen.press(UIKey::Code::escape);
    // There is no wait before this check: the focus must be back at once, while the toast is still
    // on its way out.
    EXPECT_TRUE(save->isFirstResponder()) << "a second Escape is not for what is leaving";
}

TEST_F(ToastTest, aFingerHoldsItAndThrowsItOff) {
    const auto toast = show(1);
    // Five seconds of holding outlast its time of one second.
    screen.hold({100, middle}, 5);
    EXPECT_TRUE(isThere());

    screen.touchDown({100, middle});
    screen.moveTo({100, middle + 20});
    // The toast gives way only a little: the finger goes 400 down and 300 to the right, the toast
    // less than 32 and 25.
    screen.moveTo({400, middle + 400});
    EXPECT_LT(toast->center().y, middle + 32);
    EXPECT_LT(toast->center().x, 195 + 25);
    screen.touchUp();
    screen.wait(0.4);
    EXPECT_EQ(toast->center(), (CGPoint{195, middle}));

    // A slow pull of 40 is not enough and one of 41 is. The waits of 0.5 stay below its time of 1
    // second, so the second toast-less screen is owed to the pull and not to the clock.
    screen.drag({100, middle}, {0, -40}, 1);
    screen.wait(0.5);
    EXPECT_TRUE(isThere());
    screen.drag({100, middle}, {0, -41}, 1);
    screen.wait(0.5);
    EXPECT_FALSE(isThere());

    show(1);
    // Only 30 points, but in 0.04 seconds: the speed of 750 points a second decides here, not the
    // distance. 0.5 + 0.04 + 0.3 is still less than its time.
    screen.fling({100, middle}, {0, -30}, 0.04);
    screen.wait(0.3);
    EXPECT_FALSE(isThere());
}

TEST_F(ToastTest, aCardStandsAboveWhatItIsAbout) {
    const auto root = screen.window().rootViewController()->view();
    const auto toolbar = make<UIView>(CGRect(0, 700, 390, 60));
    root->addSubview(toolbar);
    const auto card = make<TutorialCardView>(
        u"Draw over what you want to change. The rest of the photo stays as it is."_s, u"hand.draw.fill"_s, true);
    int closed = 0;
    card->onClose = [&] { ++closed; };
    card->presentIn(*root, 16, toolbar.get(), 16);
    screen.wait(0.5);
    screen.save("tutorial-card");
    // The card ends 16 above the toolbar, 700 - 16, and keeps 16 from both sides, 390 - 32 = 358.
    EXPECT_EQ(card->frame().maxY(), 684);
    EXPECT_EQ(card->frame().width(), 358);
    EXPECT_GT(card->frame().height(), 18 + 26 + 10 + 2 * 19 + 18) << "two lines of text";
    screen.tap(Ref<UIView>(card));
    // This follows right after a tap on the card, and still onClose may run only once.
    card->dismiss();
    screen.wait(0.4);
    EXPECT_FALSE(card->superview());
    EXPECT_EQ(closed, 1);
}

TEST_F(ToastTest, aBannerLeavesToTheRight) {
    const auto show = [&](double delay) {
        const auto banner = make<TutorialView>();
        banner->setTitle(u"Only 60 seconds fit on a page"_s);
        banner->setMessage(u"Drag the yellow frame to the part that you like best."_s);
        banner->setDismisTimer(delay);
        banner->setCenter({banner->center().x, 500});
        screen.window().addSubview(banner);
        banner->showNotification();
        screen.wait(0.5);
        // Only a weak reference goes out, so isGone() shows that the window has let go of the
        // banner and nothing else keeps it alive.
        return Weak<TutorialView>(banner);
    };
    const auto first = show(0);
    screen.save("tutorial-banner");
    // A throw to the left must not take it away, only one to the right.
    screen.fling({200, 500}, {-120, 0});
    screen.wait(0.5);
    EXPECT_FALSE(first.isGone());
    screen.fling({100, 500}, {120, 0});
    screen.wait(0.5);
    EXPECT_TRUE(first.isGone());
    const auto second = show(3);
    // Together with the 0.5 in show() this is 2.5 of its 3 seconds, and the next wait ends at 3.5.
    screen.wait(2);
    EXPECT_FALSE(second.isGone());
    screen.wait(1);
    EXPECT_TRUE(second.isGone());
}
