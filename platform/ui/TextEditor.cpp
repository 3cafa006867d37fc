/*
 * Keeps an attributed text with its selection, typing look and undo history, and shows it by a
 * layout, a mark and a caret. Typing, pasting, erasing and undoing replace letters through one
 * method, which asks the host first, records the step and reports afterwards. Unfinished composed
 * text is not part of the words: it is put only into the copy that is laid out, so keys and
 * gestures finish it before they use places in the text. Altered text or looks drop the cached
 * layout, which is built again when it is next needed.
 */
#include "platform/ui/TextEditor.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/TextCaret.h"
#include "platform/ui/TextPlaces.h"
#include "platform/ui/TextSelectionGesture.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIPasteboard.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double selectionOpacity = 0.3;
// Above and below the line.
constexpr double caretReach = 1;
// What stands for a selected line break.
constexpr double breakWidth = 5;
constexpr char16_t dot = u'•';
// Long enough for the next click of a row.
constexpr double pauseBeforeMenu = 0.4;

// Keys like Esc have a text, too.
QString withoutControls(QString text, bool isMultiline) {
    text.replace(QLatin1String("\r\n"), QLatin1String("\n"));
    QString result;
    for (const QChar unit : text) {
        // Breaks are tested before the control characters, since a newline is one of them and
        // would be dropped. In a single line, two lines of pasted text are thus joined by one
        // space.
        if (isLineBreak(unit)) {
            result += isMultiline ? unit : QChar(u' ');
        } else if (unit == u'\t' || unit.category() != QChar::Other_Control) {
            result += unit;
        }
    }
    return result;
}

} // namespace

TextEditor::TextEditor(TextEditorHost& host, const Style& style)
    : host(host)
    , ownStyle(style)
    , selectionLayer(make<CAShapeLayer>())
    , caret(make<TextCaret>()) {
    setUserInteractionEnabled(false);
    // The order of adding is the depth: the mark lies behind the letters, the caret in front of
    // them.
    layer()->addSublayer(selectionLayer);
    layer()->addSublayer(lines.layer());
    layer()->addSublayer(caret->layer());
}

TextEditor::~TextEditor() = default;

// Text

void TextEditor::setStyle(const Style& style) {
    ownStyle = style;
    layoutChanged();
}

void TextEditor::setText(const NSAttributedString& text) {
    marked.clear();
    // The same words in another look, or all in capitals, can still be taken back.
    if (text.length() != words.length() || text.string().compare(words.string(), Qt::CaseInsensitive) != 0)
        history.clear();
    if (!(words == text)) {
        words = text;
        layoutChanged();
    }
    select(words.length(), {words.length()});
    // Selecting adopts the look only if the selection moves, but here the letters may have changed
    // their look around the same place.
    adoptLook();
}

void TextEditor::addAttributes(const TextAttributes& attributes) {
    words.addAttributes(attributes);
    typing = typing.merging(attributes);
    layoutChanged();
}

void TextEditor::setTypingAttributes(const TextAttributes& attributes) {
    typing = attributes;
    // Without letters it is the typing look that gives the line and the caret their height.
    if (words.isEmpty()) layoutChanged();
}

// New letters look like the one before them, or like those that they replace.
void TextEditor::adoptLook() {
    // There is no letter to learn from, so the typing look stays as it was, also after the last
    // letter is erased.
    if (words.isEmpty()) return;
    const NSRange selected = selectedRange();
    // A caret at 3 takes the look of letter 2, a caret at 0 that of letter 0, and a selection from
    // 2 to 5 that of letter 2.
    typing = words.attributes(selected.isEmpty() ? std::max<qsizetype>(selected.location - 1, 0) : selected.location);
    // These belong to the particular letters and would otherwise spread to whatever is typed
    // behind them.
    typing.link.reset();
    typing.attachment.reset();
}

