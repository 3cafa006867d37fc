/*
 * Drives four text widgets and checks both the text they report and the attributes they give its
 * parts. The label needs no window; the others are tapped and typed into on a ScreenDriver screen,
 * where waiting moves their animations on. Tests that follow links swap the browser for a recorder
 * and put the old one back at the end. Colours, fonts and positions are compared with values taken
 * from the widgets or computed from font metrics, as line heights depend on the font.
 */
#include "OrvaneKit/AttributedLabel.h"
#include "OrvaneKit/FloatingTextField.h"
#include "OrvaneKit/LinkTextView.h"
#include "OrvaneKit/PlaceHolderTextView.h"
#include "platform/foundation/OpenURL.h"
#include "platform/ui/UILabel.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(TextViewsTest, wordsInBracketsStandOut) {
    // Has to equal the font the label gives to words without brackets; otherwise the case without
    // brackets would report its whole text as emphasized.
    const UIFont normal = UIFont::system(17, UIFont::Weight::bold);
    const auto label = make<kit::AttributedLabel>();
    // Either bracket switches the emphasis and is dropped from the text. That is why the lone
    // closing bracket in "x]y" makes the y stand out.
    const struct {
        const char *text, *shown, *emphasized;
    } cases[] = {{"Tap [here] to start", "Tap here to start", "here"},
                 {"[a][b]", "ab", "ab"},
                 {"x]y", "xy", "y"},
                 {"plain", "plain", ""}};
    for (const auto& [text, shown, emphasized] : cases) {
        label->apply(QLatin1String(text));
        EXPECT_EQ(label->text(), QLatin1String(shown));
        QString found;
        // Joins the pieces whose font differs from the normal one, so two emphasized parts side by
        // side read as "ab".
        for (const auto& run : label->attributedText().runs()) {
            if (run.attributes->font != normal) found += label->text().sliced(run.range.location, run.range.length);
        }
        EXPECT_EQ(found, QLatin1String(emphasized));
    }
    // setText() looks its argument up as a key, while apply() shows the very same string
    // literally.
    label->setText(u"main.close"_s);
    EXPECT_EQ(label->text(), "Close");
    label->apply(u"main.close"_s);
    EXPECT_EQ(label->text(), "main.close");
}

TEST(TextViewsTest, aLetterBeginsWithAGreeting) {
    // Keeps the text reported when editing began apart from the latest change, since the greeting
    // arrives with the former.
    struct Reader : Object, PlaceHolderTextViewDelegate {
        void placeHolderTextViewDidChange(const QString& text) override { latest = text; }
        void placeHolderTextViewDidBeginEditing(const QString& text) override { first = text; }
        QString first, latest;
    };
    ScreenDriver screen;
    const auto letter = make<PlaceHolderTextView>(CGRect(16, 60, 358, 200));
    const auto reader = make<Reader>();
    letter->notesTextViewDelegate = reader;
    letter->setPlaceholder(u"Write to us"_s);
    screen.window().addSubview(letter);
    // Taken while the view is still empty, so this is the colour of the placeholder.
    const UIColor faint = letter->textColor();

    screen.tap(Ref<UIView>(letter));
    EXPECT_EQ(reader->first, "Hello, Vantile.\n");
    EXPECT_NE(letter->textColor(), faint);
    // Puts the caret behind the greeting's line break, wherever the tap had left it, so that the
    // typed letters follow it.
    screen.press(UIKey::Code::end, false, true);
    screen.type(u"Hi"_s);
    EXPECT_EQ(reader->latest, "Hello, Vantile.\nHi");
    screen.shortcut('a');
    screen.press(UIKey::Code::backspace);
    screen.window().endEditing();
    // An empty view answers text() with its placeholder once editing ends. A caller can't tell the
    // two apart by the text alone.
    EXPECT_EQ(letter->text(), "Write to us");
    EXPECT_EQ(letter->textColor(), faint);
}

