/*
 * Checks how views behave inside a window or a tree: who receives a touch, how tint and margins
 * pass down, what is repainted, and how titles and edited text are laid out. Most tests change a
 * view through style() and then look at counters, frames or pixels. Layout has to be asked for
 * with layoutIfNeeded() before frames are read, and added views get a short wait before they are
 * touched or pictured.
 */
#include "OrvaneKit/StyleObject.h"
#include "platform/graphics/CGContext.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using TintMode = UIView::TintAdjustmentMode;

// Counts its fingers and fills itself with one colour after the other.
class Pad final : public UIView {
public:
    explicit Pad(const CGRect& frame)
        : UIView(frame) {
        // Asks for the first painting; later ones have to be asked for too, which the painting
        // test makes use of.
        setNeedsDisplay();
    }
    void touchesBegan(const UITouches& touches, const UIEvent&) override { fingers += int(touches.size()); }
    void draw(CGContext& context, const CGRect& rect) override {
        context.fill(rect, color);
        // A blue mark in the top left corner shows where the painted picture lies and how far it
        // has been stretched.
        context.fill(CGRect(0, 0, 10, 10), {0, 0, 1});
    }
    int fingers = 0;
    UIColor color{1, 0, 0};
};

class ViewsTest : public testing::Test {
protected:
    template <class View>
    Ref<View> add(const Ref<View>& view) {
        screen.window().addSubview(view);
        screen.wait(0.05);
        return view;
    }
    QColor colorAt(double x, double y) { return screen.picture(1).pixelColor(int(x), int(y)); }

    ScreenDriver screen;
};

} // namespace

TEST_F(ViewsTest, aViewMayTakeOneFingerOrAllForItself) {
    const auto one = add(make<Pad>(CGRect(0, 0, 390, 300))), other = add(make<Pad>(CGRect(0, 300, 390, 300)));
    // Reads both counters as one number and resets them: tens for the upper pad, units for the
    // lower. 20 thus means two fingers above and none below.
    const auto fingers = [&] { return std::exchange(one->fingers, 0) * 10 + std::exchange(other->fingers, 0); };
    // The middle button drags with two fingers; without multiple touch only one of them arrives.
    screen.dragWithMiddleButton({200, 100}, {0, 5});
    EXPECT_EQ(fingers(), 20);
    style(one).multipleTouchEnabled(false);
    screen.dragWithMiddleButton({200, 100}, {0, 5});
    EXPECT_EQ(fingers(), 10);

    // Keeps one finger on the upper pad while another touches the lower one. It goes straight to
    // the window with its own number, as the driver's calls here name no finger.
    const auto both = [&] {
        screen.touchDown({100, 100});
        const double now = screen.clock().mediaTime();
        screen.window().sendTouches({{.finger = 5, .phase = UITouch::Phase::began, .location = {100, 400}}}, now);
        screen.window().sendTouches({{.finger = 5, .phase = UITouch::Phase::ended, .location = {100, 400}}}, now);
        screen.touchUp();
        return fingers();
    };
    EXPECT_EQ(both(), 11);
    style(one).exclusiveTouch(true);
    // An exclusive view shuts the others out while it is touched.
    EXPECT_EQ(both(), 10);
    style(one).exclusiveTouch(false);
    style(other).exclusiveTouch(true);
    // The same number for another reason: the exclusive pad gets no touch while a different view
    // already has one.
    EXPECT_EQ(both(), 10);
}

TEST_F(ViewsTest, aDimmedTintIsGreyForAllBelow) {
    const auto page = make<UIView>(), part = make<UIView>();
    style(page).tintColor({1, 0, 0}).addSubview(part);
    style(part).tintColor({0, 0, 1});
    // Dimming the page overrides even the blue that its part has set for itself. The part escapes
    // by choosing the normal mode.
    style(page).tintAdjustmentMode(TintMode::dimmed);
    EXPECT_EQ(part->tintColor(), UIColor::gray(0.11, 0.5));
    style(part).tintAdjustmentMode(TintMode::normal);
    EXPECT_EQ(part->tintColor(), UIColor(0, 0, 1));
}

TEST_F(ViewsTest, contentsKeepToTheMargins) {
    const auto page = make<UIView>(CGRect(0, 0, 300, 200)), part = make<UIView>(), word = make<UIView>();
    page->addSubview(part);
    part->addSubview(word);
    part->pinToEdges({10, 10, 10, 10});
    word->pinToMargins();
    page->layoutIfNeeded();
    // The part measures 280 by 180 after its insets of 10, and default margins of 8 on each side
    // leave 264 by 164.
    EXPECT_EQ(word->frame(), CGRect(8, 8, 264, 164));
    style(page).layoutMargins({30, 30, 30, 30});
    style(part).layoutMargins({0, 4, 0, 50}).preservesSuperviewLayoutMargins(true);
    page->layoutIfNeeded();
    // The page's margin of 30 reaches 20 into the part, which starts 10 further in. The larger
    // value wins on each side: 20 at the top, left and bottom, but the part's own 50 on the right.
    // That leaves 280 - 20 - 50 = 210 by 180 - 40 = 140.
    EXPECT_EQ(word->frame(), CGRect(20, 20, 210, 140));
    page->setAdditionalSafeAreaInsets({40, 0, 0, 0});
    page->layoutIfNeeded();
    // The safe area adds 40 to the page's top margin: 30 + 40 - 10 = 60. Once it is left out of
    // the margins, 20 remains.
    EXPECT_EQ(word->frame().minY(), 60);
    style(page).insetsLayoutMarginsFromSafeArea(false);
    style(part).insetsLayoutMarginsFromSafeArea(false).autoresizesSubviews(false);
    page->layoutIfNeeded();
    EXPECT_EQ(word->frame().minY(), 20);

    // The pins have to go first, as they would go on setting the frame. The part grows with the
    // page, but it no longer resizes its subviews, so the word keeps its size.
    word->removePins();
    word->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    page->setFrame({0, 0, 500, 500});
    page->layoutIfNeeded();
    EXPECT_EQ(word->frame().size, CGSize(210, 140)) << "nobody asks for its mask";
}