bool TextEditor::change(NSRange range, const NSAttributedString& replacement, Step step) {
    // Whoever hears of the change may do away with the whole view.
    const Ref<UIView> alive(superview());
    // The range is clipped here for reading the old letters, and again after the host was asked,
    // because the host's code runs in between and the words may have another length by then.
    const NSRange part = range.clipped({0, words.length()});
    const NSAttributedString former =
        part.isEmpty() ? NSAttributedString() : host.editorTyped(part, words.substring(part));
    if (!host.editorShouldChange(range, replacement.string())) return false;
    range = range.clipped({0, words.length()});
    // Undo and redo come with no step, as the history already holds what they do. The record is
    // made only once the host has agreed, with the clipped location.
    if (step != Step::none) history.record({range.location, former, replacement}, step == Step::typing);
    words.replace(range, replacement);
    // The caret goes behind the new letters: four letters in place of {2, 3} put it at 6. It is
    // set directly, because selecting would adopt another typing look and tell the host of the
    // selection before the change.
    anchor = range.location + replacement.length();
    head = {anchor};
    column.reset();
    layoutChanged();
    host.editorDidChange();
    host.editorDidChangeSelection();
    return true;
}

void TextEditor::insertText(const QString& text) {
    const Ref<UIView> alive(superview());
    // The marked text is dropped, not inserted: the final letters come as the argument. The layout
    // has to lose it even if nothing is inserted below.
    const bool wasMarked = !std::exchange(marked, {}).isEmpty();
    if (wasMarked) layoutChanged();
    const QString letters = withoutControls(text, ownStyle.isMultiline);
    if (!ownStyle.isEditable || letters.isEmpty()) return;
    // Exactly one letter, which may take several units, at a bare caret counts as typing. Several
    // letters at once, or letters that replace a selection, make a step of their own.
    const bool isTyped = selectedRange().isEmpty() && letterAfter(letters, 0) == letters.size();
    // Holds only while the change runs, so it matters just to what the host calls from there.
    isComposed = wasMarked;
    change(selectedRange(), NSAttributedString(letters, typing), isTyped ? Step::typing : Step::own);
    isComposed = false;
}

void TextEditor::replaceAll(const QString& text) {
    endComposing();
    // The length is read after composing has ended, since that may have added letters.
    change({0, words.length()}, NSAttributedString(text, typing), Step::own);
}

void TextEditor::addStep(std::function<void()> toBefore, std::function<void()> toAfter, const void* slider) {
    // Taking a step back can set off the same code that records steps. Without this the undoing
    // itself would be recorded as something new.
    if (isTakingBack) return;
    history.record({.toBefore = std::move(toBefore), .toAfter = std::move(toAfter), .slider = slider}, false);
}

void TextEditor::takeHistory(TextEditor& former) {
    history = std::exchange(former.history, {});
}

// Removes the selection if there is one, whatever place is given; otherwise what lies between the
// caret and that place. With the caret at 5, a place of 4 removes {4, 1} and a place of 7 removes
// {5, 2}. At either end of the text the place equals the caret, and nothing happens.
void TextEditor::erase(qsizetype to, Step step) {
    const NSRange range = selectedRange();
    if (!range.isEmpty()) {
        change(range, {}, Step::own);
    } else if (to != range.location) {
        change({std::min(to, range.location), std::abs(to - range.location)}, {}, step);
    }
}

void TextEditor::takeBack(bool isUndo) {
    const auto step = isUndo ? history.undo() : history.redo();
    if (!step) return;
    // Such a step is not about letters but brings its own function. The history hands out steps
    // already turned in the wanted direction, so the same member is called for undo and redo.
    if (step->toAfter) {
        const Ref<UIView> alive(superview());
        isTakingBack = true;
        step->toAfter();
        isTakingBack = false;
        return;
    }
    const bool isDone = change({step->location, step->before.length()}, step->after, Step::none);
    if (isDone) return adoptLook();
    // The host has refused, but the history has already moved on. Going the other way puts it
    // back, and the step that this returns is not needed.
    static_cast<void>(isUndo ? history.redo() : history.undo());
}

