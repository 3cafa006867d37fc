/*
 * Types into texts on a canvas and compares what is seen while typing with what the page shows
 * afterwards. The usual path is that add() puts a text on the page, type() lays an editing view
 * over it and sends the keys, and endTyping() closes that view so that the page's own one is seen
 * again. Places are mostly compared in window coordinates, since the two views each have their
 * own. Frames on the page are fractions of its size, and transforms come on top of them.
 */
#include "PathText/PathTextView.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/canvas/PreviewTextContainerView.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/PreviewCalligraphyTextView.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/rendering/TextPictures.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UndoManager.h"
#include "platform/ui/UIImageView.h"
#include "tests/canvas/CanvasScreen.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Texts in the fonts that the program ships.
class TypingTest : public testing::Test {
protected:
    // The list of fonts and the maker of text pictures are shared by the whole process, so each
    // test installs its own. This body runs when the member screen has already been built.
    TypingTest() {
        ItemsManager::replaceShared(make<ItemsManager>());
        ElementPictures::install(std::make_shared<TextPictures>());
    }
    ~TypingTest() override {
        // Runs before the member screen is destroyed, so the canvas is taken down with both shared
        // places already empty. Without this the objects would stay installed for the tests that
        // follow.
        ElementPictures::install(nullptr);
        ItemsManager::replaceShared(nullptr);
    }

    Ref<EditorPreviewModel> add(const char* font, const QString& words) {
        const auto settings = make<ItemAdditionalInfo>();
        settings->currentText = words;
        // The frame is in fractions of the page: a tenth from the left, 0.3 down, 0.8 wide and 0.1
        // high. The font must be one that ItemsManager finds by this name.
        const auto model =
            make<EditorPreviewModel>(make<Font>(as<FontModel>(ItemsManager::shared()->item(QString::fromUtf8(font)))),
                                     settings, CATransform3D(), CGRect(0.1, 0.3, 0.8, 0.1));
        screen.page().addModel(model);
        screen.wait(0.1);
        return model;
    }

    // Editing is still open on return, so the caller can measure the view or call
    // keepLetterSize(), and has to close it with endTyping(). Empty words open the text without
    // changing it. Other words go in after those that are there.
    Ref<PreviewTextContainerView> type(const Ref<EditorPreviewModel>& model, const QString& words,
                                       bool manuallyChanged = false) {
        const auto text = make<PreviewTextContainerView>(model, manuallyChanged);
        screen.canvas->setOverviewMode(OverviewMode::on);
        screen.canvas->showTemplate(screen.view(*model), text);
        text->beginEditing();
        screen.type(words);
        screen.wait(0.1);
        return text;
    }

    // A turned word that ends there on the page.
    Ref<EditorPreviewModel> addTurned(CGPoint end, double angle) {
        const auto model = add("Montserrat-ExtraBold", {});
        // Typing a first word gives the frame the size that belongs to its letters. The frame is
        // then moved so that its right edge is at end.x and its top at end.y.
        type(model, u"rose"_s);
        endTyping();
        model->normFrame = CGRect({end.x - model->normFrame->width(), end.y}, model->normFrame->size);
        model->transform = CATransform3D::rotation(angle, 0, 0, 1);
        screen.wait(0.1);
        return model;
    }
    void typeOn(const Ref<EditorPreviewModel>& model, const QString& words) {
        type(model, {});
        // Has to come between opening and typing, while the letters still have the size that they
        // had on the page.
        screen.canvas->keepLetterSize();
        screen.type(words);
        screen.wait(0.1);
        endTyping();
    }

    void endTyping() {
        // The keyboard focus goes first, then the change is finished, then the editing view is
        // taken away, and overview mode is left last. The wait gives the page time to draw the
        // text.
        screen.window().endEditing();
        screen.canvas->endTemplateEditing(true);
        screen.canvas->removeTemplate();
        screen.canvas->setOverviewMode(OverviewMode::off);
        screen.wait(0.2);
    }

