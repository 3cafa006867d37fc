#include "OrvaneKit/Controllers.h"
#include "OrvaneKit/Notices.h"
#include "OrvaneKit/OrvaneAlert.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UITextField.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

namespace {

class AlertTest : public testing::Test {
protected:
    AlertTest() { screen.window().setRootViewController(root); }
    void wait() { screen.wait(0.6); }

    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST_F(AlertTest, aQuestionIsAskedInOneExpression) {
    QString answer, chosen;
    OrvaneAlert(QStringLiteral("Rename"))
        .message(QStringLiteral("errors.error"))
        .attributedDetailMessage(QStringLiteral("100% sure about %s"))
        .textField([](UITextField& field) { field.setText(QStringLiteral("Wind")); })
        .cancelAction(QStringLiteral("main.close"))
        .defaultAction(QStringLiteral("Ok"), [&](UIAlertAction&) { answer = OrvaneAlert::textFieldText(); })
        .show();
    wait();
    screen.save("kit-alert");
    EXPECT_EQ(
        screen.text(),
        "Rename\nSomething went wrong. Please try again.\n100% sure about %s\nWind\nmultiply.circle.fill\nClose\nOK");
    screen.press(UIKey::Code::end);
    screen.type(QStringLiteral("y"));
    screen.tap("OK");
    wait();
    EXPECT_EQ(answer, "Windy");
    EXPECT_FALSE(root->presentedViewController());

    OrvaneAlert({}, {}, OrvaneAlert::Style::actionSheet)
        .attributedTitle(QStringLiteral("Size"), {.textColor = UIColor::named(QStringLiteral("label"))})
        .textField()
        .actions({QStringLiteral("Small"), QStringLiteral("Large")}, [&](UIAlertAction& each) { chosen = each.title; })
        .action({}, UIAlertAction::Style::destructive, {},
                {.alignment = NSTextAlignment::left,
                 .image = UIImage::system(QStringLiteral("trash")),
                 .titleColor = UIColor::named(QStringLiteral("systemRed")),
                 .checked = true})
        .show();
    wait();
    screen.save("kit-alert-sheet");
    EXPECT_EQ(screen.text(), "Size\nSmall\nLarge\nNone");
    screen.tap("Large");
    wait();
    EXPECT_EQ(chosen, "Large");
}

TEST_F(AlertTest, anAlertFindsItsPlaceAndMayGoByItself) {
    const auto sheet = make<UIViewController>();
    root->present(sheet, false);
    ErrorAlert::showNoInternet();
    wait();
    screen.save("kit-alert-no-internet");
    EXPECT_TRUE(sheet->presentedViewController());
    EXPECT_TRUE(screen.shows("No connection. Your projects are still here."));
    screen.tap("OK");
    wait();
    EXPECT_EQ(topController(), sheet);

    OrvaneAlert(QStringLiteral("Copied")).show(root).dismiss(2);
    wait();
    EXPECT_TRUE(screen.shows("Copied"));
    screen.wait(2.5);
    EXPECT_FALSE(screen.shows("Copied"));
    EXPECT_EQ(topController(), sheet);
}

TEST_F(AlertTest, aMissingRightLeadsToTheSettings) {
    int opened = 0;
    bool wentOn = false;
    UIApplication::shared().openSettings = [&] { ++opened; };
    const auto ask = [&](const char* answer) {
        showNeedPermissonAlert(QStringLiteral("errors.error"), [&](bool isCancelled) { wentOn = isCancelled; });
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
    UIApplication::shared().openSettings = {};
}
