// Text that is written and read: views, fields, keys, mouse, clipboard and input methods.

#include "platform/foundation/NotificationCenter.h"
#include "platform/foundation/UndoManager.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIPasteboard.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UITextView.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

using Code = UIKey::Code;

// Writes down what it is told.
class Log : public Object, public UITextViewDelegate, public UITextFieldDelegate {
public:
    QStringList calls;
    // While false, proposed changes are still noted but refused.
    bool allowsChanges = true;
    // Writes the text again after each change, in capitals, as the canvas does.
    bool restyles = false;

    // Hands over the calls and leaves the list empty, so the next check sees only what came after
    // this one.
    std::string taken() { return std::exchange(calls, {}).join(u' ').toStdString(); }
    void note(const QString& call) { calls.append(call); }

    bool textViewShouldBeginEditing(UITextView& view) override {
        // The words tell whether the moment was right: "late" if the view already has focus when
        // it asks, and "early" below if it reports the beginning without focus. Expecting
        // "should-begin began" thus checks the state as well as the order.
        note(view.isFirstResponder() ? "late" : "should-begin");
        return true;
    }
    void textViewDidBeginEditing(UITextView& view) override { note(view.isFirstResponder() ? "began" : "early"); }
    void textViewDidEndEditing(UITextView&) override { note("ended"); }
    bool textViewShouldChangeText(UITextView&, NSRange range, const QString& text) override {
        note(u"should(%1,%2,%3)"_s.arg(range.location).arg(range.length).arg(text));
        return allowsChanges;
    }
    void textViewDidChange(UITextView& view) override {
        note("did");
        if (!restyles) return;
        // Read before the text is replaced and set again afterwards, so the caret stays where the
        // typing put it.
        const NSRange selected = view.selectedRange();
        view.setAttributedText(NSAttributedString(view.text().toUpper(), {.font = UIFont::system(20)}));
        view.setSelectedRange(selected);
    }
    void textViewDidChangeSelection(UITextView&) override { note("selection"); }

    void textFieldDidBeginEditing(UITextField&) override { note("field-began"); }
    void textFieldDidEndEditing(UITextField&) override { note("field-ended"); }
};

struct TextScreen : ScreenDriver {
    TextScreen() {
        window().addSubview(view);
        view->delegate = log;
    }

    void focus() {
        view->becomeFirstResponder();
        // Forgets the calls that gaining focus caused, so a test begins with an empty log.
        log->calls.clear();
    }
    // "one |two", "one [two]": where the caret stands, and what is selected.
    void set(QString marked) {
        // The text must contain a "|" or a "[": without one, begin would be -1.
        const qsizetype begin = marked.indexOf(QRegularExpression(u"[[|]"_s));
        // One less than where "]" stands, because the "[" before it is removed too. In "one [two]"
        // the brackets are at 4 and 8, giving {4, 3}. Without a "]" this is -2, which is less than
        // begin and makes the length 0.
        const qsizetype end = marked.indexOf(u']') - 1;
        // Strips the marks from the string in place, so both positions have to be found before
        // this.
        view->setText(marked.remove(QRegularExpression(u"[[|\\]]"_s)));
        view->setSelectedRange({begin, end < begin ? 0 : end - begin});
    }
    std::string state() const {
        QString text = view->text();
        const NSRange selected = view->selectedRange();
        if (selected.isEmpty()) return text.insert(selected.location, u'|').toStdString();
        // The closing bracket goes in first; the opening one would shift the end by one.
        return text.insert(selected.end(), u']').insert(selected.location, u'[').toStdString();
    }
    CGPoint placeOf(qsizetype index) const {
        const CGRect caret = view->caretRect(index);
        // The middle of the caret that stands before this index, in the window's coordinates,
        // ready to be tapped.
        return view->convertTo(nullptr, CGPoint{caret.midX(), caret.midY()});
    }

    Ref<UITextView> view = make<UITextView>(CGRect(20, 60, 350, 200));
    Ref<Log> log = make<Log>();
};