bool TextEditor::takeForward() {
    if (!history.canRedo()) return false;
    takeBack(false);
    return true;
}

// Composing

void TextEditor::setMarkedText(const QString& text, NSRange selected) {
    // An empty text matters only while something is marked: it then takes the marked letters away
    // again. The words and the selection stay untouched until the text is inserted.
    if (!ownStyle.isEditable || (marked.isEmpty() && text.isEmpty())) return;
    marked = text;
    markedSelection = selected.clipped({0, text.size()});
    layoutChanged();
}

void TextEditor::endComposing() {
    // The copy is needed because inserting takes a reference and empties the marked text before it
    // reads the letters.
    if (const QString composed = marked; !composed.isEmpty()) insertText(composed);
}

CGRect TextEditor::caretRectInWindow() const {
    return convertTo(nullptr, caretRect());
}

// Layout

void TextEditor::layoutChanged() {
    // Only dropped here, so that several changes in a row cost one new layout. Whatever alters the
    // words, the marked text or the style has to come through here, or old lines stay on show.
    latestLayout = nullptr;
    setNeedsLayout();
    host.editorNeedsLayout();
}

TextAttributes TextEditor::filled(const TextAttributes& attributes) const {
    TextAttributes look = ownStyle.look.merging(attributes);
    // Natural alignment counts as not chosen, so the alignment of the style takes its place. Any
    // other alignment of the letters wins.
    if (look.paragraphStyle && look.paragraphStyle->alignment == NSTextAlignment::natural &&
        ownStyle.look.paragraphStyle)
        look.paragraphStyle->alignment = ownStyle.look.paragraphStyle->alignment;
    return look;
}

NSAttributedString TextEditor::shownText() const {
    NSAttributedString text = words;
    if (!marked.isEmpty()) {
        const TextAttributes look = typing.merging({.underlineStyle = NSUnderlineStyle::single});
        // The marked letters stand in the place of the selection, so from there on places in this
        // copy differ from those in the words.
        text.replace(selectedRange(), NSAttributedString(marked, look));
    }
    // One for each unit, so that places stay the same.
    if (ownStyle.isSecure) text = NSAttributedString(QString(text.length(), dot));
    // The runs are read only now, as the marked text adds one and the dots have lost all looks of
    // the letters.
    const auto runs = text.runs();
    for (const auto& run : runs)
        text.addAttributes(filled(*run.attributes), run.range);
    return text;
}

std::shared_ptr<const TextLayout> TextEditor::sharedLayout() const {
    const double width = host.editorWidth();
    // Besides the width, the layout depends on the text, the style and, for a single line, on
    // being active. Changes of those clear the cache themselves.
    if (latestLayout && layoutWidth == width) return latestLayout;
    layoutWidth = width;
    TextLayoutOptions options{.width = width, .typingAttributes = filled(typing)};
    NSAttributedString text = shownText();
    if (!ownStyle.isMultiline) {
        options.maximumLines = 1;
        if (ownStyle.smallestSize > 0 && ownStyle.look.font) {
            // The caret needs room, too.
            const TextLayoutOptions room{.width = std::max(width - 2 * TextCaret::width, 1.0),
                                         .maximumLines = 1,
                                         .lineBreakMode = NSLineBreakMode::byTruncatingTail};
            // The last argument is a factor and not a size: a smallest size of 12 with a font of
            // 16 gives 0.75.
            text = TextLayout::shrunkToFit(text, room, ownStyle.smallestSize / ownStyle.look.font->pointSize()).text();
        }
        // While somebody types, a single line runs on past the width, so that each letter has a
        // place for the caret. At rest it is cut with an ellipsis.
        if (active) {
            options.width = TextLayoutOptions::unlimited;
        } else {
            options.lineBreakMode = NSLineBreakMode::byTruncatingTail;
        }
    }
    return latestLayout = std::make_shared<const TextLayout>(text, options);
}

