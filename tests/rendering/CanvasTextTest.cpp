/*
 * Types into the text view of the canvas through a simulated screen and checks what reaches the
 * settings: the text, its capitals, the colours and fonts of ranges, and the steps of undo. The
 * fixture joins an EditorPreviewModel, its ItemAdditionalInfo and a PreviewCalligraphyTextView.
 * Letters go from ScreenDriver into the view and from there into settings, while changes made to
 * settings must show in the view. A test calls show() first, because the pointers it uses are
 * empty until then. The last test compares the picture on the canvas with the exported one.
 */
#include "PathText/PathTextView.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/PreviewCalligraphyTextView.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "tests/rendering/Lettering.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/Sheet.h"

using namespace Qt::StringLiterals;

namespace {

class CanvasText : public Lettering {
protected:
    void show(const char* fontID, const QString& words) { show(font(fontID), words); }
    // Builds a new model and view on every call, so a test that calls it in a loop must take the
    // old view out of the window itself. The short wait lets the view settle before a test touches
    // it.
    void show(const Ref<Font>& font, const QString& words) {
        model = make<EditorPreviewModel>(font, text(words), CATransform3D(), CGRect(0, 0, 1, 0.5));
        model->setupSubscriptions();
        settings = model->additionalInfo;
        view = make<PreviewCalligraphyTextView>(model, false);
        view->setFrame({45, 100, 300, 300});
        screen.window().addSubview(view);
        screen.wait(0.1);
    }

    ScreenDriver screen;
    Ref<EditorPreviewModel> model;
    Ref<ItemAdditionalInfo> settings;
    Ref<PreviewCalligraphyTextView> view;
};

} // namespace

TEST_F(CanvasText, keepsTheLettersAsTheyAreTyped) {
    show("Montserrat-ExtraBold", {});
    settings->textCase = TextCase::uppercase;
    EXPECT_FALSE(view->placeholderLabel->isHidden());
    screen.save("canvas-text-empty");
    view->beginEditing();
    screen.type(u"Straße"_s);
    // currentText keeps what was typed, and finalText is derived from it. In capitals ß becomes
    // SS, so six letters are stored and seven are shown, and positions in the two texts drift
    // apart.
    EXPECT_EQ(settings->currentText.get(), u"Straße");
    EXPECT_EQ(settings->finalText.get(), u"STRASSE");
    EXPECT_EQ(view->textView->text(), u"STRASSE");
    EXPECT_TRUE(view->placeholderLabel->isHidden());
    EXPECT_FALSE(view->clearButton->isHidden());
    screen.save("canvas-text-typing");
    screen.type(u"n"_s);
    // The view shows STRASSEN, so three steps from the end put the caret between the two S. Both
    // come from one ß, which therefore goes as a whole: Straßen becomes Straen, not Strasen.
    screen.press(UIKey::Code::left);
    screen.press(UIKey::Code::left);
    screen.press(UIKey::Code::left);
    screen.press(UIKey::Code::backspace);
    EXPECT_EQ(settings->currentText.get(), u"Straen");
    screen.shortcut('a');
    screen.type(u"B"_s);
    screen.shortcut('z');
    EXPECT_EQ(settings->currentText.get(), u"Straen");
    // With everything selected, a shortcut that was taken for typing would replace the whole text
    // by a b.
    screen.shortcut('a');
    screen.shortcut('b');
    EXPECT_EQ(settings->currentText.get(), u"Straen");
    // Nothing is typed here; the view has to follow the setting by itself.
    settings->textCase = TextCase::normal;
    EXPECT_EQ(view->textView->text(), u"Straen");

    screen.tap(Ref<UIView>(view->clearButton));
    EXPECT_EQ(settings->currentText.get(), u"");
    EXPECT_FALSE(view->placeholderLabel->isHidden());
}