TEST(TextView, AsksOnceForEachChangeAndTellsInOrder) {
    TextScreen screen;
    screen.tap(Ref<UIView>(screen.view));
    EXPECT_EQ(screen.log->taken(), "should-begin began");
    screen.type("a");
    EXPECT_EQ(screen.log->taken(), "should(0,0,a) did selection");
    // The emoji is two pictures with a joiner between them: 2 + 1 + 2 = 5 UTF-16 units. The pasted
    // text has 7, so the caret goes from 1 to 8.
    UIPasteboard::general().setString("b👩‍👧c");
    screen.shortcut('v');
    EXPECT_EQ(screen.log->taken(), "should(1,0,b👩‍👧c) did selection");
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{8, 0}));

    screen.press(Code::left);
    // One press removes the whole emoji, and the delegate is asked once about its 5 units from
    // index 2.
    screen.press(Code::backspace);
    EXPECT_EQ(screen.state(), "ab|c");
    EXPECT_EQ(screen.log->taken(), "selection should(2,5,) did selection");

    screen.log->allowsChanges = false;
    screen.type("x");
    // Undo asks the delegate like typing does. It proposes to put the emoji back at 2; being
    // refused, it changes nothing, and no "did" follows.
    screen.shortcut('z');
    EXPECT_EQ(screen.state(), "ab|c");
    EXPECT_EQ(screen.log->taken(), "should(2,0,x) should(2,0,👩‍👧)");
}

TEST(TextView, KeysMoveSelectAndDelete) {
    TextScreen screen;
    screen.focus();
    const struct {
        const char* before;
        Code key;
        // With control, the arrows go by words and Home and End to the ends of the whole text.
        // With shift, the selection grows from where the caret stood. An arrow without shift only
        // closes a selection at its left or right end. Down on the last line goes to its end, and
        // Up on the first to its start.
        bool shift, control;
        const char* after;
    } cases[] = {
        {"one |two", Code::right, false, false, "one t|wo"},
        {"o👩‍👧|", Code::left, false, false, "o|👩‍👧"},
        {"o[ne] two", Code::left, false, false, "o|ne two"},
        {"o[ne] two", Code::right, false, false, "one| two"},
        {"|one two", Code::right, false, true, "one| two"},
        {"one| two", Code::right, false, true, "one two|"},
        {"one two|", Code::left, true, true, "one [two]"},
        {"a\n|b", Code::left, false, true, "|a\nb"},
        {"раз, |два", Code::right, true, true, "раз, [два]"},
        {"one\ntw|o", Code::home, false, false, "one\n|two"},
        {"one\ntw|o", Code::home, true, true, "[one\ntw]o"},
        {"o|ne\ntwo", Code::end, false, false, "one|\ntwo"},
        {"o|ne\ntwo", Code::end, false, true, "one\ntwo|"},
        {"on|e\n", Code::down, false, false, "one\n|"},
        {"one\n|", Code::up, false, false, "|one\n"},
        {"o|ne", Code::down, false, false, "one|"},
        {"o|ne", Code::up, true, false, "[o]ne"},
        {"one two|", Code::backspace, false, true, "one |"},
        {"e\u0301|", Code::backspace, false, false, "|"},
        {"a\n|b", Code::backspace, false, false, "a|b"},
        {"o[ne] two", Code::backspace, false, false, "o| two"},
        {"|one two", Code::deleteForward, false, true, "| two"},
        {"o|ne", Code::deleteForward, false, false, "o|e"},
        {"o|ne", Code::enter, false, false, "o\n|ne"},
    };
    for (const auto& each : cases) {
        // Text and selection are set anew for each case, so no case depends on the one before.
        screen.set(each.before);
        screen.press(each.key, each.shift, each.control);
        EXPECT_EQ(screen.state(), each.after) << "from " << each.before;
    }
}