    CanvasScreen screen;
};

} // namespace

TEST_F(TypingTest, aTextStaysInItsPlace) {
    for (const char* font : {"Montserrat-ExtraBold", "Marshmallow", "Jelly"}) {
        SCOPED_TRACE(font);
        const auto model = add(font, {});
        // A new text is typed before there is a step to take back, and gets the usual size.
        const auto history = std::exchange(screen.page().undoManager, nullptr);
        type(model, u"make"_s);
        endTyping();
        // Put back before the second typing, which is to be recorded. With older steps forgotten,
        // one undo must lead from there to the first text.
        screen.page().undoManager = history;
        screen.forgetUndo();
        const auto text = type(model, u"\na wish"_s);
        EXPECT_EQ(model->additionalInfo->currentText.get(), u"make\na wish");
        EXPECT_TRUE(screen.view(*model)->isHidden());
        screen.save((std::string("canvas-typing-") + font).c_str());
        const auto& inner = text->textView();
        const CGRect typed = inner->convertTo(nullptr, inner->borderImageView->frame());

        endTyping();
        const auto view = screen.view(*model);
        const CGRect shown = view->convertTo(nullptr, view->bounds());
        screen.save((std::string("canvas-typed-") + font).c_str());
        EXPECT_LT(distance(typed.origin, shown.origin), 3);
        EXPECT_NEAR(typed.width(), shown.width(), 4);
        EXPECT_NEAR(typed.height(), shown.height(), 4);
        EXPECT_FALSE(view->isHidden());
        EXPECT_TRUE(view->realtimePreviewImage());

        screen.canvas->undoManager()->undo();
        EXPECT_EQ(model->additionalInfo->currentText.get(), u"make");
        screen.page().removeModel(model);
    }
}

TEST_F(TypingTest, lettersAreTypedAsLargeAsTheyStand) {
    for (const double size : {0.4, 1.0, 1.8}) {
        SCOPED_TRACE(size);
        const auto model = add("Montserrat-ExtraBold", {});
        type(model, u"hello"_s, true);
        endTyping();
        const CGRect usual = model->normFrame;
        // Scaled about its middle. A size of 0.4 leaves much of the line free, which the check for
        // more room below depends on.
        model->normFrame = centered(CGRect({}, usual.size * size), center(usual));
        screen.wait(0.2);
        const auto text = type(model, {}, true);
        screen.canvas->keepLetterSize();
        const auto outline = [&] {
            const auto& inner = text->textView();
            return inner->convertTo(nullptr, inner->borderImageView->frame());
        };
        const auto view = screen.view(*model);
        EXPECT_NEAR(outline().width(), view->convertTo(nullptr, view->bounds()).width(), 4);
        // Taken before anything more is typed: height shows whether a short addition shrinks the
        // text, and letters is the size to which it must return at the end.
        const double height = outline().height(), letters = text->textSize().height;
        screen.type(u" you"_s);
        if (size < 1) EXPECT_NEAR(outline().height(), height, 1) << "there is room for more";
        screen.type(u" who read this on the way"_s);
        screen.save("canvas-typing-size");
        const CGRect typed = outline();
        EXPECT_LE(typed.width(), screen.page().editorFrame->width() + 1);
        endTyping();
        EXPECT_NEAR(view->convertTo(nullptr, view->bounds()).width(), typed.width(), 4);
        EXPECT_NEAR(view->convertTo(nullptr, view->bounds()).height(), typed.height(), 4);

        const auto again = type(model, {}, true);
        screen.canvas->keepLetterSize();
        // Selects the whole text, so that hello replaces it. With the long line gone the letters
        // must be as high as they were at the start.
        screen.shortcut('a');
        screen.type(u"hello"_s);
        EXPECT_NEAR(again->textSize().height, letters, 2) << "there is room again";
        endTyping();
        screen.page().removeModel(model);
    }
}