// Japanese, say, is put together from several letters first.
TEST_F(CanvasText, hasRoomForLettersThatAreBeingComposed) {
    show("Montserrat-ExtraBold", {});
    view->beginEditing();
    // The size that fits gives the height of a single line, which serves as the measure for the
    // widths below, so the test does not depend on the exact size of the font.
    const double line = view->textView->sizeThatFits({}).height;
    // Marked text is provisional. The range {7, 0} puts the caret behind the seven letters.
    view->textView->textInput()->setMarkedText(u"nihongo"_s, {7, 0});
    screen.wait(0.1);
    EXPECT_NEAR(view->textView->bounds().height(), line, 2);
    // The view must widen for the seven provisional letters without wrapping them, and shrink
    // again once three characters have replaced them. A view measured from the stored text alone
    // would fail the first check.
    EXPECT_GT(view->textView->bounds().width(), 2.5 * line);
    view->textView->textInput()->insertText(u"日本語"_s);
    screen.wait(0.1);
    EXPECT_EQ(settings->currentText.get(), u"日本語");
    EXPECT_LT(view->textView->bounds().width(), 2.5 * line);
}

TEST_F(CanvasText, isTypedAlongAShape) {
    show("Montserrat-ExtraBold", u"round"_s);
    // On a path the letters are drawn by tightTextView, but typing must still arrive there and
    // continue after the text that was present.
    settings->pathInfo = make<PathInfo>(PathInfo::PathType::circle, 0.5);
    view->beginEditing();
    screen.type(u" and round"_s);
    EXPECT_EQ(view->tightTextView->text().string(), u"round and round");
}

TEST_F(CanvasText, isOneStepOfUndo) {
    show("Montserrat-ExtraBold", u"Hi"_s);
    std::vector<QString> before;
    // Notes the text of the last stable version whenever the model reports a change. The whole
    // session must add one entry, Hi. A report for single letters would make the list longer, and
    // a stable version taken too late would already contain typed letters.
    const auto token = model->isModified.sink(
        [&](bool) { before.push_back(model->previousStableVersion->additionalInfo->currentText); });
    view->beginEditing();
    screen.type(u" there"_s);
    view->endEditing();
    screen.wait(0.1);
    EXPECT_EQ(before, std::vector<QString>{u"Hi"_s});
    EXPECT_EQ(settings->currentText.get(), u"Hi there");
}

TEST_F(CanvasText, storesColorsAndFontsOfASelection) {
    show("Montserrat-ExtraBold", u"red and gold"_s);
    view->textView->setSelectedRange({0, 3});
    view->applyColor(Gradient(UIColor(1, 0, 0)));
    // In "red and gold" the last word starts at 8 and has 4 letters. It gets a colour and a font,
    // which are stored as two entries over the same range.
    view->textView->setSelectedRange({8, 4});
    view->applyColor(Gradient(GradientType::gold1, {}));
    view->applyFont(as<TextFontModel>(ItemsManager::shared()->item(u"Lobster"_s)));
    view->textView->setSelectedRange({4, 3});
    // Its own colour is nothing to store.
    view->applyColor(std::nullopt);

    view->beginEditing();
    view->textView->setSelectedRange({0, 0});
    // Two characters at the very start join the red word, so {0, 3} grows to {0, 5}, while the
    // entries at 8 move to 10 and keep their length.
    screen.type(u"A "_s);
    screen.wait(0.1);
    screen.save("canvas-text-colors");
    // The ranges are read back from JSON, so the checks cover what is saved as well as what is
    // held in memory.
    const auto reread = decodeJSON<Ref<ItemAdditionalInfo>>(encodeJSON(settings));
    const std::vector<ItemTextAttributes> stored = reread->attributes;
    ASSERT_EQ(stored.size(), 3u);
    EXPECT_EQ(stored[0], (ItemTextAttributes{{0, 5}, Gradient(UIColor(1, 0, 0))}));
    EXPECT_EQ(stored[1], (ItemTextAttributes{{10, 4}, Gradient(GradientType::gold1, {})}));
    EXPECT_EQ(stored[2].range, (NSRange{10, 4}));
    EXPECT_EQ(std::get<Ref<TextFontModel>>(stored[2].value)->id, u"Lobster");
}

TEST_F(CanvasText, takesTheColorOfASelectionBackInItsTurn) {
    show("Montserrat-ExtraBold", u"red"_s);
    view->beginEditing();
    screen.type(u"!"_s);
    view->textView->setSelectedRange({0, 3});
    view->applyColor(Gradient(UIColor(1, 0, 0)));
    const std::vector<ItemTextAttributes> red = settings->attributes;
    ASSERT_EQ(red.size(), 1U);
    // Steps are taken back in reverse: first the colour, which must leave the text alone, then the
    // typed exclamation mark. Redoing both must restore the same attributes.
    screen.shortcut('z');
    EXPECT_TRUE(settings->attributes->empty());
    EXPECT_EQ(settings->currentText.get(), u"red!");
    screen.shortcut('z');
    EXPECT_EQ(settings->currentText.get(), u"red");
    screen.shortcut('y');
    screen.shortcut('y');
    EXPECT_EQ(settings->attributes.get(), red);
}