TEST(TextView, UpAndDownKeepTheColumn) {
    TextScreen screen;
    screen.focus();
    screen.set("long line|\nab\nlong line");
    screen.press(Code::down);
    EXPECT_EQ(screen.state(), "long line\nab|\nlong line");
    // The short line holds the caret at column 2, but the column it came from is remembered: the
    // next Down reaches column 9 again.
    screen.press(Code::down);
    EXPECT_EQ(screen.state(), "long line\nab\nlong line|");
}

TEST(TextView, ComposedLettersCountWhenTheyAreCertain) {
    TextScreen screen;
    screen.focus();
    screen.set("a[b]c");
    screen.log->calls.clear();
    UITextInput& input = *screen.view->textInput();
    const double before = screen.view->caretRect(1).minX();
    // Letters still being composed, as an input method sends them, with the caret behind both.
    // Until they are certain, neither the text nor the selection changes, and the delegate hears
    // nothing.
    input.setMarkedText("にほ", {2, 0});
    screen.wait(0);
    EXPECT_EQ(screen.state(), "a[b]c");
    EXPECT_EQ(screen.log->taken(), "");
    // The input method is told where the caret is drawn, behind the composed letters, although the
    // selection still begins at 1.
    EXPECT_GT(input.caretRectInWindow().minX(), screen.view->convertTo(nullptr, CGPoint{before, 0}).x + 15);
    // Now the letters replace the selected "b", as one change of length 1 at index 1.
    input.insertText("日本");
    EXPECT_EQ(screen.state(), "a日本|c");
    EXPECT_EQ(screen.log->taken(), "should(1,1,日本) did selection");

    // Nothing that stands there is lost when the focus goes.
    input.setMarkedText("k", {1, 0});
    // Losing focus commits the composed "k" to the text instead of dropping it.
    screen.view->resignFirstResponder();
    EXPECT_EQ(screen.state(), "a日本k|c");
    EXPECT_FALSE(input.hasMarkedText());
}

TEST(TextView, TypingIsTakenBackByWordsAndNotOnThePage) {
    class Page final : public UIView {
    public:
        using UIView::UIView;
        // Offers an undo manager to the views on the page. The test later checks that typing has
        // put nothing into it.
        Ref<UndoManager> undoManager() const override { return manager; }
        const Ref<UndoManager> manager = make<UndoManager>();
    };
    TextScreen screen;
    const auto page = make<Page>(screen.window().bounds());
    screen.window().addSubview(page);
    page->addSubview(screen.view);
    // The delegate now rewrites the text after each change; undo must still find its words.
    screen.log->restyles = true;
    screen.focus();
    screen.type("one two");
    EXPECT_EQ(screen.state(), "ONE TWO|");
    screen.shortcut('z');
    EXPECT_EQ(screen.state(), "ONE |");
    screen.shortcut('z');
    // A third undo with nothing left to take back: "one " and "two" are two steps, and the two
    // redos below restore everything.
    screen.shortcut('z');
    EXPECT_EQ(screen.state(), "|");
    // Shift with Z and plain Y both redo.
    screen.shortcut('z', true);
    screen.shortcut('y');
    EXPECT_EQ(screen.state(), "ONE TWO|");
    EXPECT_FALSE(page->manager->canUndo());
    EXPECT_EQ(screen.view->typingAttributes().font, UIFont::system(20));

    // Text set by the program ends the history, so the undo that follows leaves "another" alone.
    screen.view->setText("another");
    screen.shortcut('z');
    EXPECT_EQ(screen.state(), "another|");
}