TEST_F(TypingTest, aLongLineThatWasMadeSmallerStaysSo) {
    for (const bool isInFolder : {false, true}) {
        SCOPED_TRACE(isInFolder);
        const auto model = add("Montserrat-ExtraBold", {});
        type(model, u"summer camp at the lake"_s);
        endTyping();
        ASSERT_LT(model->narrowing(), 0.9);
        const auto folder = isInFolder ? screen.group({model}) : nullptr;
        const auto view = screen.view(*model);
        const auto height = [&] { return view->convertTo(nullptr, view->bounds()).height(); };
        const double before = height();
        screen.pinch(Ref<UIView>(view), -3);
        screen.wait(0.3);
        const double chosen = height();
        ASSERT_LT(chosen, before * 0.9);
        type(model, {});
        screen.canvas->keepLetterSize();
        // Both lines have 23 characters, so the new one needs about as much room. The height
        // chosen by the pinch has to hold, and a return to the usual size would show as a jump of
        // more than a tenth.
        screen.shortcut('a');
        screen.type(u"summer camp at the hill"_s);
        endTyping();
        EXPECT_NEAR(height(), chosen, 1);
        if (folder)
            screen.page().deleteGroup(folder->id, false);
        else
            screen.page().removeModel(model);
    }
}

TEST_F(TypingTest, aTextIsTypedInItsPlaceOnAnEnlargedPage) {
    const auto model = add("Montserrat-ExtraBold", u"make a wish"_s);
    screen.pinch(screen.at(60, 560), 4, true);
    const auto view = screen.view(*model);
    const auto middle = [](const UIView& shown) { return shown.convertTo(nullptr, center(shown.bounds())); };
    const auto text = type(model, {});
    EXPECT_AT(middle(*text), middle(*view));
    // The canvas gets another place and size while the text is open, and the editing view has to
    // follow.
    screen.canvas->setFrame({15, 60, 300, 500});
    screen.wait(0.5);
    EXPECT_AT(middle(*text), middle(*view)) << " in another window";
}

TEST_F(TypingTest, aTextIsTypedAsItStandsInItsFolder) {
    // The angles are in degrees, unlike the -0.6 for the canvas below, which is in radians.
    const auto turned = [](double size, double x, double y, double z) {
        return rotated(CATransform3D::scale(size, size, size), float(x), float(y), float(z));
    };
    struct Case {
        const char* name;
        CATransform3D folder;
        NSTextAlignment alignment;
        CATransform3D own = {};
        CGAffineTransform canvas = {};
    };
    using enum NSTextAlignment;
    // A turn by 180 about the y axis shows the folder from behind, so left and right change places
    // on the screen.
    for (const Case& each : {
             Case{"small-folder", turned(0.5, 0, 0, 0), center},
             Case{"turned-folder", turned(0.7, 0, 0, 25), left, {}, CGAffineTransform::scale(1.4, 1.4).rotatedBy(-0.6)},
             Case{"mirrored-folder", turned(0.6, 0, 180, 0), right},
             Case{"folder-in-space", turned(0.8, 30, 40, 10), left, turned(0.8, 0, 30, 20)},
         }) {
        SCOPED_TRACE(each.name);
        const auto model = add("Montserrat-ExtraBold", {});
        as<Font>(model->item.get())->alignment = each.alignment;
        type(model, u"roses"_s);
        endTyping();
        model->transform = each.own;
        // A second item makes the folder larger than the text, so the folder turns about a point
        // that is not the text's middle.
        const auto beside = screen.addSquare({60, 500});
        const auto folder = screen.group({model, beside});
        folder->transform = each.folder;
        screen.canvas->canvasTransform = each.canvas;
        screen.wait(0.3);
        const auto view = screen.view(*model);
        const auto text = type(model, {});
        screen.canvas->keepLetterSize();
        const auto corners = [](const UIView& shown, const CGRect& frame) {
            const auto seen = [&](double x, double y) { return shown.convertTo(nullptr, CGPoint(x, y)); };
            // Lower left, upper left and upper right, as the text itself counts them. Three
            // corners fix place, size, turn and mirroring, while a frame around the whole would
            // hide a turn.
            return std::array{seen(frame.minX(), frame.maxY()), seen(frame.minX(), frame.minY()),
                              seen(frame.maxX(), frame.minY())};
        };
        const auto typed = [&] { return corners(*text->textView(), text->textView()->borderImageView->frame()); };
        const auto expectSame = [](const auto& one, const auto& other) {
            for (std::size_t i = 0; i < one.size(); ++i)
                EXPECT_LT(distance(one[i], other[i]), 1) << "corner " << i;
        };
        const auto before = corners(*view, view->bounds());
        expectSame(typed(), before);
        screen.type(u" on hills"_s);
        screen.wait(0.1);
        screen.save((std::string("canvas-typing-") + each.name).c_str());
        const auto after = typed();
        EXPECT_GT(distance(after[1], after[2]), 1.5 * distance(before[1], before[2]));
        EXPECT_NEAR(text->narrowing(), 1, 1e-6) << "there is room for more";
        // Corner 1 is the upper left one and 2 the upper right one, so this picks the corner on
        // the aligned side. Centred text grows both ways and keeps neither, and a text with a
        // transform of its own is left out.
        const std::size_t kept = each.alignment == left ? 1 : 2;
        if (each.alignment != center && each.own.isIdentity())
            EXPECT_LT(distance(after[kept], before[kept]), 1) << "the side to which it is aligned";
        endTyping();
        screen.save((std::string("canvas-typed-") + each.name).c_str());
        expectSame(corners(*view, view->bounds()), after);
        screen.canvas->canvasTransform = CGAffineTransform();
        screen.page().deleteGroup(folder->id, false);
    }
}