TEST_F(CanvasText, keepsColorsOnTheirLettersInCapitals) {
    show("Montserrat-ExtraBold", u"a red"_s);
    settings->textCase = TextCase::uppercase;
    view->beginEditing();
    view->textView->setSelectedRange({2, 3});
    view->applyColor(Gradient(UIColor(1, 0, 0)));
    view->textView->setSelectedRange({1, 0});
    // Ranges count letters of currentText, not the capitals on screen. After two ß the stored text
    // is "aßß red" with the colour at 4, although RED begins at 6 in "ASSSS RED".
    for (int typed = 1; typed <= 2; ++typed) {
        screen.type(u"ß"_s);
        // Asserted rather than expected, because front() of an empty list is undefined.
        ASSERT_EQ(settings->attributes->size(), 1U);
        EXPECT_EQ(settings->attributes->front().range, (NSRange{2 + typed, 3}));
    }
    EXPECT_EQ(view->textView->text(), u"ASSSS RED");
}

TEST_F(CanvasText, keepsNoStyleThatNobodyChose) {
    // A font whose name stands for nothing installed here still brings a colour of its own.
    // Neither that colour nor a substitute typeface may be written down as a choice for the typed
    // letters.
    const auto lost = decodeJSON<Ref<Font>>(R"({"fontID":"lost","tintColor":null,"alignment":0})");
    lost->tintColor = Gradient(UIColor(1, 0, 0));
    for (const Ref<Font>& each : {font("Chalk", Gradient(UIColor(1, 0, 0))), font("Lobster"), lost}) {
        show(each, u"some text"_s);
        view->beginEditing();
        screen.type(u"!"_s);
        EXPECT_EQ(settings->currentText.get(), u"some text!");
        EXPECT_TRUE(settings->attributes->empty()) << each->fontID.toStdString();
        // The next show() replaces the pointer but not the view in the window, which would
        // otherwise stay there.
        view->removeFromSuperview();
    }
}

TEST_F(CanvasText, fitsIntoItsView) {
    show("Montserrat-ExtraBold", u"As wide as its page, and then more"_s);
    settings->automaticFontSize = false;
    // The first entry of the matrix is the horizontal scale: the block is laid out larger than it
    // appears and shrunk to 0.64.
    EXPECT_NEAR(view->snapshotLayer()->transform().m11, 0.64, 1e-9);
    EXPECT_GT(view->textView->attributedText().length(), 0);
    screen.save("canvas-text-lines");
    // Exactly one of the two views may show the text, and giving it a path switches between them.
    settings->pathInfo = make<PathInfo>(PathInfo::PathType::heart);
    EXPECT_TRUE(view->textView->isHidden());
    EXPECT_FALSE(view->tightTextView->isHidden());
    screen.window().setBackgroundColor(UIColor(0.9, 0.75, 0.6));
    screen.save("canvas-text-heart");
}

