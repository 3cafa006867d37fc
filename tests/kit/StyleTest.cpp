/*
 * Builds views, changes them through chained style() calls and reads the outcome back from the
 * views, their layers or the drawn pixels. The first tests need no window, since properties can be
 * read at once. The button and picture tests put their views into a ScreenDriver window, because
 * touches, animations and pixels need a screen and a clock that moves on. The kind of reference
 * given to style() decides which members the chain offers, and this is checked while compiling as
 * well as at run time.
 */
#include "OrvaneKit/StyleObject.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class FancyButton : public UIButton {};

// Asks whether the chained call compiles, so a missing member makes the concept false and does not
// break the build. The assertion below it holds both sides: a subclass of a button keeps the
// members of buttons, and a bare view has none of them.
template <class View>
concept HasTitleColor = requires(const Ref<View>& view) { style(view).titleColor(UIColor()); };
static_assert(HasTitleColor<FancyButton> && !HasTitleColor<UIView>);

Ref<UIView> card(const QString& title) {
    const auto view = make<UIView>(CGRect(0, 0, 160, 90));
    const auto label = make<UILabel>(CGRect(12, 12, 136, 20));
    style(label).plainText(title).systemFont(15, UIFont::Weight::bold, true).textColor(UIColor::white());
    style(view).backgroundColor(UIColor::gray(0.2)).addSubview(label);
    return view;
}

} // namespace

TEST(StyleTest, aChainChangesItsViewAndKnowsItsKind) {
    const auto button = make<FancyButton>();
    // The action captures this counter by reference, so a tap shows up here as soon as the action
    // has run.
    int taps = 0;
    // Members of buttons, of controls and of all views.
    style(button).plainTitle(u"Go"_s).selected(true).alpha(0.5).tag(7).action([&] { ++taps; });
    EXPECT_EQ(button->title(), u"Go"_s);
    EXPECT_TRUE(button->isSelected());
    EXPECT_EQ(button->alpha(), 0.5);
    EXPECT_EQ(button->tag, 7);
    button->performPrimaryAction();
    EXPECT_EQ(taps, 1);

    style(button).title(u"button.cancel"_s);
    EXPECT_EQ(button->title(), localized("button.cancel"));
    // Without this line the comparison above would also pass if the key had no translation and
    // came back as it is. The title() member looks its text up, while plainTitle() takes it
    // literally.
    EXPECT_NE(button->title(), u"button.cancel"_s);

    // A view in a plain variable has only the members of plain views.
    const Ref<UIView> plain = button;
    // The chain goes by the type of the variable, but both references share one object, so the
    // button itself is hidden.
    style(plain).hidden(true);
    EXPECT_TRUE(button->isHidden());
}

TEST(StyleTest, cornersCutTheContentsWhereTheyMust) {
    const auto plain = make<UIView>(), top = make<UIView>(), bottom = make<UIView>();
    const auto button = make<UIButton>();
    style(plain).cornerRadius(12);
    style(button).cornerRadius(12);
    style(top).cornerRadius(12, Direction::top);
    style(bottom).cornerRadius(12, Direction::bottom);
    // A plain view rounded at all four corners isn't clipped. A button is, and so is a view with
    // only some corners rounded; the mask then names just the two corners on the chosen side.
    EXPECT_FALSE(plain->clipsToBounds());
    EXPECT_TRUE(button->clipsToBounds() && top->clipsToBounds() && bottom->clipsToBounds());
    EXPECT_EQ(plain->layer()->maskedCorners(), CornerMask::all);
    EXPECT_EQ(top->layer()->maskedCorners(), CornerMask::topLeft | CornerMask::topRight);
    EXPECT_EQ(bottom->layer()->maskedCorners(), CornerMask::bottomLeft | CornerMask::bottomRight);
}

TEST(StyleTest, spacingsLeaveTheRestOfATextAlone) {
    const auto label = make<UILabel>();
    // The first part has 6 characters, so index 0 lies in the uncoloured text and index 8 is the d
    // of the red word.
    NSAttributedString text(u"plain "_s);
    text.append(NSAttributedString(u"red 👩‍👧"_s, {.foregroundColor = UIColor(1, 0, 0)}));
    style(label).attributedText(text).textAlignment(NSTextAlignment::center).letterSpacing(3).lineSpacing(5);
    // Spacing has to reach each run and still keep the alignment set before it, although both live
    // in the same paragraph style.
    for (const auto& run : label->attributedText().runs()) {
        EXPECT_EQ(run.attributes->kern, 3);
        EXPECT_EQ(run.attributes->paragraphStyle->lineSpacing, 5);
        EXPECT_EQ(run.attributes->paragraphStyle->alignment, NSTextAlignment::center);
    }
    EXPECT_FALSE(label->attributedText().attributes(0).foregroundColor);
    EXPECT_EQ(label->attributedText().attributes(8).foregroundColor, UIColor(1, 0, 0));
}

