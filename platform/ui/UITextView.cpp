/*
 * Puts a text editor inside a scroll view and stands between it and the delegate: text, look and
 * selection go down to the editor, while its questions and news come back as calls that are passed
 * on. Edits and most handled keys merely note that the caret should be followed; the next
 * layoutSubviews places the editor, sets the content size and then scrolls. Focus changes ask the
 * delegate first, but only while the text is editable. The gesture recogniser reports to touched,
 * which tries a link, takes the focus and lets the editor follow, in that order.
 */
#include "platform/ui/UITextView.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/OpenURL.h"
#include "platform/ui/TextSelectionGesture.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIPanGestureRecognizer.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double fontSize = 15;
constexpr double pauseBetweenLines = 0.05;

// A hair that is lost in adding widths up makes no point.
double roundedUp(double length) {
    // 20.0004 gives 20, while 20.01 still gives 21.
    return std::ceil(length - 0.001);
}

} // namespace

UITextView::UITextView(const CGRect& frame)
    : UIScrollView(frame)
    , editor(make<TextEditor>(static_cast<TextEditorHost&>(*this),
                              TextEditor::Style{.look = {.font = UIFont::system(fontSize),
                                                         .foregroundColor = UIColor::named(u"label"_s),
                                                         .paragraphStyle = NSParagraphStyle()}}))
    , selecting(make<TextSelectionGesture>(this, &UITextView::touched)) {
    addSubview(editor);
    addGestureRecognizer(selecting);
}

UITextView::~UITextView() = default;

// Text

void UITextView::setAttributedText(const NSAttributedString& text) {
    editor->setText(text);
}

UIFont UITextView::font() const {
    // Read without a test, because the constructor puts a font into the style and setLook merges
    // into that style instead of replacing it.
    return *editor->style().look.font;
}

UIColor UITextView::textColor() const {
    return *editor->style().look.foregroundColor;
}

void UITextView::setLook(const TextAttributes& look) {
    TextEditor::Style style = editor->style();
    // The setters hand in just the attribute they change. It is merged into the style, which
    // font() and textColor() read back, and goes to the editor once more as an attribute of the
    // text.
    style.look = style.look.merging(look);
    editor->setStyle(style);
    editor->addAttributes(look);
}

void UITextView::setFont(const UIFont& font) {
    setLook({.font = font});
}

void UITextView::setTextColor(const UIColor& color) {
    setLook({.foregroundColor = color});
}

void UITextView::setTextAlignment(NSTextAlignment alignment) {
    setLook({.paragraphStyle = NSParagraphStyle{.alignment = alignment}});
}

void UITextView::setEditable(bool isEditable) {
    if (isEditable == this->isEditable()) return;
    // Comes before the switch, since resigning asks and tells the delegate according to the old
    // isEditable().
    resignFirstResponder();
    TextEditor::Style style = editor->style();
    style.isEditable = isEditable;
    editor->setStyle(style);
}

void UITextView::setTextContainerInset(const UIEdgeInsets& next) {
    if (insets == next) return;
    insets = next;
    // Takes the editor's own way, so that the intrinsic size of a view that does not scroll is
    // renewed too.
    editorNeedsLayout();
}

// Selection

void UITextView::setSelectedRange(NSRange range, Affinity affinity) {
    editor->setSelectedRange(range, affinity);
}

CGRect UITextView::caretRect(qsizetype index, Affinity affinity) const {
    // The editor lies at the insets: with the default top of 8, a caret at y 0 in the editor is at
    // y 8 here.
    return editor->caretRect({index, affinity}).offsetBy(insets.left, insets.top);
}

void UITextView::bringCaretIntoView() {
    // Scrolling waits for the layout, as the content size may still be that of the old text.
    followsCaret = true;
    setNeedsLayout();
}

// Focus

bool UITextView::becomeFirstResponder() {
    if (isFirstResponder()) return true;
    if (!window() || !canBecomeFirstResponder()) return false;
    const auto asked = delegate.lock();
    // A text that can only be selected takes the focus without asking.
    if (isEditable() && asked && !asked->textViewShouldBeginEditing(*this)) return false;
    return UIScrollView::becomeFirstResponder();
}

bool UITextView::resignFirstResponder() {
    if (!isFirstResponder()) return true;
    const auto asked = delegate.lock();
    if (isEditable() && asked && !asked->textViewShouldEndEditing(*this)) return false;
    // Ended only after the delegate has agreed, so a refusal leaves the composing as it is.
    editor->endComposing();
    return UIScrollView::resignFirstResponder();
}

void UITextView::didBecomeFirstResponder() {
    editor->setActive(true);
    if (const auto told = delegate.lock(); told && isEditable()) told->textViewDidBeginEditing(*this);
}

void UITextView::didResignFirstResponder() {
    editor->setActive(false);
    if (const auto told = delegate.lock(); told && isEditable()) told->textViewDidEndEditing(*this);
}

// Editing

bool UITextView::editorShouldChange(NSRange range, const QString& replacement) {
    const auto asked = delegate.lock();
    return !asked || asked->textViewShouldChangeText(*this, range, replacement);
}

NSAttributedString UITextView::editorTyped(NSRange range, const NSAttributedString& shown) {
    const auto asked = delegate.lock();
    return asked ? asked->textViewTyped(*this, range, shown) : shown;
}

void UITextView::editorDidChange() {
    if (const auto told = delegate.lock()) told->textViewDidChange(*this);
    // Comes after the delegate, so a text it sets in answer is there when the layout scrolls.
    bringCaretIntoView();
}

void UITextView::editorDidChangeSelection() {
    if (const auto told = delegate.lock()) told->textViewDidChangeSelection(*this);
}

