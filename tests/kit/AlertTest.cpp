/*
 * Plays through alerts as a person would: an alert is built and shown, the screen is read as text,
 * a button is tapped by its title, and then the handler's result and the controller left on top
 * are checked. The tests wait after each showing and each tap, as the screen needs time to change.
 */
#include "OrvaneKit/Controllers.h"
#include "OrvaneKit/Notices.h"
#include "OrvaneKit/OrvaneAlert.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UITextField.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class AlertTest : public testing::Test {
protected:
    // Alerts need a controller in the window to be presented on. Both members exist by the time
    // this body runs.
    AlertTest() { screen.window().setRootViewController(root); }
    void wait() { screen.wait(0.6); }

    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST_F(AlertTest, aQuestionIsAskedInOneExpression) {
    // The handlers write to these by reference after show() has returned, so they stand outside
    // the alerts.
    QString answer, chosen;
    OrvaneAlert(u"Rename"_s)
        .message(u"errors.error"_s)
        .attributedDetailMessage(u"100% sure about %s"_s)
        .textField([](UITextField& field) { field.setText(u"Wind"_s); })
        .cancelAction(u"main.close"_s)
        .defaultAction(u"Ok"_s, [&](UIAlertAction&) { answer = OrvaneAlert::textFieldText(); })
        .show();
    wait();
    screen.save("kit-alert");
    // Keys such as errors.error are looked up, while text that is no key stays as it is, per cent
    // signs included.
    EXPECT_EQ(
        screen.text(),
        "Rename\nSomething went wrong. Please try again.\n100% sure about %s\nWind\nmultiply.circle.fill\nClose\nOK");
    // Puts the caret behind "Wind", so that the typed letter makes "Windy".
    screen.press(UIKey::Code::end);
    screen.type(u"y"_s);
    screen.tap("OK");
    wait();
    EXPECT_EQ(answer, "Windy");
    EXPECT_FALSE(root->presentedViewController());

    OrvaneAlert({}, {}, OrvaneAlert::Style::actionSheet)
        .attributedTitle(u"Size"_s, {.textColor = UIColor::named(u"label"_s)})
        .textField()
        .actions({u"Small"_s, u"Large"_s}, [&](UIAlertAction& each) { chosen = each.title; })
        .action({}, UIAlertAction::Style::destructive, {},
                {.alignment = NSTextAlignment::left,
                 .image = UIImage::system(u"trash"_s),
                 .titleColor = UIColor::named(u"systemRed"_s),
                 .checked = true})
        .show();
    wait();
    screen.save("kit-alert-sheet");
    // The action without a title appears as "None", and the call of textField() adds nothing to
    // the text of a sheet.
    EXPECT_EQ(screen.text(), "Size\nSmall\nLarge\nNone");
    screen.tap("Large");
    wait();
    // Both choices share one handler, which tells them apart by the title of the action it is
    // given.
    EXPECT_EQ(chosen, "Large");
}

TEST_F(AlertTest, anAlertFindsItsPlaceAndMayGoByItself) {
    const auto sheet = make<UIViewController>();
    root->present(sheet, false);
    ErrorAlert::showNoInternet();
    wait();
    screen.save("kit-alert-no-internet");
    // The alert was given no controller and has to find the sheet, as root is already presenting.
    EXPECT_TRUE(sheet->presentedViewController());
    EXPECT_TRUE(screen.shows("No connection. Your projects are still here."));
    screen.tap("OK");
    wait();
    EXPECT_EQ(topController(), sheet);

    // Here root is named although the sheet covers it. After 0.6 s the alert is still there; after
    // 3.1 s its 2 s are over and it is gone, with the sheet left in place.
    OrvaneAlert(u"Copied"_s).show(root).dismiss(2);
    wait();
    EXPECT_TRUE(screen.shows("Copied"));
    screen.wait(2.5);
    EXPECT_FALSE(screen.shows("Copied"));
    EXPECT_EQ(topController(), sheet);
}

TEST_F(AlertTest, aMissingRightLeadsToTheSettings) {
    int opened = 0;
    bool wentOn = false;
    // Counts the calls in place of opening real settings.
    UIApplication::shared().openSettings = [&] { ++opened; };
    const auto ask = [&](const char* answer) {
        showNeedPermissonAlert(u"errors.error"_s, [&](bool isCancelled) { wentOn = isCancelled; });
        wait();
        screen.tap(answer);
        wait();
    };
    ask("Open settings");
    EXPECT_EQ(opened, 1);
    EXPECT_FALSE(wentOn);
    ask("Close");
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(wentOn);
    // The handler belongs to the shared application and refers to a local variable, so it has to
    // go before the test ends.
    UIApplication::shared().openSettings = {};
}