TEST(TextView, NewLettersLookLikeTheOneBeforeThemOrThoseThatTheyReplace) {
    TextScreen screen;
    const UIColor red(1, 0, 0);
    NSAttributedString text(u"one two three"_s);
    // Only "two", at indices 4 to 6, is red.
    text.addAttributes({.foregroundColor = red}, {4, 3});
    screen.view->setAttributedText(text);
    screen.focus();
    const struct {
        NSRange selected;
        bool isRed;
    } cases[] = {{{4, 0}, false}, {{6, 0}, true}, {{7, 0}, true}, {{4, 3}, true}, {{3, 4}, false}, {{8, 5}, false}};
    for (const auto& [selected, isRed] : cases) {
        screen.view->setAttributedText(text);
        screen.view->setSelectedRange(selected);
        screen.type("x");
        // The typed "x" stands at the start of the old selection in all the cases.
        EXPECT_EQ(screen.view->attributedText().attributes(selected.location).foregroundColor == red, isRed)
            << selected.location << ' ' << selected.length;
    }
}

TEST(TextView, MouseSelectsWhatAFingerScrolls) {
    TextScreen screen;
    screen.view->setText("first words\n" + QString("line\n").repeated(40));
    const CGPoint second = screen.placeOf(8);
    screen.tap(second);
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{8, 0}));
    // Long enough that the next press does not count as the second of a double tap.
    screen.wait(1);
    // Dragged from index 8 back to 2. The mouse selects the 6 letters between and leaves the
    // content unscrolled.
    screen.drag(second, screen.placeOf(2) - second);
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{2, 6}));
    EXPECT_EQ(screen.view->contentOffset().y, 0);
    screen.wait(1);
    screen.doubleTap(second);
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{6, 5}));
    // Short enough for the next tap to count as the third, which selects the line: 11 letters
    // without the line break.
    screen.wait(0.1);
    screen.tap(second);
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{0, 11}));
    screen.wait(1);
    screen.doubleTap(screen.placeOf(5) - CGPoint{1, 0});
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{0, 5})) << "the last letter of a word, near the space";

    screen.wait(1);
    screen.touchDown(second);
    // The view ends at y 260. Held still below that, the selection must go on growing beyond the
    // lines that were in view.
    screen.moveTo({100, 300});
    screen.wait(1);
    EXPECT_GT(screen.view->selectedRange().length, 80) << "held below the edge";
    screen.touchUp();
    screen.view->setContentOffset({});

    // Something for the finger to leave alone: the same selection is expected after scrolling.
    screen.view->setSelectedRange({0, 11});
    screen.wait(1);
    const auto finger = [&](UITouch::Phase phase, double y) {
        // Touches are sent to the window directly, because the driver's own tap and drag act as
        // the mouse in this test.
        screen.window().sendTouches({{0, phase, {100, y}}}, screen.clock().mediaTime());
        screen.wait(0.02);
    };
    // 80 points upwards in steps of 10, with time passing between them; at least half of that must
    // arrive as scrolling.
    finger(UITouch::Phase::began, 200);
    for (double y = 190; y >= 120; y -= 10)
        finger(UITouch::Phase::moved, y);
    finger(UITouch::Phase::ended, 120);
    EXPECT_GT(screen.view->contentOffset().y, 40);
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{0, 11}));
}

TEST(TextView, TheCaretStaysInSight) {
    TextScreen screen;
    screen.focus();
    screen.type(QString("\n").repeated(30));
    // The bounds of a scrolling view move with its content, so they are the part of the text now
    // in view.
    const CGRect seen = screen.view->bounds();
    EXPECT_TRUE(seen.contains(screen.view->caretRect(30))) << seen.minY();
    screen.press(Code::home, false, true);
    EXPECT_TRUE(screen.view->bounds().contains(screen.view->caretRect(0)));
}

TEST(TextView, WithoutScrollingItGrowsWithItsText) {
    TextScreen screen;
    screen.view->setScrollEnabled(false);
    // Left, top and width are pinned but not the height, which has to follow from the text.
    screen.view->pin(Anchor::left, 20);
    screen.view->pin(Anchor::top, 60);
    screen.view->pin(Anchor::width, 200);
    screen.focus();
    screen.type("a");
    const double one = screen.view->frame().height();
    screen.type("\nb\n");
    const double line = UIFont::system(15).lineHeight();
    EXPECT_NEAR(one, line + 16, 1);
    // "a", "b" and the empty line after the last break make three lines; 16 is the room above and
    // below the text together.
    EXPECT_NEAR(screen.view->frame().height(), 3 * line + 16, 1) << "the empty last line counts";
}