// An empty text is as high as a letter.
CGSize TextEditor::sizeOf(const TextLayout& layout) {
    return {layout.usedRect().maxX(), std::max(layout.usedRect().maxY(), layout.caretRect({}).maxY())};
}

CGSize TextEditor::sizeWithin(double width) const {
    if (width == host.editorWidth()) return size();
    // A layout for another width is made and thrown away, so that the shared one stays valid for
    // the host's width.
    return sizeOf(TextLayout(shownText(), {.width = width, .typingAttributes = filled(typing)}));
}

CGRect TextEditor::caretRect(Position position) const {
    const CGRect place = layout().caretRect(position);
    // In the middle between two letters, but clear of the last one.
    const QStringView text = layout().text().string();
    const auto isEnd = [&](qsizetype index) { return index < 0 || index >= text.size() || isLineBreak(text[index]); };
    // Behind the last letter of a line the caret moves right by half its width, elsewhere left.
    // With a width of 2, a place at 20 behind the text gives 21 to 23, and one at 10 between
    // letters gives 9 to 11. In an empty line both neighbours are ends, so the result is -1, which
    // is raised to 0.
    const bool isBehindText = isEnd(position.index) && !isEnd(position.index - 1);
    const double x = place.minX() + (isBehindText ? 1 : -1) * TextCaret::width / 2;
    return {std::max(x, 0.0), place.minY(), TextCaret::width, place.height()};
}

CGRect TextEditor::caretRect() const {
    if (marked.isEmpty()) return caretRect(head);
    // The laid-out copy holds the marked text from the start of the selection on, so the input
    // method's own selection is counted from there.
    return caretRect({selectedRange().location + markedSelection.end()});
}

CGPath TextEditor::selectionPath() const {
    CGPath path;
    const NSRange range = selectedRange();
    // While composing, the places of the words do not fit the layout, and the letters that were
    // selected are not shown.
    if (range.isEmpty() || !marked.isEmpty()) return path;
    for (const CGRect& rect : layout().rects(range))
        path.append(CGPath::rect(rect));
    for (const TextLine& line : layout().lines()) {
        const qsizetype last = line.range.end() - 1;
        // The range is asked first, which also keeps the index inside the words. A line that was
        // merely wrapped ends with another character and gets no extra piece.
        if (range.contains(last) && isLineBreak(words.string()[last]))
            path.append(CGPath::rect({line.usedRect.maxX(), line.usedRect.minY(), breakWidth, line.usedRect.height()}));
    }
    return path;
}

void TextEditor::layoutSubviews() {
    lines.show(sharedLayout());
    selectionLayer->setFillColor(tintColor().withAlphaComponent(selectionOpacity));
    selectionLayer->setPath(active || keepsMark ? selectionPath() : CGPath());
    // A selection hides the caret, except while composing, when the marked text is shown instead
    // of the selected letters.
    if (active && ownStyle.isEditable && (selectedRange().isEmpty() || !marked.isEmpty())) {
        caret->show(caretRect().insetBy(0, -caretReach), tintColor());
    } else {
        caret->hide();
    }
}

void TextEditor::setActive(bool isActive) {
    if (active == isActive) return;
    active = isActive;
    // Typing after a return to the text is not to be taken back together with what was typed
    // before.
    history.closeStep();
    // A single line is laid out differently at rest and while active, though its width is the
    // same.
    if (!ownStyle.isMultiline) latestLayout = nullptr;
    setNeedsLayout();
}

// Selection

NSRange TextEditor::selectedRange() const {
    // The anchor stays and the head moves, so either may come first. An anchor of 7 and a head of
    // 3 give {3, 4}.
    return {std::min(anchor, head.index), std::abs(anchor - head.index)};
}

void TextEditor::setSelectedRange(NSRange range, Affinity affinity) {
    range = range.clipped({0, words.length()});
    select(range.location, {range.end(), affinity});
}