void UITextView::editorNeedsLayout() {
    setNeedsLayout();
    // The size of a view that does not scroll is that of its text, so the parent has to hear of
    // it.
    if (!isScrollEnabled()) invalidateIntrinsicContentSize();
}

bool UITextView::keyPressed(const UIKey& key) {
    if (!isFirstResponder()) return UIScrollView::keyPressed(key);
    // A key can run code of the delegate that drops the last reference to this view.
    const Ref<UIView> alive(this);
    const bool isPage = isEditable() && (key.code == UIKey::Code::pageUp || key.code == UIKey::Code::pageDown);
    // A page is the visible height: at 400 points, page up moves by -400 and page down by 400.
    if (isPage) editor->moveBy(bounds().height() * (key.code == UIKey::Code::pageUp ? -1 : 1), key.shift);
    if (isPage || editor->keyPressed(key)) {
        // Copying or selecting all leaves the view where it is.
        if (key.code != UIKey::Code::character) bringCaretIntoView();
        return true;
    }
    if (UIScrollView::keyPressed(key)) return true;
    // Escape gives up the focus only if neither the editor nor the scroll view wanted it.
    return key.code == UIKey::Code::escape && resignFirstResponder();
}

// Touches

// While the text has the focus, the mouse selects.
bool UITextView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    const bool selects =
        isFirstResponder() && selecting->isMouse() && selecting->state() != UIGestureRecognizer::State::failed;
    // Fingers still scroll, and so does a mouse whose selecting has failed.
    if (&recognizer == panGestureRecognizer().get() && selects) return false;
    return UIScrollView::gestureRecognizerShouldBegin(recognizer);
}

void UITextView::touched(TextSelectionGesture& gesture) {
    const CGPoint now = gesture.locationIn(editor.get());
    const bool isTap = gesture.state() == UIGestureRecognizer::State::ended && gesture.isTap();
    // A tap that opens a link changes neither focus nor selection.
    if (!isEditable() && isTap && openLink(now)) return;
    if (!isSelectable() || !becomeFirstResponder()) return;
    editor->follow(gesture);
    // A new number makes a beat that is still waiting from an earlier place drop out.
    selectOn(++latestStep);
}

// Held still beyond an edge, the mouse goes on through the text.
void UITextView::selectOn(unsigned step) {
    using State = UIGestureRecognizer::State;
    const bool isHeld = selecting->state() == State::began || selecting->state() == State::changed;
    if (!isHeld || bounds().contains(selecting->locationIn(this))) return;
    bringCaretIntoView();
    // The beat calls touched, which follows the gesture at its new place in the scrolled text and
    // comes back here. This goes on about 20 times a second until the mouse is let go or comes
    // back inside.
    Clock::current().schedule(Clock::current().mediaTime() + pauseBetweenLines, weakly(this, [step](UITextView& self) {
                                  if (step == self.latestStep) self.touched(*self.selecting);
                              }));
}

Ref<UIMenu> UITextView::editMenu(NSRange range, const UIMenuElements& suggested) {
    return TextEditorHost::editMenu(range, suggested);
}

bool UITextView::openMenu(CGPoint point) {
    if (UIScrollView::openMenu(point)) return true;
    if (!isSelectable() || !becomeFirstResponder()) return false;
    editor->showMenuAt(editor->convertFrom(this, point));
    return true;
}

bool UITextView::openLink(CGPoint place) {
    for (const auto& [range, link] : attributedText().runs(&TextAttributes::link)) {
        const auto rects = editor->layout().rects(range);
        // A range can have several rectangles, as when it runs over a line end; a hit in one is
        // enough.
        if (std::ranges::none_of(rects, [&](const CGRect& rect) { return rect.contains(place); })) continue;
        const auto asked = delegate.lock();
        if (!asked || asked->textViewShouldOpen(*this, link, range)) openURL(link);
        // Also when the delegate says no: the tap is used up and must not go on to select.
        return true;
    }
    return false;
}

// Layout

double UITextView::editorWidth() const {
    return std::max(bounds().width() - insets.left - insets.right, 0.0);
}

void UITextView::layoutSubviews() {
    // A text 40.3 high gets 41 points; with 8 above and below, the content is 57 high.
    const CGRect place{insets.left, insets.top, editorWidth(), roundedUp(editor->size().height)};
    editor->setFrame(place);
    setContentSize({bounds().width(), place.maxY() + insets.bottom});
    // The wish is cleared even if scrolling is off, so it cannot come true in some later layout.
    if (std::exchange(followsCaret, false) && isScrollEnabled())
        scrollRectToVisible(editor->caretRect().offsetBy(insets.left, insets.top), false);
}

CGSize UITextView::sizeWithin(double width) const {
    const CGSize text = editor->sizeWithin(std::max(width - insets.left - insets.right, 0.0));
    // Adds up as layoutSubviews does: a text of 100.2 by 18.4 with the default insets needs 101 by
    // 35.
    return {roundedUp(text.width) + insets.left + insets.right, roundedUp(text.height) + insets.top + insets.bottom};
}

CGSize UITextView::intrinsicContentSize() const {
    return isScrollEnabled() ? UIScrollView::intrinsicContentSize() : sizeWithin(TextLayoutOptions::unlimited);
}

double UITextView::intrinsicHeight(double width) const {
    return isScrollEnabled() ? UIScrollView::intrinsicHeight(width) : sizeWithin(width).height;
}

CGSize UITextView::sizeThatFits(CGSize size) const {
    // A width of zero or less means no limit. The height is not looked at.
    return sizeWithin(size.width > 0 ? size.width : TextLayoutOptions::unlimited);
}