TEST_F(TypingTest, undoOfLetterSpacingInAFolderPutsTheTextBack) {
    const auto upper = add("Pacifico", {});
    type(upper, u"from"_s);
    endTyping();
    const auto lower = add("Pacifico", {});
    type(lower, u"the lake"_s);
    endTyping();
    lower->normFrame = lower->normFrame->offsetBy(0.05, 0.1);
    const auto folder = screen.group({upper, lower});
    folder->transform = rotated(CATransform3D::scale(0.7, 0.7, 0.7), 0, 0, 12);
    screen.wait(0.5);
    lower->item = make<Font>(as<FontModel>(ItemsManager::shared()->item(u"Montserrat-ExtraBold"_s)));
    ASSERT_TRUE(screen.until([&] { return !lower->isMakingImages(); }));
    // Both texts are measured, since a change to one can alter the frame of the folder and so move
    // the other.
    const auto places = [&] {
        std::vector<CGPoint> middles;
        for (const auto& each : {upper, lower}) {
            const auto view = screen.view(*each);
            middles.push_back(view->convertTo(nullptr, center(view->bounds())));
        }
        return middles;
    };
    const auto before = places();
    const auto font = as<Font>(lower->item.get());
    // Between editing and finished the three spacings count as one change, so the single undo
    // below goes back past -9, -5 and -2 to the places measured before.
    lower->modelChangeState = EditorPreviewModelState::editing;
    for (const double spacing : {-2, -5, -9}) {
        font->letterSpacing = spacing;
        lower->regenerateImage(font, true);
        ASSERT_TRUE(screen.until([&] { return !lower->isMakingImages(); }));
    }
    lower->modelChangeState = EditorPreviewModelState::finished;
    screen.wait(0.5);
    screen.canvas->undoManager()->undo();
    screen.wait(0.5);
    EXPECT_AT(places()[0], before[0]);
    EXPECT_AT(places()[1], before[1]);

    screen.forgetUndo();
    type(lower, {});
    endTyping();
    EXPECT_FALSE(screen.canvas->undoManager()->canUndo()) << "a look leaves no step";
}

