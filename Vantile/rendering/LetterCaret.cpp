/*
 * Turns touches on separately placed letters into a selection of the text view, and draws that
 * selection back as a caret or as bars behind the letters. The text view alone holds the
 * selection. A touch goes through nearest to a Position, through placeInText to the units of the
 * text view, and select stores it; update reads it back through selected and places what is seen.
 * setLetters only stores the letters, so update has to follow it before the caret and the bars fit
 * them.
 */
#include "Vantile/rendering/LetterCaret.h"

#include "PellamComponents/BlinkingView.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/rendering/GestureStates.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/TextSelectionGesture.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITextView.h"
#include "platform/ui/UITouch.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Between two letters that are selected, in parts of the caret's height.
constexpr double widestGap = 0.07;
// On the screen.
constexpr double caretWidth = 2.4;

} // namespace

LetterCaret::LetterCaret(const Ref<UIView>& ground, const Ref<UITextView>& text)
    : selectionLayer(make<CAShapeLayer>())
    , ground(ground)
    , text(text)
    , caret(make<BlinkingView>())
    , shadowCaret(make<UIView>()) {
    selectionLayer->setFillColor(UIColor::named(u"textIndicatorColor"_s).withAlphaComponent(0.3));
    caret->setColor(UIColor::named(u"textIndicatorColor"_s));
    shadowCaret->setBackgroundColor({30 / 255.0, 31 / 255.0, 32 / 255.0});
    // The shadow is added first, so the caret lies above it where they meet.
    for (const Ref<UIView>& each : {shadowCaret, Ref<UIView>(caret)}) {
        each->setHidden(true);
        ground->addSubview(each);
    }
}

LetterCaret::~LetterCaret() = default;

void LetterCaret::takeTouches(UIView& view) {
    const auto press = make<UILongPressGestureRecognizer>(this, &LetterCaret::longPressGesture);
    press->minimumPressDuration = 0.2;
    const auto selecting = make<TextSelectionGesture>(this, &LetterCaret::selectGesture);
    selecting->selectsWithoutFocus = true;
    gestures = {press, make<UIPanGestureRecognizer>(this, &LetterCaret::panGesture), selecting};
    for (const auto& gesture : gestures) {
        gesture->delegate = this;
        // setEnabled may have been called before there were gestures, so they take over the state
        // it left.
        gesture->setEnabled(isEnabled);
        view.addGestureRecognizer(gesture);
    }
    // The opposite of the gestures: while they are on, the ground lets touches through to the view
    // that carries them. setEnabled keeps the two opposed.
    ground->setUserInteractionEnabled(!isEnabled);
}

// The mouse reaches only the selecting gesture, so a held or dragged button neither carries the
// caret nor pans; fingers reach all three.
bool LetterCaret::shouldReceiveTouch(const UIGestureRecognizer& gesture, const UITouch& touch) {
    return !touch.isMouse() || dynamic_cast<const TextSelectionGesture*>(&gesture);
}

void LetterCaret::setEnabled(bool next) {
    if (isEnabled == next) return;
    isEnabled = next;
    for (const auto& gesture : gestures)
        gesture->setEnabled(next);
    ground->setUserInteractionEnabled(!next);
    update();
}

void LetterCaret::setLetters(std::vector<PathBoxLocation> next, double nextHeight, bool nextHasShape) {
    letters = std::move(next);
    height = nextHeight;
    hasShape = nextHasShape;
}

void LetterCaret::setTyping(bool next) {
    isTyping = next;
    update();
}

// Places

