/*
 * Tries a view full of styled controls by touching, typing and dragging, and judges them by their
 * values, their callbacks and the colours of pixels on the screen. The fixture puts a new
 * ControlsView into a window for each of its tests, so that styles and closures added by one don't
 * reach the next. The last test needs no screen and follows a published value until an object is
 * gone.
 */
#include "OrvaneKit/ControlActions.h"
#include "OrvaneKit/GestureActions.h"
#include "OrvaneKit/StyleObject.h"
#include "platform/foundation/Published.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPickerView.h"
#include "platform/ui/UITextInput.h"
#include "tests/kit/ControlsView.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// The screen is declared first and so outlives this fixture's own reference to the controls, as
// members are destroyed in reverse order.
class ControlsTest : public testing::Test {
protected:
    ControlsTest() {
        // The height is asked for the same width that is set, since it may depend on it. The short
        // wait lets the first layout and drawing happen before a test reads pixels.
        controls->setFrame({16, 16, 358, controls->intrinsicHeight(358)});
        screen.window().addSubview(controls);
        screen.wait(0.05);
    }

    // Takes a place in the view's own coordinates to the window's. The picture is drawn at scale
    // 1, so a point there is a pixel.
    QColor colorAt(const UIView& view, CGPoint place) {
        const CGPoint at = view.convertTo(nullptr, place);
        return screen.picture(1).pixelColor(int(at.x), int(at.y));
    }

    ScreenDriver screen;
    const Ref<ControlsView> controls = make<ControlsView>();
};

// Counts its calls. It serves as the target of a control and as an object whose end is watched.
struct Target : Object {
    int calls = 0;
    void hear() { ++calls; }
};

} // namespace

TEST_F(ControlsTest, buttonsHavePicturesBehind) {
    screen.save("kit-controls");
    const CGPoint edge(8, 24);
    const auto isBlue = [](const QColor& color) { return color.blue() > color.green(); };
    EXPECT_TRUE(isBlue(colorAt(*controls->pictured, edge)));
    // Off, but as strong as the one that is on.
    EXPECT_EQ(colorAt(*controls->pale, edge), colorAt(*controls->pictured, edge));

    screen.touchDown(Ref<UIView>(controls->pictured));
    // Gives the picture for the pressed state time to appear.
    screen.wait(0.3);
    EXPECT_FALSE(isBlue(colorAt(*controls->pictured, edge)));
    screen.touchUp();
    const CGPoint middle(60, 10);
    // Green serves as the measure of brightness. Pressed it must rise by more than 40, and after
    // the release come back to exactly this value.
    const int dark = colorAt(*controls->glowing, middle).green();
    screen.touchDown(Ref<UIView>(controls->glowing));
    screen.wait(0.3);
    screen.save("kit-controls-pressed");
    EXPECT_GT(colorAt(*controls->glowing, middle).green(), dark + 40);
    screen.touchUp();
    screen.wait(0.3);
    EXPECT_EQ(colorAt(*controls->glowing, middle).green(), dark);

    const CGRect title = controls->corner->titleLabel()->frame();
    // Zero on both axes means that the title sits in the upper left corner instead of the middle.
    EXPECT_EQ(title.minX(), 0);
    EXPECT_EQ(title.minY(), 0);
}

TEST_F(ControlsTest, lettersShrinkInTheirFieldBeforeTheyScroll) {
    const auto& field = controls->shrinking;
    screen.tap(Ref<UIView>(field));
    screen.press(UIKey::Code::end);
    // Measured anew at each call, because every change of the text can change the size of the
    // letters. The height of the caret stands for that size.
    const auto caret = [&] { return field->textInput()->caretRectInWindow(); };
    const double small = caret().height();
    // The caret is at the end of the text, so the text reaches no further than the field.
    EXPECT_LE(caret().maxX(), field->convertTo(nullptr, field->bounds()).maxX());
    screen.save("kit-controls-typing");
    field->setText(u"Short"_s);
    EXPECT_GT(caret().height(), small);
    // The smallest letters scroll.
    field->setText(QString(400, u'm'));
    // With 400 letters shrinking has a floor: the caret stays at least 9 high, though no taller
    // than for the first long text.
    EXPECT_GE(caret().height(), 9);
    EXPECT_LE(caret().height(), small);
}

TEST_F(ControlsTest, theFirstLetterReplacesAnOldText) {
    screen.tap(Ref<UIView>(controls->clearing));
    EXPECT_FALSE(controls->clearing->rightView()->isHidden());
    screen.type(u"ab"_s);
    // The a replaces the old text and the b is added to it. If every letter replaced the text,
    // just b would be left.
    EXPECT_EQ(controls->clearing->text(), u"ab"_s);
    // Touching another field ends editing here, and the view on the right hides again.
    screen.tap(Ref<UIView>(controls->shrinking));
    EXPECT_TRUE(controls->clearing->rightView()->isHidden());

    // Now the text goes as soon as editing begins, before a key is pressed.
    style(controls->clearing).clearsOnInsertion(false).clearsOnBeginEditing(true);
    screen.tap(Ref<UIView>(controls->clearing));
    EXPECT_EQ(controls->clearing->text(), QString());
}