void TextEditor::select(qsizetype from, Position to) {
    // Forgotten even if the selection stays. Moves up and down therefore set the column again
    // after they have come through here.
    column.reset();
    if (anchor == from && head == to) return;
    anchor = from;
    head = to;
    adoptLook();
    setNeedsLayout();
    host.editorDidChangeSelection();
}

// In the second half of a letter the caret behind it is nearer.
TextEditor::Position TextEditor::place(CGPoint point, Unit unit) const {
    const Position nearest = layout().position(point);
    if (unit == Unit::letter) return nearest;
    // Words and paragraphs need the letter under the point, not the nearest gap. In "ab cd", a
    // click on the right half of b is nearest to gap 2, which is the space; the test of the letter
    // before it gives 1, and so the first word.
    const qsizetype before = letterBefore(words.string(), nearest.index);
    // The height of the line replaces that of the point, so a click slightly above or below the
    // letters still finds them.
    const double line = layout().caretRect(nearest).midY();
    const auto rects = layout().rects({before, nearest.index - before});
    const bool isMeant =
        std::ranges::any_of(rects, [&](const CGRect& rect) { return rect.contains(CGPoint{point.x, line}); });
    return isMeant ? Position{before} : nearest;
}

void TextEditor::move(Position to, bool selects) {
    // What is typed after a move becomes a step of its own.
    history.closeStep();
    select(selects ? anchor : to.index, to);
}

const TextLine* TextEditor::caretLine() const {
    // Found by height and not by index, since the index at a wrap belongs to two lines and only
    // the head's affinity tells which is meant.
    const double middle = layout().caretRect(head).midY();
    const auto all = layout().lines();
    const auto found = std::ranges::find_if(
        all, [&](const TextLine& line) { return line.rect.minY() <= middle && middle < line.rect.maxY(); });
    return found == all.end() ? nullptr : &*found;
}

TextEditor::Position TextEditor::lineStart() const {
    const TextLine* line = caretLine();
    return {line ? line->range.location : words.length()};
}

TextEditor::Position TextEditor::lineEnd() const {
    const TextLine* line = caretLine();
    if (!line) return {words.length()};
    // The same index also starts the next line. Without the upstream side the caret would appear
    // there.
    if (line->isWrapped) return {line->range.end(), Affinity::upstream};
    return {paragraphAt(words.string(), line->range.location).end()};
}

void TextEditor::moveBy(double height, bool selects) {
    const CGRect place = layout().caretRect(head);
    const double x = column.value_or(place.minX());
    move(layout().position({x, place.midY() + height}), selects);
    // The move has just cleared the column. Keeping the first one lets the caret return to it
    // after passing through a shorter line.
    column = x;
}

// Keys

bool TextEditor::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    // Shortcuts come before the test for editing, because copying and selecting work in a text
    // that cannot be changed, too.
    if (key.code == Code::character) return shortcut(key);
    if (!ownStyle.isEditable) return false;
    // Both keys are left to others here, so they do not finish the composed text either.
    if (key.code != Code::escape && key.code != Code::tab) endComposing();
    const QString& text = words.string();
    switch (key.code) {
    case Code::left:
    case Code::right:
        return moveAcross(key);
    case Code::up:
    case Code::down:
        return moveDown(key);
    case Code::home:
        move(key.control ? Position{0} : lineStart(), key.shift);
        return true;
    case Code::end:
        move(key.control ? Position{text.size()} : lineEnd(), key.shift);
        return true;
    case Code::backspace:
        if (key.control) {
            erase(startOfPreviousWord(text, head.index), Step::own);
        } else {
            erase(letterBefore(text, head.index), Step::typing);
        }
        return true;
    case Code::deleteForward:
        erase(key.control ? endOfNextWord(text, head.index) : letterAfter(text, head.index), Step::own);
        return true;
    case Code::enter:
        if (ownStyle.isMultiline) insertText(u"\n"_s);
        // In a single line the key counts as unused, so that whoever asked may act on it.
        return ownStyle.isMultiline;
    default:
        return false;
    }
}