TEST_F(ViewsTest, aPaintedPictureIsKeptOrPaintedInPart) {
    const auto pad = add(make<Pad>(CGRect(0, 0, 100, 100)));
    EXPECT_EQ(colorAt(60, 50), QColor(255, 0, 0));
    pad->color = {0, 1, 0};
    // Only the right half is painted again. The left half stays red although the colour has
    // changed, which shows that the old picture was kept.
    style(pad).setNeedsDisplayInRect({50, 0, 50, 100});
    EXPECT_EQ(colorAt(60, 50), QColor(0, 255, 0));
    EXPECT_EQ(colorAt(40, 50), QColor(255, 0, 0));
    style(pad).contentMode(UIViewContentMode::center).frame({0, 0, 200, 200});
    // The kept picture of 100 by 100 is centred in 200 by 200 and so starts at 50; its mark covers
    // 50 to 60. Outside it the window shows.
    EXPECT_EQ(colorAt(55, 55), QColor(0, 0, 255));
    EXPECT_EQ(colorAt(20, 20), QColor(0, 0, 0));
    style(pad).contentMode(UIViewContentMode::scaleToFill);
    // Stretched to double size, the mark reaches from 0 to 20. Unstretched it would end at 10 and
    // miss this point.
    EXPECT_EQ(colorAt(15, 15), QColor(0, 0, 255));
}

TEST_F(ViewsTest, aTitleBreaksWithinItsWord) {
    const auto button = add(make<UIButton>(CGRect(20, 20, 120, 120)));
    style(button).plainTitle(u"Unbreakable words"_s).systemFont(20, UIFont::Weight::bold).numberOfLines(0);
    screen.save("kit-title-by-words");
    const double whole = button->titleLabel()->intrinsicHeight(90);
    style(button).charWrapping();
    screen.save("kit-title-by-letters");
    // Breaking inside words fills the lines better, so the title may need as much height as before
    // but not more.
    EXPECT_LE(button->titleLabel()->intrinsicHeight(90), whole);
    const auto lines = [&](NSLineBreakMode mode) {
        const TextLayout layout(NSAttributedString(u"ab cdefgh"_s, {.font = UIFont::system(20)}),
                                {.width = 60, .lineBreakMode = mode});
        return layout.lines()[0].range.length;
    };
    // The first line holds "ab" and its space, 3 characters, because the next word moves down
    // whole. Breaking by letters puts some of that word on the first line.
    EXPECT_EQ(lines(NSLineBreakMode::byWordWrapping), 3);
    EXPECT_GT(lines(NSLineBreakMode::byCharWrapping), 3);
}

TEST_F(ViewsTest, keysChangeTheLookOfLettersWhereTheyMay) {
    const auto field = add(make<UITextField>(CGRect(20, 60, 350, 44)));
    field->setTextColor(UIColor::white());
    field->setText(u"one two"_s);
    screen.tap(Ref<UIView>(field));
    field->setSelectedRange({4, 3});
    const auto look = [&] { return field->typingAttributes(); };
    screen.shortcut('b');
    // Without permission the shortcut does nothing to the text; the font may be absent altogether,
    // hence the first half of the condition.
    EXPECT_FALSE(look().font && look().font->isBold());
    style(field).allowsEditingTextAttributes(true);
    for (const char key : {'b', 'i', 'u'})
        screen.shortcut(key);
    screen.save("kit-letters");
    EXPECT_EQ(field->selectedRange(), (NSRange{4, 3}));
    // With the caret behind the last letter, the typing attributes show the look of the letters
    // before it.
    field->setSelectedRange({7, 0});
    EXPECT_TRUE(look().font->isBold() && look().font->isItalic());
    EXPECT_EQ(look().underlineStyle, NSUnderlineStyle::single);
    // Once more takes it away, and so does undo.
    field->setSelectedRange({4, 3});
    screen.shortcut('b');
    field->setSelectedRange({7, 0});
    EXPECT_FALSE(look().font->isBold());
    // Undo brings back the bold look alone; the text itself was never changed.
    screen.shortcut('z');
    field->setSelectedRange({7, 0});
    EXPECT_TRUE(look().font->isBold());
    EXPECT_EQ(field->text(), u"one two"_s);
}