TEST(TextViewsTest, aWordLeadsSomewhereWhereItFirstStands) {
    ScreenDriver screen;
    QUrl opened;
    // Hands back the previous browser, which has to return before the test ends because the lambda
    // refers to a local variable.
    const auto browser = replaceBrowser([&](const QUrl& url) {
        opened = url;
        return true;
    });
    const auto text = make<LinkTextView>(CGRect(16, 60, 358, 60));
    text->setText(u"terms and terms"_s);
    // The first word occurs twice, but only its first place, characters 0 to 4, becomes a link.
    // The second word doesn't occur and adds nothing.
    text->addLinks({{u"terms"_s, u"https://example.org/terms"_s}, {u"privacy"_s, u"https://example.org/privacy"_s}});
    screen.window().addSubview(text);
    const auto links = text->attributedText().runs(&TextAttributes::link);
    ASSERT_EQ(links.size(), 1u);
    EXPECT_EQ(links[0].range, NSRange(0, 5));
    screen.tap({26, 76});
    EXPECT_EQ(opened, QUrl(u"https://example.org/terms"_s));
    // Hits the text away from the link: a double tap there must not select a word.
    screen.doubleTap({110, 76});
    EXPECT_EQ(text->selectedRange().length, 0);
    replaceBrowser(browser);
}

namespace {

class FloatingTitleTest : public testing::Test {
protected:
    FloatingTitleTest() {
        field->setTitleFont(UIFont::system(12, UIFont::Weight::bold));
        screen.window().addSubview(field);
    }
    // Declared before the field, so the screen is built first and destroyed last.
    ScreenDriver screen;
    const Ref<FloatingTextField> field = make<FloatingTextField>(CGRect(24, 60, 342, 50));
};

} // namespace

TEST_F(FloatingTitleTest, thePlaceholderFloatsUpAsATitle) {
    field->setTitle(u"Your name"_s, false);
    screen.wait(0.1);
    // The floating title is the last subview of the field; both tests rely on that order.
    const auto title = field->subviews().back();
    const auto textTop = [&] { return field->textRect(field->bounds()).minY(); };
    EXPECT_EQ(title->alpha(), 0);
    EXPECT_EQ(textTop(), 0);

    screen.tap(Ref<UIView>(field));
    field->setText(u"A"_s);
    screen.wait(0.1);
    // The presentation layer has the value in mid-flight. After 0.1 seconds it must lie strictly
    // between hidden and shown, which proves that the title fades and doesn't jump.
    const double onTheWay = title->layer()->presentation()->opacity;
    EXPECT_GT(onTheWay, 0);
    EXPECT_LT(onTheWay, 1);
    screen.wait(0.4);
    EXPECT_EQ(title->alpha(), 1);
    // The field is 50 high, so its middle is at 25, and the title's lower edge ends 3 points above
    // that.
    EXPECT_DOUBLE_EQ(title->frame().minY(), 25 - 3 - UIFont::system(12, UIFont::Weight::bold).lineHeight());
    EXPECT_EQ(title->frame().minX(), field->placeholderRect(field->bounds()).minX());
    // The text moves down by the height of the title's line plus 2, rounded up to a whole point.
    EXPECT_EQ(textTop(), std::ceil(UIFont::system(12, UIFont::Weight::bold).lineHeight() + 2));
    screen.save("kit-floating-title");
    screen.press(UIKey::Code::backspace);
    screen.wait(0.5);
    EXPECT_EQ(title->alpha(), 0);

    screen.window().endEditing();
    // Set from code while nobody is editing, so the title has to be there at once; the wait of
    // zero gives it no time to fade in.
    field->setText(u"Ada"_s);
    screen.wait(0);
    EXPECT_EQ(title->layer()->presentation()->opacity, 1) << "nothing moves that nobody touched";
}

TEST_F(FloatingTitleTest, aFieldThatMustBeFilledHasARedStar) {
    field->setTitle(u"Your name"_s, true);
    EXPECT_EQ(field->placeholder(), "Your name*");
    field->setText(u"Ada"_s);
    screen.wait(0);
    const auto title = as<UILabel>(field->subviews().back());
    const auto red = title->attributedText().runs(&TextAttributes::foregroundColor);
    ASSERT_EQ(red.size(), 1u);
    // Slicing from the start of the red run to the end leaves just the star, so the name before it
    // has no colour of its own.
    EXPECT_EQ(title->text().sliced(red[0].range.location), "*");
}