LetterCaret::Position LetterCaret::position(int index, bool isBehind) const {
    // Half the letter's width from its middle, along its own direction: -1 is the edge before it,
    // 1 the edge behind. A letter 20 wide at (50, 50), turned by a quarter, has its far edge at
    // (50, 60).
    const auto beside = [&](const PathBoxLocation& letter, double side) {
        const double way = side * letter.trueWidth / 2;
        return Position{center(letter.frame) + CGPoint{way * std::cos(letter.angle), way * std::sin(letter.angle)},
                        letter.angle, index, isBehind};
    };
    const int count = int(letters.size());
    // Without letters the caret stands in the middle of the ground, at index 0.
    if (count == 0) return {center(ground->bounds())};
    if (index <= 0) return beside(letters.front(), -1);
    const PathBoxLocation& before = letters[std::size_t(std::min(index, count) - 1)];
    const auto* next = index < count ? &letters[std::size_t(index)] : nullptr;
    // A letter whose frame has no width is taken for a break of the line.
    const bool isAfterBreak = before.frame.width() == 0;
    // Index 3 can mean the front of letter 3 or, with isBehind, the back of letter 2; at a wrapped
    // line these lie on different lines. After a break the front of the next letter is taken in
    // both cases, so that the caret stands on the new line.
    if (next && next->frame.width() > 0 && (isAfterBreak || !isBehind)) return beside(*next, -1);
    return beside(before, 1);
}

LetterCaret::Position LetterCaret::nearest(CGPoint point) const {
    Position found = position(0, false);
    const auto isNearer = [&](const Position& one) {
        if (hasShape) return distance(one.center, point) < distance(found.center, point);
        const auto way = [&](const Position& each) {
            // Pairs compare the height first. For a touch at (100, 50) a place at (300, 48) gives
            // (2, 200) and beats one at (100, 80) with (30, 0), so the touch stays on its line
            // however far the letters are.
            return std::pair(std::abs(each.center.y - point.y), std::abs(each.center.x - point.x));
        };
        return way(one) < way(found);
    };
    // Both sides of each index are tried. The comparison is strict, so of two equal places the
    // earlier stays, which is the one that is not behind.
    for (int index = 1; index <= int(letters.size()); ++index) {
        for (const bool isBehind : {false, true}) {
            if (const Position each = position(index, isBehind); isNearer(each)) found = each;
        }
    }
    return found;
}

// The text view counts the halves of letters such as emoji.
LetterCaret::Position LetterCaret::selected() const {
    // Takes off the units of letter after letter until none are left. With an emoji of two units
    // as the second letter, location 3 becomes 2, then 0, which is index 2. A location inside a
    // letter comes out behind that letter.
    qsizetype before = text->selectedRange().location;
    int index = 0;
    for (; index < int(letters.size()) && before > 0; ++index)
        before -= letters[std::size_t(index)].letter.size();
    return position(index, text->selectionAffinity() == UITextView::Affinity::upstream);
}

qsizetype LetterCaret::placeInText(const Position& position) const {
    qsizetype units = 0;
    for (int index = 0; index < position.index; ++index)
        units += letters[std::size_t(index)].letter.size();
    return units;
}

// Gives where the nearest letter starts, not the nearest gap as nearest does. Without letters the
// search ends at the beginning and the answer is 0.
qsizetype LetterCaret::letterAt(CGPoint point) const {
    const auto found = std::ranges::min_element(
        letters, {}, [&](const PathBoxLocation& each) { return distance(center(each.frame), point); });
    return placeInText({.index = int(found - letters.begin())});
}

// What is seen

void LetterCaret::place(UIView& which, const Position& position) const {
    // The ground is seen enlarged by scale, so the width is divided by it: at scale 2 it is 1.2
    // here and still 2.4 on the screen. The scale must not be 0.
    const double width = caretWidth / scale;
    // Size and middle are set apart instead of a frame, because a frame does not describe a view
    // that is turned.
    which.setBounds({0, 0, width, height});
    which.layer()->setCornerRadius(width / 2);
    which.setCenter(position.center);
    which.setTransform(CGAffineTransform::rotation(position.angle));
}