// The menu of a text that only takes what is pasted, and of one that has colours of its own to offer.
class Choosy final : public UITextView {
public:
    using UITextView::UITextView;
    // One flag rules both the menu and the keys: while it is set, Control+A is refused just as
    // "Select all" is missing.
    bool canPerformAction(UIEditAction action) const override {
        return onlyPaste ? action == UIEditAction::paste : UITextView::canPerformAction(action);
    }
    Ref<UIMenu> editMenu(NSRange range, const UIMenuElements& suggested) override {
        UIMenuElements all = suggested;
        // Put first, and only when something is selected.
        if (!range.isEmpty() && !onlyPaste) all.insert(all.begin(), make<UIAction>("Color", nullptr, [] {}));
        return make<UIMenu>(all);
    }

    bool onlyPaste = true;
};

TEST(TextView, TheMenuOffersWhatIsAllowedAndSoDoTheKeys) {
    ScreenDriver screen;
    const auto view = make<Choosy>(CGRect(20, 60, 350, 200));
    screen.window().addSubview(view);
    view->setText("one two");
    UIPasteboard::general().setString("three");
    screen.openMenu(Ref<UIView>(view));
    EXPECT_TRUE(screen.shows("Paste"));
    EXPECT_FALSE(screen.shows("Select all"));
    screen.tap("Paste");
    EXPECT_EQ(view->text(), "one twothree");
    screen.shortcut('a');
    // Still empty, as selecting all was not allowed.
    EXPECT_TRUE(view->selectedRange().isEmpty());

    view->onlyPaste = false;
    screen.shortcut('a');
    screen.shortcut('x');
    EXPECT_EQ(view->text(), "");
    // The same two keys now work, and cutting replaces what was on the clipboard.
    EXPECT_EQ(UIPasteboard::general().string(), "one twothree");
    screen.shortcut('v');
    screen.wait(1);
    // Index 1 lies within "one", so the double tap selects that word.
    const CGRect caret = view->caretRect(1);
    screen.doubleTap(view->convertTo(nullptr, CGPoint{caret.midX(), caret.midY()}));
    // The menu does not come at once with the double tap, but it is there half a second later.
    EXPECT_FALSE(screen.shows("Color"));
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Color"));
    // Typing closes it and replaces what is selected.
    screen.type("1");
    EXPECT_EQ(view->text(), "1 twothree");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Color"));
}

TEST(TextView, ALetterPaintsItsOwnLine) {
    TextScreen screen;
    screen.focus();
    screen.set("one\ntwo|\nthree");
    LayerDisplay display;
    // Lays the window out and returns the part that was painted anew. The result is in pixels at
    // scale 2, which is why the comparisons below double the points.
    const auto changed = [&] {
        screen.window().layoutIfNeeded();
        return display.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), 2);
    };
    // Brings the display up to date with the whole window, so the next call reports the typed
    // letter alone.
    changed();
    screen.type("s");
    const QRect part = changed();
    const CGRect line = screen.view->convertTo(nullptr, screen.view->caretRect(8));
    EXPECT_FALSE(part.isEmpty());
    // Allows for one and a half lines: repainting the neighbouring lines too would be too much.
    EXPECT_LT(part.height(), line.height() * 2 * 1.5);
    EXPECT_LT(std::abs(part.center().y() - line.midY() * 2), 10);
}