bool TextEditor::moveAcross(const UIKey& key) {
    const QString& text = words.string();
    const NSRange selected = selectedRange(), paragraph = paragraphAt(text, head.index);
    const bool isReversed = QStringView(text).sliced(paragraph.location, paragraph.length).isRightToLeft();
    // In a paragraph that runs from right to left the left arrow goes forwards.
    const bool isForwards = (key.code == UIKey::Code::right) != isReversed;
    // An arrow leaves the selection at its end.
    const qsizetype to = !selected.isEmpty() && !key.shift && !key.control
                             ? (isForwards ? selected.end() : selected.location)
                         : isForwards ? (key.control ? endOfNextWord : letterAfter)(text, head.index)
                                      : (key.control ? startOfPreviousWord : letterBefore)(text, head.index);
    move({to}, key.shift);
    return true;
}

bool TextEditor::moveDown(const UIKey& key) {
    if (!ownStyle.isMultiline) return false;
    const bool isDown = key.code == UIKey::Code::down;
    const CGRect place = layout().caretRect(head);
    const double x = column.value_or(place.minX());
    const auto all = layout().lines();
    const TextLine* next = nullptr;
    for (const TextLine& line : all) {
        const double middle = line.rect.midY();
        // Downwards the first line that fits is kept, upwards each one replaces the one before, so
        // that the last, nearest one remains. Middles are compared, as neighbouring lines may
        // touch or overlap a little. If there is none, the caret goes to the end or the start of
        // the text.
        if (isDown ? !next && middle > place.maxY() : middle < place.minY()) next = &line;
    }
    move(next ? layout().position({x, next->rect.midY()}) : isDown ? Position{words.length()} : Position{0}, key.shift);
    column = x;
    return true;
}

bool TextEditor::shortcut(const UIKey& key) {
    constexpr std::pair<char16_t, UIEditAction> actions[] = {
        {u'x', UIEditAction::cut},       {u'c', UIEditAction::copy}, {u'v', UIEditAction::paste},
        {u'a', UIEditAction::selectAll}, {u'z', UIEditAction::undo}, {u'y', UIEditAction::redo}};
    for (const auto& [letter, usual] : actions) {
        if (!key.isShortcut(letter)) continue;
        // Whoever is in an untouched field, such as a search, means what he did before.
        const bool isHistory = usual == UIEditAction::undo || usual == UIEditAction::redo;
        if (isHistory && !ownStyle.isMultiline && !history.canUndo() && !history.canRedo()) return false;
        const auto action = usual == UIEditAction::undo && key.shift ? UIEditAction::redo : usual;
        // This comes before the host is asked, since the composed letters change the selection and
        // the history that the answer depends on.
        endComposing();
        if (host.canPerformAction(action)) perform(action);
        // Even then it is not for the page behind the text.
        return true;
    }
    for (const char16_t letter : {u'b', u'i', u'u'}) {
        if (!key.isShortcut(letter) || !ownStyle.allowsLooks || !ownStyle.isEditable) continue;
        endComposing();
        changeLook(letter);
        return true;
    }
    return false;
}