void LetterCaret::update() {
    const CGPoint before = caret->center();
    place(*caret, selected());
    // Where it has come to, it is seen at once.
    if (caret->center() != before) caret->startBlinkAnimation();
    // An empty range when nobody types or touches are off, so that the loop below adds no bars and
    // the old ones go.
    const NSRange range = isTyping && isEnabled ? text->selectedRange() : NSRange();
    caret->setHidden(!isTyping || !isEnabled || !range.isEmpty());

    CGPath path;
    // Counted in the units of the text view, like the range it is compared with, not in letters.
    qsizetype start = 0;
    for (const PathBoxLocation& letter : letters) {
        if (range.contains(start) && letter.trueWidth > 0) {
            // Neighbouring bars have to close the gap between them: at a height of 100 a letter 40
            // wide gets a bar of 47, 3.5 more on each side.
            const double width = letter.trueWidth + height * widestGap;
            // Built around the origin, turned there and only then moved; the other way round it
            // would swing about the corner of the ground.
            const auto upright = CGPath::rect({-width / 2, -height / 2, width, height});
            const CGPoint middle = center(letter.frame);
            path.append(upright.applying(CGAffineTransform::rotation(letter.angle)
                                             .concatenating(CGAffineTransform::translation(middle.x, middle.y))));
        }
        start += letter.letter.size();
    }
    selectionLayer->setPath(path);
}

// Touches

void LetterCaret::select(const Position& position) {
    // The affinity keeps isBehind, which the location cannot tell; selected reads it back at the
    // break of a line.
    text->setSelectedRange({placeInText(position), 0},
                           position.isBehind ? UITextView::Affinity::upstream : UITextView::Affinity::downstream);
    update();
}

// While the finger is down the caret follows it upright and the shadow shows where it would land.
// The selection changes only when the press is over.
void LetterCaret::longPressGesture(UILongPressGestureRecognizer& press) {
    const CGPoint finger = press.locationIn(ground.get());
    const Position target = nearest(finger);
    if (hasBegun(press)) caret->stopBlinkAnimation();
    if (!isOver(press)) {
        shadowCaret->setHidden(false);
        place(*shadowCaret, target);
        place(*caret, {finger});
        return;
    }
    shadowCaret->setHidden(true);
    UIView::animate(0.2, [&] { select(target); });
    caret->startBlinkAnimation();
}

// All letters on the way are selected.
void LetterCaret::panGesture(UIPanGestureRecognizer& pan) {
    if (!text->isFirstResponder()) return;
    const CGPoint finger = pan.locationIn(ground.get()), way = pan.translationIn(ground.get());
    // The start is the finger's place less the way it has gone, so no state is kept between calls.
    // The smaller place comes first, so dragging backwards works as well. The braces make minmax
    // return values; with two plain arguments it would return references to temporaries.
    const auto [first, last] = std::minmax({placeInText(nearest(finger - way)), placeInText(nearest(finger))});
    text->setSelectedRange({first, last - first});
    update();
}

// A finger has no right button: where the caret is already, it opens the menu.
void LetterCaret::selectGesture(TextSelectionGesture& gesture) {
    if (!text->becomeFirstResponder()) return;
    // Taken before the gesture is followed, to tell below whether the touch changed anything.
    const NSRange before = text->selectedRange();
    text->follow(gesture, [this](CGPoint point, TextEditor::Unit unit) {
        using enum UITextView::Affinity;
        const CGPoint place = ground->convertFrom(nullptr, point);
        // For words and larger units the letter under the finger counts; for single letters it is
        // the nearest gap, with its side at the break of a line.
        if (unit != TextEditor::Unit::letter) return TextEditor::Position{letterAt(place)};
        const Position target = nearest(place);
        return TextEditor::Position{placeInText(target), target.isBehind ? upstream : downstream};
    });
    if (gesture.state() != UIGestureRecognizer::State::ended || gesture.isMouse()) return;
    // The menu opens if the selection stayed as it was or if something is selected; a touch that
    // only moves the caret opens none.
    if (text->selectedRange() == before || !text->selectedRange().isEmpty())
        text->showEditMenu(*caret, caret->bounds());
}

bool LetterCaret::openMenu(CGPoint point) {
    if (!isEnabled || !text->becomeFirstResponder()) return false;
    const Position target = nearest(point);
    // A place within the selection leaves it, so the menu is for the selected text; elsewhere the
    // caret goes there first. An empty selection contains no place.
    if (!text->selectedRange().contains(placeInText(target))) select(target);
    text->showEditMenu(*caret, caret->bounds());
    return true;
}