TEST_F(TypingTest, lettersThatAFontLacksAreRefused) {
    const auto model = add("Chalk", {});
    type(model, u"HI"_s);
    const auto text = screen.canvas->focusedPreview->template_;
    // Puts the caret between H and I. The refused letter would go there, and the selection further
    // down starts there.
    screen.press(UIKey::Code::left);
    screen.save("canvas-typing-caret");
    screen.type(u"漢"_s);
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows(localized("generation.sorry")));
    screen.save("canvas-typing-refused");
    screen.tap(localized("common.ok_button"));
    screen.wait(0.5);
    EXPECT_EQ(model->additionalInfo->currentText.get(), u"HI");
    screen.press(UIKey::Code::left, true);
    screen.save("canvas-typing-selected");
    screen.type(u"O"_s);
    EXPECT_EQ(model->additionalInfo->currentText.get(), u"OI") << "the typing goes on, over what was selected";

    const auto& letters = as<PreviewTextContainerView>(text)->textView()->borderImageView;
    const CGRect frame = letters->convertTo(nullptr, letters->bounds());
    screen.drag({frame.minX() + 4, frame.midY()}, {frame.width() - 8, 0});
    screen.type(u"A"_s);
    EXPECT_EQ(model->additionalInfo->currentText.get(), u"A") << "a mouse selects all that it passes";
}

TEST_F(TypingTest, keysMoveAlongTheLinesThatAreSeen) {
    for (const char* font : {"Montserrat-ExtraBold", "Marshmallow", "Chalk"}) {
        SCOPED_TRACE(font);
        const auto model = add(font, {});
        type(model, u"will it be\nso"_s);
        // The caret stands after so. Home and 2 give 2so, up and home lead to the start of the
        // upper line for the 1, and end leads behind be for the 3. The digits mark where each key
        // has put the caret.
        screen.press(UIKey::Code::home);
        screen.type(u"2"_s);
        screen.press(UIKey::Code::up);
        screen.press(UIKey::Code::home);
        screen.type(u"1"_s);
        screen.press(UIKey::Code::end);
        screen.type(u"3"_s);
        EXPECT_EQ(model->additionalInfo->currentText.get(), u"1will it be3\n2so");
        endTyping();
        screen.page().removeModel(model);
    }
}

TEST_F(TypingTest, theStripChangesTheLookWhileTyping) {
    const auto model = add("Montserrat-ExtraBold", u"Hi"_s);
    const auto text = type(model, {});
    const auto font = as<Font>(model->item.get());
    std::vector<NSTextAlignment> alignments;
    for (int i = 0; i < 4; ++i) {
        // Without a value the next alignment is taken; four calls go round once and end at center.
        text->updateAlignment(std::nullopt);
        alignments.push_back(font->alignment);
    }
    using enum NSTextAlignment;
    EXPECT_EQ(alignments, (std::vector{right, justified, left, center}));
    // Without a value the case goes on from normal to upper and then to lower. The words are kept
    // as they were typed, so normal can bring Hi back.
    text->updateTextCase(std::nullopt);
    EXPECT_EQ(text->textView()->textView->text(), u"HI");
    text->updateTextCase(std::nullopt);
    EXPECT_EQ(text->textView()->textView->text(), u"hi");
    text->updateTextCase(TextCase::normal);
    const auto& words = text->textView()->textView;
    EXPECT_EQ(words->text(), u"Hi");
    model->additionalInfo->currentText = u"Straße, groß"_s;
    // Characters 8 to 11 are groß. In capitals each ß becomes SS: the one in Straße pushes the
    // start to 9, and the one in groß makes the length 5.
    words->setSelectedRange({8, 4});
    text->updateTextCase(TextCase::uppercase);
    EXPECT_EQ(words->selectedRange(), (NSRange{9, 5})) << "the same letters";
    text->updateTextCase(TextCase::normal);
    EXPECT_EQ(words->selectedRange(), (NSRange{8, 4}));
}