TEST(StyleTest, aPressedButtonComesBackHoweverTheTouchEnds) {
    ScreenDriver screen;
    const auto button = make<UIButton>(CGRect(100, 100, 100, 44));
    int taps = 0;
    style(button).pressScale(true).plainTitle(u"Go"_s).action([&] { ++taps; });
    screen.window().addSubview(button);
    // Forgets what was recorded earlier, so that the count at the end covers the two touches below
    // and nothing else.
    forgetHaptics();

    const auto scale = [&] { return button->transform().a; };
    // The button reaches from y 100 to 144. The first touch ends inside it and counts as a tap;
    // the second ends at y 400 and must not, yet the button has to grow back after both.
    for (const CGPoint end : {CGPoint(150, 120), CGPoint(150, 400)}) {
        screen.touchDown(CGPoint(150, 120));
        screen.wait(0.2);
        EXPECT_EQ(scale(), 0.911);
        screen.moveTo(end);
        screen.touchUp();
        screen.wait(0.2);
        EXPECT_EQ(scale(), 1);
    }
    EXPECT_EQ(taps, 1);
    // Two touches leave two records although only one of them became a tap.
    EXPECT_EQ(recordedHaptics().size(), 2u);
}

TEST(StyleTest, picturesOfSurfaces) {
    ScreenDriver screen;
    const auto place = [&](const Ref<UIView>& view, int index) {
        // Two columns 180 points apart and rows 110 points apart: index 3 goes to x 20 + 180 * 1 =
        // 200 and y 20 + 110 * 1 = 130.
        view->setFrame({20.0 + 180 * (index % 2), 20.0 + 110 * (index / 2), 160, 90});
        screen.window().addSubview(view);
    };
    const auto diagonal = card(u"Diagonal"_s), across = card(u"Across"_s), top = card(u"Top"_s),
               shadow = card(u"Border"_s), shimmering = card(u"Shimmer"_s), loading = card(u"Loading"_s);
    // Colours may be written with or without the leading mark, hence the two spellings in these
    // two lines.
    style(diagonal).diagonalGradient(u"#ff0000"_s, u"#0000ff"_s).cornerRadius(22);
    style(across).horizontalGradient(u"ff0000"_s, u"0000ff"_s).cornerRadius(16);
    style(top).cornerRadius(30, Direction::top);
    style(shadow).cornerRadius(16).borderWidth(2).borderColor(UIColor::white()).shadow();
    int index = 0;
    for (const auto& view : {diagonal, across, top, shadow, shimmering, loading})
        place(view, index++);
    startShimmer(*shimmering);
    showLoading(*loading, 5, WhileLoading::clear);
    screen.wait(0.75);
    screen.save("kit-surfaces");

    const QImage picture = screen.picture(1);
    // Comparing red with blue, not with exact colours, leaves room for how the gradient is
    // blended.
    const auto isRed = [&](int x, int y) { return picture.pixelColor(x, y).red() > picture.pixelColor(x, y).blue(); };
    EXPECT_TRUE(isRed(40, 60));
    EXPECT_FALSE(isRed(160, 90));
    // The gradient lies below what the card holds.
    EXPECT_TRUE(screen.shows(u"Diagonal"_s));
    // The third card starts at (20, 130). Two points inside its top left corner the rounding has
    // cut it away and the black window shows; near its bottom left corner it still has the colour
    // of its middle.
    EXPECT_EQ(picture.pixelColor(22, 132), QColor(Qt::black));
    EXPECT_EQ(picture.pixelColor(22, 217), picture.pixelColor(100, 200));

    // Takes the same tag and mode as showLoading. The indicator can still be found by that tag
    // afterwards, but it no longer turns.
    hideLoading(*loading, 5, WhileLoading::clear);
    EXPECT_EQ(loading->alpha(), 1);
    EXPECT_FALSE(as<UIActivityIndicatorView>(screen.window().viewWithTag(5))->isAnimating());
}