// All of the letters get the look, unless all have it.
void TextEditor::changeLook(char16_t letter) {
    const auto has = [&](const TextAttributes& look) {
        if (letter == u'u') return look.underlineStyle.value_or(NSUnderlineStyle::none) != NSUnderlineStyle::none;
        // The letters may have no font of their own, so the style's is filled in. One of the two
        // has to have a font.
        const UIFont font = *filled(look).font;
        return letter == u'b' ? font.isBold() : font.isItalic();
    };
    const auto changed = [&](const TextAttributes& look, bool isOn) {
        TextAttributes next;
        const UIFont font = *filled(look).font;
        if (letter == u'u') {
            next.underlineStyle = isOn ? NSUnderlineStyle::single : NSUnderlineStyle::none;
        } else if (letter == u'i') {
            next.font = font.italic(isOn);
        } else {
            next.font = font.withWeight(isOn ? UIFont::Weight::bold : UIFont::Weight::regular);
        }
        return look.merging(next);
    };
    const NSRange range = selectedRange();
    // With a bare caret only the look of the next letters changes, and there is nothing to undo.
    if (range.isEmpty()) return setTypingAttributes(changed(typing, !has(typing)));
    NSAttributedString letters = words.substring(range);
    const auto runs = letters.runs();
    // If "ab" is bold and "c" is not, all three become bold; the next time all have it, and all
    // lose it.
    const bool isOn = !std::ranges::all_of(runs, [&](const auto& run) { return has(*run.attributes); });
    for (const auto& run : runs)
        letters.addAttributes(changed(*run.attributes, isOn), run.range);
    // The change leaves a caret behind the letters, so they are selected again for the next
    // shortcut.
    if (change(range, letters, Step::own)) select(range.location, {range.end()});
}

// Actions

bool TextEditor::canPerform(UIEditAction action) const {
    const bool hasSelection = !selectedRange().isEmpty();
    switch (action) {
    case UIEditAction::cut:
        // Hidden words are kept off the pasteboard, by copying as well as by cutting.
        return hasSelection && ownStyle.isEditable && !ownStyle.isSecure;
    case UIEditAction::copy:
        return hasSelection && !ownStyle.isSecure;
    case UIEditAction::paste:
        return ownStyle.isEditable && UIPasteboard::general().hasStrings();
    case UIEditAction::selectAll:
        // Not offered if everything is selected already, nor for an empty text, where both lengths
        // are zero.
        return selectedRange().length < words.length();
    case UIEditAction::undo:
        return ownStyle.isEditable && history.canUndo();
    case UIEditAction::redo:
        return ownStyle.isEditable && history.canRedo();
    }
    return false;
}

void TextEditor::perform(UIEditAction action) {
    const NSRange selected = selectedRange();
    switch (action) {
    case UIEditAction::cut:
    case UIEditAction::copy:
        // Tested here again, because this can be called without asking first.
        if (selected.isEmpty() || ownStyle.isSecure) return;
        UIPasteboard::general().setString(words.string().sliced(selected.location, selected.length));
        if (action == UIEditAction::cut) erase(selected.location, Step::own);
        return;
    case UIEditAction::paste: {
        const QString letters = withoutControls(UIPasteboard::general().string(), ownStyle.isMultiline);
        // Only plain letters are taken from the pasteboard; they get the typing look, and the
        // whole paste is one step.
        if (ownStyle.isEditable && !letters.isEmpty()) change(selected, NSAttributedString(letters, typing), Step::own);
        return;
    }
    case UIEditAction::selectAll:
        return select(0, {words.length()});
    case UIEditAction::undo:
    case UIEditAction::redo:
        return takeBack(action == UIEditAction::undo);
    }
}

// Menu

UIMenuElements TextEditor::suggestedActions() {
    const struct {
        UIEditAction action;
        QString title;
        const char* symbol;
    } all[] = {{UIEditAction::cut, localized("Cut"), "scissors"},
               {UIEditAction::copy, localized("Copy"), "doc.on.doc"},
               {UIEditAction::paste, localized("Paste"), "doc.on.clipboard"},
               {UIEditAction::selectAll, localized("Select all"), "character.cursor.ibeam"}};
    UIMenuElements result;
    for (const auto& [action, title, symbol] : all) {
        // The host has the last word on what is offered, so the menu can be shorter than the
        // table.
        if (!host.canPerformAction(action)) continue;
        // The menu may outlast the editor, so its actions hold it only weakly.
        result.push_back(make<UIAction>(title, UIImage::system(QLatin1String(symbol)),
                                        weakly(this, [action](TextEditor& self) { self.perform(action); })));
    }
    return result;
}