TEST_F(ControlsTest, aPatientSliderTellsItsValueAtTheEnd) {
    std::vector<double> patient, eager;
    onChange(*controls->patient, [&](double value) { patient.push_back(value); });
    onChange(*controls->pictures, [&](double value) { eager.push_back(value); });
    for (const auto& slider : {controls->patient, controls->pictures})
        screen.drag(Ref<UIView>(slider), {60, 0});
    // Exactly one value, and it is the final one. The other slider reports on the way as well.
    EXPECT_EQ(patient, std::vector<double>{controls->patient->value()});
    EXPECT_GT(eager.size(), 3u);
    // As far as the finger, on the track between the pictures.
    EXPECT_NEAR(controls->pictures->value(), 0.5 + 60 / (358 - 10 - 20 - 2 * 10 - 28.0), 0.03);
}

TEST_F(ControlsTest, picturesFollowEachOther) {
    const CGPoint middle(controls->film->bounds().midX(), controls->film->bounds().midY());
    const QColor first = colorAt(*controls->film, middle);
    screen.wait(0.5);
    EXPECT_GT(colorAt(*controls->film, middle).red(), first.red() + 50);
    // Two rounds end between 1.9 and 2.1 seconds after the start, so one lasts about a second.
    style(controls->film).animationRepeatCount(2);
    controls->film->startAnimating();
    screen.wait(1.9);
    EXPECT_TRUE(controls->film->isAnimating());
    screen.wait(0.2);
    EXPECT_FALSE(controls->film->isAnimating());
    // There is no image without them.
    EXPECT_EQ(colorAt(*controls->film, middle), QColor(Qt::black));
}

TEST_F(ControlsTest, aWheelHasRowsOfItsOwn) {
    // The tap lands 44 below the height of 70, on the row after the chosen one, which then rolls
    // into its place. The wait lets it come to rest.
    screen.tap(controls->wheel->convertTo(nullptr, CGPoint(controls->wheel->bounds().midX(), 70 + 44)));
    screen.wait(1);
    EXPECT_EQ(controls->wheel->selectedRow(), 1);
}

TEST_F(ControlsTest, controlsTellTheirPrimaryActionAndRepeatedTouches) {
    const auto target = make<Target>();
    int primary = 0, repeated = 0, values = 0;
    controls->pictured->on(UIControlEvents::primaryActionTriggered, [&] { ++primary; });
    controls->pictured->on(UIControlEvents::touchDownRepeat, [&] { ++repeated; });
    controls->patient->on(UIControlEvents::primaryActionTriggered, [&] { ++values; });
    style(controls->pictured).addTarget(target.get(), &Target::hear, UIControlEvents::touchUpInside);
    screen.doubleTap(Ref<UIView>(controls->pictured));
    // Each of the two taps triggers the primary action and reaches the target, but just the second
    // touch counts as a repeat.
    EXPECT_EQ(primary, 2);
    EXPECT_EQ(repeated, 1);
    EXPECT_EQ(target->calls, 2);
    // Target, method and event are the same as when it was added. The second of waiting keeps the
    // next tap from being a repeat of the last.
    style(controls->pictured).removeTarget(target.get(), &Target::hear, UIControlEvents::touchUpInside);
    screen.wait(1);
    screen.tap(Ref<UIView>(controls->pictured));
    EXPECT_EQ(repeated, 1);
    EXPECT_EQ(target->calls, 2);
    screen.drag(Ref<UIView>(controls->patient), {60, 0});
    // The patient slider triggers its primary action once for the whole drag.
    EXPECT_EQ(values, 1);
}

TEST_F(ControlsTest, aHoldMayWaitForATap) {
    const auto view = make<UIView>(CGRect(100, 600, 100, 100));
    screen.window().addSubview(view);
    int holds = 0;
    // A hold reports several states, so just its beginning is counted. One tap has to come before
    // it, and then 0.5 seconds of holding.
    addLongPressGesture(
        *view, [&](UILongPressGestureRecognizer& hold) { holds += hold.state() == UIGestureRecognizer::State::began; },
        0.5, 10, 1, 1);
    // Long enough, but without a tap before it, so nothing begins.
    screen.hold(Ref<UIView>(view), 1);
    EXPECT_EQ(holds, 0);
    screen.wait(1);
    screen.touchDown(Ref<UIView>(view));
    screen.touchUp();
    // A short step of the clock parts the tap from the hold and still lets them belong together.
    // The 0.6 seconds after it exceed the 0.5 needed.
    screen.clock().advance(0.1);
    screen.touchDown(Ref<UIView>(view));
    screen.wait(0.6);
    EXPECT_EQ(holds, 1);
    screen.touchUp();
}

TEST(ObserveTest, valuesAreToldUntilTheObjectIsGone) {
    struct Counter : Object {
        Published<int> number = 0;
    };
    const auto counter = make<Counter>();
    auto object = make<Target>();
    std::vector<int> told;
    // The condition is asked with each value and ignores the value itself. It watches the object
    // without owning it, or clearing the variable below would not release it. The token is kept to
    // the end, so the silence comes from the condition and not from a lost subscription.
    const Token token = observeUntil(
        counter->number.publisher(), [isReleased = releasedCondition(object)](int) { return isReleased(); },
        [&](int value) { told.push_back(value); });
    // Drops anything told on subscribing, so that just the later changes count.
    told.clear();
    counter->number = 1;
    object = nullptr;
    counter->number = 2;
    // A new object in the same variable doesn't start the telling again, so 3 goes unheard like 2.
    object = make<Target>();
    counter->number = 3;
    EXPECT_EQ(told, std::vector<int>{1});
}
