/*
 * Types into the number alert with keys and buttons, and checks what it shows and what it hands
 * on. The fixture opens alerts over an empty root controller and gathers the confirmed values in
 * one list, so a refused entry is known by the list staying empty. Where a test opens several
 * alerts, they share one screen, and each has to be gone before the next one comes.
 */
#include "PellamComponents/NumberInputAlert.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class NumberInputTest : public testing::Test {
protected:
    NumberInputTest() { screen.window().setRootViewController(make<UIViewController>()); }

    void open(NumberInputAlert alert) {
        alert.title = u"Brush size"_s;
        alert.onConfirm = [this](double value) { typed.push_back(value); };
        present(alert);
        screen.wait(0.5);
    }
    void write(const char* text) {
        screen.shortcut('a');
        screen.press(UIKey::Code::backspace);
        screen.type(QString::fromUtf8(text));
        screen.wait(0.1);
    }
    // This works only while the alert's field has the focus, since the first responder is taken
    // for a text field.
    QString written() { return as<UITextField>(screen.window().firstResponder())->text(); }

    ScreenDriver screen;
    std::vector<double> typed;
};

const QString wrong = u"This number does not fit here."_s;

} // namespace

TEST_F(NumberInputTest, onlyWholeNumbersWithinTheBoundsPass) {
    // What is typed is divided by 100 and must lie in 0.05 to 1 with both ends included, so 5 and
    // 100 pass while 4 and 101 do not. The last number has twenty digits, more than a 64-bit
    // integer holds.
    const struct {
        const char* text;
        std::optional<double> value;
    } cases[] = {{"50", 0.5}, {"+5", 0.05}, {"007", 0.07}, {"5", 0.05}, {"100", 1},
                 {"4", {}},   {"101", {}},  {"1.5", {}},   {"1,5", {}}, {" 50", {}},
                 {"-", {}},   {"abc", {}},  {"-50", {}},   {"٥٠", {}},  {"99999999999999999999", {}}};
    for (const auto& [text, value] : cases) {
        typed.clear();
        open({.minValue = 0.05, .maxValue = 1, .valueMultiplier = 100});
        write(text);
        EXPECT_EQ(screen.shows(wrong), !value) << text;
        if (!value) screen.save("number-input-wrong");
        screen.press(UIKey::Code::enter);
        screen.wait(0.5);
        EXPECT_EQ(typed, value ? std::vector{*value} : std::vector<double>()) << text;
        EXPECT_EQ(screen.shows("Cancel"), !value) << text;
        if (value) continue;
        write("8");
        EXPECT_EQ(written(), "8") << "the next try needs no click";
        screen.tap("Cancel");
        screen.wait(0.5);
        EXPECT_TRUE(typed.empty());
    }
}

TEST_F(NumberInputTest, itShowsWholeNumbers) {
    // The fraction is cut off, not rounded: 49.9 gives 49. But 0.29 * 100 is 28.999999999999996 as
    // a double, and a bare cut would make 28 of it.
    for (const auto& [value, text] : {std::pair{0.499, "49"}, std::pair{0.29, "29"}, std::pair{-0.29, "-29"}}) {
        open({.minValue = -1, .maxValue = 1, .valueMultiplier = 100, .initialValue = value});
        EXPECT_EQ(written(), QLatin1String(text));
        EXPECT_TRUE(screen.shows("Type a number from -100 to 100."));
        screen.type("7");
        EXPECT_EQ(written(), "7") << "what is typed takes its place";
        screen.press(UIKey::Code::escape);
        screen.wait(0.5);
        EXPECT_FALSE(screen.shows("Cancel"));
    }
}

TEST_F(NumberInputTest, itAsksForNumbersThatPass) {
    // The bounds move inwards to whole numbers, 0.1 to 1 and 5.4 to 5. No whole number in that
    // range stands for 0.5, so the field begins empty, which does not count as wrong.
    open({.minValue = 0.1, .maxValue = 5.4, .initialValue = 0.5});
    EXPECT_TRUE(screen.shows("Type a number from 1 to 5."));
    EXPECT_EQ(written(), "");
    EXPECT_FALSE(screen.shows(wrong));
}

TEST_F(NumberInputTest, aQuickValueOnlyFillsTheField) {
    open({.quickValues = {1, 2, 3, 4, 5}, .minValue = 0, .maxValue = 4});
    screen.save("number-input-empty");
    // OK on an empty field must leave the alert open, or the next tap would find no 5.
    screen.tap("OK");
    screen.tap("5");
    EXPECT_EQ(written(), "5");
    EXPECT_TRUE(screen.shows(wrong));
    screen.tap("4");
    screen.save("number-input-quick");
    EXPECT_TRUE(typed.empty());
    screen.tap("OK");
    EXPECT_EQ(typed, std::vector{4.0});
}