CGRect TextEditor::selectionBox() const {
    // Starting from the caret gives the menu a place even when nothing is selected.
    CGRect box = caretRect();
    for (const CGRect& rect : layout().rects(selectedRange()))
        box = box.union_(rect);
    return box;
}

void TextEditor::showMenu(const UIView& source, const CGRect& about) {
    const auto menu = host.editMenu(selectedRange(), suggestedActions());
    // The host may give no menu or an empty one, and then nothing opens.
    if (menu && !menu->children.empty()) MenuView::open(menu, source, about);
}

void TextEditor::showMenuAt(CGPoint place) {
    endComposing();
    const auto rects = layout().rects(selectedRange());
    // A click on selected letters keeps them, so that the menu applies to them. Elsewhere the
    // caret moves to the click first.
    if (std::ranges::none_of(rects, [&](const CGRect& rect) { return rect.contains(place); }))
        move(layout().position(place), false);
    showMenu(*this, {place, {}});
}

void TextEditor::follow(const TextSelectionGesture& gesture) {
    // The gesture reports points of the window, which are turned into the view's own before a
    // place is looked up.
    follow(gesture, [this](CGPoint point, Unit unit) { return place(convertFrom(nullptr, point), unit); });
    if (gesture.state() != TextSelectionGesture::State::ended || selectedRange().isEmpty()) return;
    // With a mouse a menu comes only after a pause and only if it holds more than usual; with a
    // finger it comes at once.
    if (gesture.isMouse()) {
        if (host.offersMenu()) offerOwnMenu();
    } else {
        showMenu(*this, selectionBox());
    }
}

void TextEditor::follow(const TextSelectionGesture& gesture, const Places& places) {
    using State = UIGestureRecognizer::State;
    // What has been selected so far stays; only the starting piece is forgotten, so that the next
    // gesture finds its own.
    if (gesture.state() == State::cancelled) return held.reset();
    endComposing();
    history.closeStep();
    const Unit unit = gesture.unit();
    const auto around = [&](Position place) {
        return unit == Unit::letter ? NSRange{place.index, 0}
                                    : (unit == Unit::word ? wordAt : paragraphAt)(words.string(), place.index);
    };
    // The piece where the gesture began stays selected throughout. A gesture that extends keeps
    // the old anchor instead, as an empty piece.
    if (!held) held = gesture.extends() ? NSRange{anchor, 0} : around(places(gesture.start(), unit));
    const Position now = places(gesture.locationIn(nullptr), unit);
    const NSRange reached = around(now);
    // By words in "one two three", starting on "two" holds {4, 3}. Dragging back to "one" selects
    // from 7 to 0, dragging on to "three" from 4 to 13. The anchor changes sides, so "two" stays
    // selected both ways.
    if (unit == Unit::letter) {
        select(held->location, now);
    } else if (reached.location < held->location) {
        select(held->end(), {reached.location});
    } else {
        // The upstream side keeps the caret in the line where the word ends, even if the text is
        // wrapped there.
        select(held->location, {reached.end(), Affinity::upstream});
    }
    if (gesture.state() == State::ended) held.reset();
}

// What every text can do, the right button and the keys do as well. A menu that holds more comes by itself.
void TextEditor::offerOwnMenu() {
    const double time = Clock::current().mediaTime() + pauseBeforeMenu;
    // The selection is remembered as it is now. If a further click of the row changes it during
    // the pause, or the text is left, this late call does nothing.
    Clock::current().schedule(time, weakly(this, [range = selectedRange()](TextEditor& self) {
                                  if (!self.active || self.selectedRange() != range) return;
                                  const auto suggested = self.suggestedActions();
                                  const auto menu = self.host.editMenu(range, suggested);
                                  // The host's menu is compared with the usual actions, and one
                                  // that adds nothing to them is not shown.
                                  if (menu && menu->children.size() > suggested.size())
                                      MenuView::open(menu, self, self.selectionBox());
                              }));
}