TEST_F(TypingTest, aTextOnAShapeIsEditedWhereItsLettersStand) {
    const auto model = add("Montserrat-ExtraBold", u"office on hills"_s);
    model->additionalInfo->pathInfo = make<PathInfo>(PathInfo::PathType::circle, 0.6);
    screen.wait(0.2);
    const auto inner = type(model, {})->textView();
    screen.save("canvas-typing-shape");
    // Beside the middle of a letter, on the way that the text takes there.
    const auto beside = [&](int letter, double way) {
        // Follows the letter's own angle, with way counted in widths of the letter. Negative is
        // before its middle and positive after it, so -0.3 puts the caret in front of the letter
        // and 0.4 behind it.
        const auto box = inner->tightTextView->boxLocations()[std::size_t(letter)];
        const CGPoint side{std::cos(box.angle) * box.trueWidth * way, std::sin(box.angle) * box.trueWidth * way};
        return inner->tightTextView->convertTo(nullptr, center(box.frame) + side);
    };
    const auto& words = model->additionalInfo->currentText;

    // Letter 7 is the o of on. The caret goes in front of it, so the typed i makes ion.
    screen.tap(beside(7, -0.3));
    screen.type(u"i"_s);
    EXPECT_EQ(words.get(), u"office ion hills");
    screen.drag(beside(7, -0.4), beside(9, 0.4) - beside(7, -0.4));
    screen.save("canvas-typing-shape-selected");
    screen.type(u"in"_s);
    EXPECT_EQ(words.get(), u"office in hills");
    // The pause keeps the next taps from being counted with the last touch as one series of
    // clicks.
    screen.wait(1);
    screen.tap(beside(2, 0));
    screen.tap(beside(2, 0));
    screen.type(u"all"_s);
    EXPECT_EQ(words.get(), u"all in hills") << "two clicks select the word";
    screen.wait(1);
    for (int click = 0; click < 3; ++click)
        screen.tap(beside(5, 0.4));
    EXPECT_EQ(inner->textView->selectedRange(), (NSRange{0, 12})) << "three select the line";
    screen.wait(1);
    // Behind the last l of all, so what is composed and typed next lands there and makes allne.
    screen.tap(beside(2, 0.4));

    // What an input method composes is seen, though not on the shape.
    inner->textView->textInput()->setMarkedText(u"ni"_s, {2, 0});
    screen.wait(0.1);
    EXPECT_FALSE(inner->textView->isHidden());
    screen.save("canvas-typing-shape-composed");
    screen.type(u"ne"_s);
    screen.wait(0.1);
    EXPECT_TRUE(inner->textView->isHidden());
    EXPECT_EQ(words.get(), u"allne in hills");
    inner->textView->clear();
    screen.wait(0.1);
    EXPECT_FALSE(inner->textView->isHidden()) << "a text without letters has its usual caret";
}

TEST_F(TypingTest, aTextKeepsTheSideThatItIsAlignedTo) {
    using enum NSTextAlignment;
    for (const auto alignment : {left, center, right}) {
        SCOPED_TRACE(int(alignment));
        const auto model = add("Montserrat-ExtraBold", {});
        as<Font>(model->item.get())->alignment = alignment;
        type(model, u"roses"_s);
        endTyping();
        const CGRect before = model->normFrame;
        type(model, {});
        screen.canvas->keepLetterSize();
        screen.type(u", 9"_s);
        screen.wait(0.1);
        endTyping();
        const CGRect after = model->normFrame;
        ASSERT_GT(after.width(), before.width() * 1.2);
        const auto side = [&](const CGRect& frame) {
            return alignment == left ? frame.minX() : alignment == right ? frame.maxX() : frame.midX();
        };
        EXPECT_NEAR(side(after), side(before), 0.01);

        const auto use = [&](const char* name) {
            model->item = make<Font>(as<FontModel>(ItemsManager::shared()->item(QString::fromUtf8(name))), std::nullopt,
                                     alignment);
        };
        use("AmaticSC-Bold");
        model->regenerateImage(model->item, false);
        screen.wait(0.3);
        ASSERT_LT(model->normFrame->width(), after.width() * 0.9) << "narrow letters";
        EXPECT_NEAR(side(model->normFrame), side(after), 0.01);
        type(model, {});
        screen.canvas->keepLetterSize();
        // Changed again with the editing view open. The side is still compared with the one from
        // before both changes, so small shifts would add up and show.
        use("Montserrat-ExtraBold");
        screen.wait(0.3);
        endTyping();
        EXPECT_NEAR(side(model->normFrame), side(after), 0.01) << "another font while it is typed";
        screen.page().removeModel(model);
    }
}