TEST_F(CanvasText, offersFontsAndColorsForASelection) {
    FavoritesManager::setFavoriteFontNames({u"MarckScript"_s, u"Lobster"_s, u"Chalk"_s, u"gone"_s});
    show("Montserrat-ExtraBold", u"A rather long text to choose from"_s);
    view->beginEditing();
    const UIMenuElements copy{make<UIAction>(u"Copy"_s, nullptr, [] {})};
    // Without a selection there is nothing to style, so the suggested entries come back unchanged.
    EXPECT_EQ(view->textView->editMenu({5, 0}, copy)->children, copy);

    view->textView->setSelectedRange({0, 20});
    // The list is copied, so the entries that fonts and colors refer to below stay alive.
    const auto menu = view->textView->editMenu({0, 20}, copy)->children;
    ASSERT_EQ(menu.size(), 3u);
    const auto& fonts = as<UIMenu>(menu[0])->children;
    ASSERT_EQ(fonts.size(), 3u);
    // The title previews the selection, shortened: of the 20 selected characters the first 18
    // remain before the ellipsis.
    EXPECT_EQ(fonts[1]->title, u"A rather long text…");
    EXPECT_TRUE(as<UIAction>(fonts[1])->attributedTitle.attributes(0).font->fontName().startsWith(u"Lobster"))
        << "the newest first";
    as<UIAction>(fonts[1])->handler();
    const auto& colors = as<UIMenu>(menu[1])->children;
    ASSERT_EQ(colors.size(), 116u);
    as<UIAction>(colors[4])->handler();
    // A font and a colour on the same selection are two entries, one for each kind.
    EXPECT_EQ(settings->attributes->size(), 2u);
    as<UIAction>(colors[0])->handler();
    // The first colour entry and the first font entry in the submenu take the choices back, and
    // nothing at all may remain stored.
    as<UIAction>(as<UIMenu>(fonts[0])->children[0])->handler();
    EXPECT_TRUE(settings->attributes->empty());

    view->textView->setSelectedRange({0, 8});
    view->textView->showEditMenu(*view, view->bounds());
    screen.wait(0.5);
    screen.save("canvas-text-menu");
}

// What is seen is what is exported: the same lines, colours and plate, at any size.
TEST_F(CanvasText, looksLikeItsExport) {
    struct Case {
        const char* name;
        std::function<void(ItemAdditionalInfo&, Font&)> change;
    };
    const Case cases[] = {
        {"lines", [](ItemAdditionalInfo& settings, Font&) { settings.automaticFontSize = false; }},
        {"large",
         [](ItemAdditionalInfo& settings, Font& font) {
             settings.automaticFontSize = false;
             settings.fontSize = 1.7;
             font.alignment = NSTextAlignment::right;
             font.letterSpacing = 20;
         }},
        {"gradient",
         [](ItemAdditionalInfo& settings, Font& font) {
             settings.automaticFontSize = false;
             font.tintColor = Gradient(GradientType::juicyPeach, {});
             settings.textBackgroundInfo = TextBackgroundInfo{Gradient(UIColor(0, 0, 0.5)), -0.4, 0.3};
         }},
        {"shape",
         [](ItemAdditionalInfo& settings, Font& font) {
             font.tintColor = Gradient(GradientType::juicyPeach, {});
             settings.pathInfo = make<PathInfo>(PathInfo::PathType::drop);
         }},
    };
    for (const Case& each : cases) {
        show("Lobster", u"The quick brown fox\njumps over the lazy dog, and then again"_s);
        // The changes come after show(), so the view must pick them up while it is on screen, as
        // it would during editing.
        each.change(*settings, *as<Font>(model->item.get()));
        screen.wait(0.1);
        const QImage exported = picture(as<Font>(model->item.get()), settings);
        QImage seen(exported.size(), QImage::Format_ARGB32_Premultiplied);
        const auto block = view->snapshotLayer();
        // The block is drawn at the scale of the export, into an image of the same size, so that
        // pixels can be compared one to one.
        draw(snapshot(*block), 0, seen, 200.0 / 75, block->bounds());
        // In parts of the ink.
        double difference = 0, ink = 0;
        for (int y = 0; y < seen.height(); ++y) {
            for (int x = 0; x < seen.width(); ++x) {
                const QRgb one = seen.pixel(x, y), other = exported.pixel(x, y);
                const double alpha = std::abs(qAlpha(one) - qAlpha(other)),
                             green = std::abs(qGreen(one) - qGreen(other));
                // Green stands in for brightness and counts four times as much as alpha. A pixel
                // of equal alpha whose green is off by 10 adds 40, against 255 of ink if it is
                // opaque.
                difference += alpha + 4 * green;
                ink += qAlpha(other);
            }
        }
        // Dividing by the ink keeps empty ground from diluting the result. If both pictures were
        // empty, 0 / 0 would give NaN, which is not less than 0.05, so the test would fail as it
        // should.
        EXPECT_LT(difference / ink, 0.05) << each.name;
        sheet(("canvas-export-" + std::string(each.name)).c_str(), 1, {{u"canvas"_s, seen}, {u"export"_s, exported}});
        view->removeFromSuperview();
    }
}