TEST(TextView, TheCaretBlinksUntilNobodyTypes) {
    TextScreen screen;
    screen.focus();
    // Reads the pixel at the caret's middle, doubled because the picture has two pixels to a
    // point. The text is empty, so only the caret can light it up.
    const auto lit = [&] {
        const CGPoint place = screen.placeOf(0);
        return screen.picture().pixelColor(int(place.x * 2), int(place.y * 2)).red() > 200;
    };
    EXPECT_TRUE(lit());
    // The caret is dark at 0.6 seconds and lit again at 1.1.
    screen.wait(0.6);
    EXPECT_FALSE(lit());
    screen.wait(0.5);
    EXPECT_TRUE(lit());
    const auto rests = [&] {
        // Three looks over 0.6 seconds, longer than the caret stays lit while it blinks. The
        // braces evaluate from left to right, so the waits fall between the looks.
        const bool isLit[] = {lit(), (screen.wait(0.3), lit()), (screen.wait(0.3), lit())};
        return isLit[0] && isLit[1] && isLit[2];
    };
    UIApplication::shared().setApplicationState(UIApplication::State::inactive);
    EXPECT_TRUE(rests()) << "another window has the keyboard";
    UIApplication::shared().setApplicationState(UIApplication::State::active);
    EXPECT_FALSE(rests());
    screen.wait(20);
    EXPECT_TRUE(rests());
    // Once the caret rests, nothing on screen is due to change, so no further moment for painting
    // is named.
    EXPECT_EQ(nextChange(snapshot(*screen.window().layer()), screen.clock().mediaTime()),
              std::numeric_limits<double>::infinity());
}

// Focus and keyboard

struct FocusScreen : TextScreen {
    // Field, text view and keyboard notices write to one log, which makes their order relative to
    // each other visible.
    FocusScreen() {
        field->delegate = log;
        window().addSubview(field);
        for (const QString& name :
             {UIResponder::keyboardWillShowNotification, UIResponder::keyboardWillHideNotification}) {
            // The tokens are kept as long as the screen, whose pointer the observers hold.
            tokens.push_back(NotificationCenter::default_().addObserver(name, [this](const Notification& notice) {
                const auto* frame = notice.info<CGRect>(UIResponder::keyboardFrameEndUserInfoKey);
                const bool isShown = notice.name == UIResponder::keyboardWillShowNotification;
                // The height is noted too: "show(0)" is a keyboard that takes no room, and
                // "show(60)" one with an accessory view of 60 points.
                log->note(isShown ? u"show(%1)"_s.arg(frame->height()) : u"hide"_s);
            }));
        }
    }

    Ref<UITextField> field = make<UITextField>(CGRect(20, 300, 350, 44));
    std::vector<Token> tokens;
};

TEST(Focus, GoesFromTextToTextWithOneNotice) {
    FocusScreen screen;
    screen.tap(Ref<UIView>(screen.field));
    EXPECT_EQ(screen.log->taken(), "field-began show(0)");
    screen.tap(Ref<UIView>(screen.view));
    // The new view is asked first, then the old one ends, then the new one begins. No "hide" comes
    // between, as the keyboard only changes hands.
    EXPECT_EQ(screen.log->taken(), "should-begin field-ended began show(0)");
    screen.press(Code::tab);
    EXPECT_EQ(screen.log->taken(), "ended field-began show(0)");
    screen.view->becomeFirstResponder();
    screen.log->calls.clear();
    // Taking the focused view out of the window ends its editing and hides the keyboard, and no
    // other view takes the focus.
    screen.view->removeFromSuperview();
    EXPECT_EQ(screen.log->taken(), "ended hide");
    EXPECT_FALSE(screen.window().firstResponder());
}

class Owner final : public UIViewController {
public:
    // Lets the controller itself take focus, so its accessory view shows before any field is
    // edited.
    bool canBecomeFirstResponder() const override { return true; }
    Ref<UIView> inputAccessoryView() override { return accessory; }
    Ref<UIView> accessory;
};