TEST_F(TypingTest, longerWordsStayOnThePage) {
    struct Case {
        NSTextAlignment alignment;
        double scale = 1;
        bool isInFolder = false;
    };
    using enum NSTextAlignment;
    // Also those that were sized by hand, and ready-made ones, which come in a folder.
    for (const auto& [alignment, scale, isInFolder] :
         {Case{left}, Case{center}, Case{right}, Case{left, 0.7}, Case{center, 0.7, true}}) {
        SCOPED_TRACE(int(alignment) + 10 * scale + isInFolder);
        const auto model = add("Montserrat-ExtraBold", {});
        as<Font>(model->item.get())->alignment = alignment;
        type(model, u"rose"_s);
        endTyping();
        const CGSize size = model->normFrame->size;
        // Half of the width that is seen, as the transform scales about the middle while normFrame
        // keeps its size. With a width of 0.3 and a scale of 0.7 it is 0.105, so the middle goes
        // to 0.98 - 0.105 = 0.875 and the frame starts at 0.725.
        const double half = size.width * scale / 2;
        // Close to the edge towards which it grows.
        model->normFrame = CGRect({(alignment == right ? 0.02 + half : 0.98 - half) - size.width / 2, 0.3}, size);
        model->transform = CATransform3D::scale(scale, scale, 1);
        if (isInFolder) screen.group({model});
        screen.wait(0.1);
        type(model, {});
        screen.canvas->keepLetterSize();
        screen.type(u"s, 9"_s);
        screen.wait(0.1);
        endTyping();
        ASSERT_GT(model->normFrame->width(), size.width * 1.2);
        // In a folder the place has to be taken in terms of the page, from 0 to 1. The scale is
        // applied by hand, as it was for half.
        const CGRect after = model->globalFrame();
        const double halfAfter = after.width() * scale / 2;
        EXPECT_GT(after.midX() - halfAfter, -0.001);
        EXPECT_LT(after.midX() + halfAfter, 1.001);
        screen.page().removeModel(model);
    }
}

TEST_F(TypingTest, aTurnedLineAsWideAsThePageStandsInItsMiddle) {
    const auto model = addTurned({0.95, 0.3}, 0.05);
    typeOn(model, u"s and more than one page holds"_s);
    ASSERT_GT(model->normFrame->width(), 0.95);
    EXPECT_NEAR(model->normFrame->midX(), 0.5, 0.01);
}

TEST_F(TypingTest, aTurnedLineStaysOnThePageWithoutLeavingItsLine) {
    const auto model = addTurned({0.9, 0.4}, 0.5);
    const CGSize page = screen.page().editorFrame->size;
    // Turned into points first, because a fraction of the width and one of the height are
    // different lengths and would falsify the slope.
    const auto middle = [&] { return center(scaled(model->normFrame, page.width, page.height)); };
    const CGPoint before = middle();
    typeOn(model, u"s, 9"_s);
    const CGPoint way = middle() - before;
    // The text has to give way to the left along its own line. Going back 10 at 0.5 radians means
    // 10 * tan(0.5) = 5.46 upwards; a move straight to the left would leave y as it was.
    ASSERT_LT(way.x, -5);
    EXPECT_NEAR(way.y, way.x * std::tan(0.5), 0.5);
}