TEST(Focus, TheAccessoryViewStaysWhileItsOwnFieldIsEdited) {
    FocusScreen screen;
    const auto owner = make<Owner>();
    screen.window().setRootViewController(owner);
    const auto bar = make<UIView>(CGRect(0, 0, 100, 60));
    const auto width = make<UITextField>(CGRect(10, 8, 80, 44));
    bar->addSubview(width);
    owner->accessory = bar;
    owner->becomeFirstResponder();
    screen.wait(0.5);
    // The bar sits at the bottom of a window 844 points high, 844 - 60 = 784, and is widened from
    // 100 to 390 points.
    EXPECT_EQ(bar->convertTo(nullptr, bar->bounds()), CGRect(0, 784, 390, 60));
    screen.tap(Ref<UIView>(width));
    EXPECT_TRUE(width->isFirstResponder());
    // One notice for both steps: moving the focus into the bar's own field brings neither a second
    // "show" nor a "hide".
    EXPECT_EQ(screen.log->taken(), "show(60)");
    EXPECT_EQ(bar->convertTo(nullptr, bar->bounds()), CGRect(0, 784, 390, 60));

    owner->accessory = nullptr;
    // The accessory view is asked for again here; the log is checked only after this call. The bar
    // leaves the window together with the field being edited in it.
    owner->reloadInputViews();
    EXPECT_EQ(screen.log->taken(), "hide");
    screen.wait(0.5);
    EXPECT_FALSE(bar->window());
}

// Fields

TEST(TextField, ReturnEndsEditingAndGoesOnToTheScreen) {
    FocusScreen screen;
    // Makes a handler that notes the given name. The name is copied, as the parameter is gone by
    // the time the event comes.
    const auto log = [&](const char* name) { return [&, name] { screen.log->note(name); }; };
    screen.field->on(UIControlEvents::editingChanged, log("changed"))
        .on(UIControlEvents::editingDidEndOnExit, log("exit"))
        .on(UIControlEvents::editingDidEnd, log("end-event"));
    screen.tap(Ref<UIView>(screen.field));
    screen.log->calls.clear();
    screen.type("7");
    EXPECT_EQ(screen.log->taken(), "changed");
    // Only typing counts as a change; text set by the program is not reported.
    screen.field->setText("8");
    EXPECT_EQ(screen.log->taken(), "");
    screen.press(Code::enter);
    // Return sends its own event first, then the delegate and the end event follow, and the
    // keyboard goes last.
    EXPECT_EQ(screen.log->taken(), "exit field-ended end-event hide");
}

TEST(TextField, PasswordsStayInTheField) {
    ScreenDriver screen;
    const auto field = make<UITextField>(CGRect(20, 60, 350, 44));
    field->setPlaceholder("Password");
    field->setSecureTextEntry(true);
    screen.window().addSubview(field);
    // A known value, which shows afterwards whether copy or cut reached the clipboard.
    UIPasteboard::general().setString("before");
    screen.tap("Password");
    screen.type("secret");
    screen.shortcut('a');
    screen.shortcut('c');
    screen.shortcut('x');
    EXPECT_EQ(UIPasteboard::general().string(), "before");
    // The refused cut must not delete the letters either.
    EXPECT_EQ(field->text(), "secret");
    EXPECT_FALSE(screen.text().contains("secret"));
}

TEST(TextField, TheCrossClearsAndKeepsTheFocus) {
    ScreenDriver screen;
    const auto field = make<UITextField>(CGRect(20, 60, 350, 44));
    field->setBorderStyle(UITextField::BorderStyle::roundedRect);
    field->setText("Slow\nevening");
    screen.window().addSubview(field);
    int changes = 0;
    field->on(UIControlEvents::editingChanged, [&] { ++changes; });
    screen.wait(0);
    // The cross is hit by position: 21 points from the field's right edge at 370, and at its
    // middle height, 60 + 22.
    screen.tap({349, 82});
    EXPECT_EQ(field->text(), "");
    EXPECT_EQ(changes, 1);
    // The field had no focus before; the tap on the cross both clears it and starts editing.
    EXPECT_TRUE(field->isEditing());
    UIPasteboard::general().setString("two\r\nlines");
    screen.shortcut('v');
    // The field has a single line, so a pasted break becomes a space, and "\r\n" counts as one
    // break, not two.
    EXPECT_EQ(field->text(), "two lines");
}

} // namespace