// Some fonts have such lines; here, empty ones make the frame as tall.
TEST_F(TypingTest, lettersAreMeantBeforeTheEmptyFrameOfAnotherText) {
    const auto square = screen.addSquare({180, 330}, 60);
    const auto below = add("Montserrat-ExtraBold", u"below"_s);
    below->normFrame = CGRect(0.3, 0.6, 0.4, 0.05);
    const auto tall = add("Montserrat-ExtraBold", u"tall\n\n\n\n\n"_s);
    // Covers 64 to 448 of the page's 640, and so both other items. Six lines share that height, 64
    // each, and the letters are in the first one, around 96.
    tall->normFrame = CGRect(0.2, 0.1, 0.6, 0.6);
    screen.wait(0.3);
    // The second tap goes to an empty corner and clears the selection, so that one result does not
    // influence the next.
    const auto chosenAt = [&](CGPoint place) {
        screen.tap(CanvasScreen::at(place));
        screen.wait(0.5);
        const auto chosen = screen.selected();
        screen.tap(CanvasScreen::at(10, 630));
        screen.wait(0.5);
        return chosen;
    };
    screen.save("canvas-tall-text");
    EXPECT_EQ(chosenAt({180, 0.625 * 640}), below->id);
    EXPECT_EQ(chosenAt({180, 330}), square->id);
    EXPECT_EQ(chosenAt({180, 0.15 * 640}), tall->id);

    screen.page().removeModel(tall);
    const auto ring = add("Montserrat-ExtraBold", u"around the world and back home"_s);
    ring->additionalInfo->pathInfo = make<PathInfo>(PathInfo::PathType::circle, 1);
    screen.wait(0.3);
    // A square of 216 points about (180, 330) on a page of 360 by 640. The height is multiplied by
    // 360 / 640 because it counts in fractions of the longer side.
    ring->normFrame = CGRect(0.2, 330 / 640.0 - 0.3 * 360 / 640, 0.6, 0.6 * 360 / 640);
    screen.wait(0.3);
    screen.save("canvas-ring-of-letters");
    EXPECT_EQ(chosenAt({180, 330}), square->id) << "what lies in its middle";
    screen.page().removeModel(ring);

    // Like somebody who was cut out.
    const auto hollow = screen.add(CanvasScreen::ring(), {180, 0.625 * 640}, 300);
    EXPECT_EQ(chosenAt({180, 0.625 * 640}), below->id);
    EXPECT_EQ(chosenAt({180, 0.625 * 640 + 60}), hollow->id);
    EXPECT_EQ(chosenAt({180, 330}), hollow->id) << "pictures behind it are not meant";
    screen.page().select(below->id);
    screen.wait(0.5);
    const CGPoint before = CanvasScreen::middle(*below);
    // The drag starts inside the frame of the hollow picture, which was added later, and yet moves
    // the selected text.
    screen.drag(CanvasScreen::at(before), {0, 30});
    EXPECT_NEAR(CanvasScreen::middle(*below).y, before.y + 30, 1);
}

TEST_F(TypingTest, titlesStayWhenTheirFilmGoes) {
    const auto title = add("Montserrat-ExtraBold", u"summer"_s);
    ItemAdditionalInfo& settings = *title->additionalInfo.get();
    const auto isSeen = [&] {
        screen.wait(0.3);
        const auto view = screen.view(*title);
        return !view->isHidden() && view->isSeenIn(view->bounds());
    };
    ASSERT_TRUE(isSeen());
    settings.animationIn = AnimationEffect::fadeIn;
    EXPECT_TRUE(isSeen()) << "no time goes by, so it would never have come";
    settings.timeInitialized = true;
    // The title ends at 3000 / 1000 = 3 seconds. It keeps its times when the background goes, and
    // must be seen all the same.
    settings.endTime = CMTime(3000, 1000);
    screen.page().setBackground(nullptr);
    EXPECT_TRUE(isSeen());
}
