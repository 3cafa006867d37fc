/*
 * Breaks text into lines and answers from them what is drawn, where carets stand and what a
 * selection covers. The constructor has a Typesetter make the lines, again with a lower limit if
 * they are too high. Drawing hands the runs of each line to a TextPainter and adds the caller's
 * point only then. Questions about carets and selections go through boxes, which splits glyph
 * clusters into letters from left to right, and carets makes of these a map from text index to x.
 */
#include "platform/graphics/TextLayout.h"

#include "platform/foundation/Text.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextPainter.h"
#include "platform/graphics/Typesetter.h"

#include <QBrush>

namespace {

// Multiplies what is measured in points. The line height multiple stays, as it follows the font by
// itself.
NSAttributedString scaled(const NSAttributedString& text, double factor) {
    NSAttributedString result = text;
    const auto scale = [&](std::optional<double>& measure) {
        if (measure) *measure *= factor;
    };
    for (const auto& run : text.runs()) {
        TextAttributes look = *run.attributes;
        // The fallback size has to be written out, or text without a font would stay at 12 points
        // while the rest shrinks.
        const UIFont font = look.font.value_or(UIFont::system(12));
        look.font = font.withSize(font.pointSize() * factor);
        scale(look.kern);
        scale(look.baselineOffset);
        scale(look.strokeWidth);
        if (look.paragraphStyle) {
            look.paragraphStyle->lineSpacing *= factor;
            look.paragraphStyle->paragraphSpacing *= factor;
        }
        if (look.shadow) {
            look.shadow->offset = look.shadow->offset * factor;
            look.shadow->blurRadius *= factor;
        }
        if (look.attachment) {
            const CGRect& bounds = look.attachment->bounds;
            look.attachment->bounds = {bounds.origin * factor, bounds.size * factor};
        }
        result.addAttributes(look, run.range);
    }
    return result;
}

CGPoint baseline(const TextLine& line, const CTRun& run) {
    // y grows downwards, so an upward offset is subtracted.
    return line.origin - CGPoint{0, run.attributes->baselineOffset.value_or(0)};
}

// A letter in its place on the line.
struct Box {
    NSRange letter;
    double left;
    double right;
    bool isRightToLeft;

    // The end of a letter is its right edge when it runs left to right, and its left edge
    // otherwise.
    double edge(bool isEnd) const { return isEnd == isRightToLeft ? left : right; }
};

// What belongs to the letter before it, such as a joiner, may have a glyph of its own, but no caret stands between.
std::vector<Box> wholeLetters(const std::vector<Box>& parts, const TextLine& line, const QString& text) {
    const std::vector<TextEnd> ends = textEnds(text.sliced(line.range.location, line.range.length), TextPart::letter);
    const auto letter = [&](const Box& box) {
        // Finds the first letter end behind the box's start, counted from the line's start. With
        // ends at 2 and 3, boxes at 0 and 1 both find 2 and so are one letter.
        return std::ranges::upper_bound(ends, box.letter.location - line.range.location, {}, &TextEnd::index);
    };
    std::vector<Box> found;
    for (const Box& box : parts) {
        if (found.empty() || letter(found.back()) != letter(box)) {
            found.push_back(box);
            continue;
        }
        Box& whole = found.back();
        const qsizetype start = std::min(whole.letter.location, box.letter.location);
        whole.letter = {start, std::max(whole.letter.end(), box.letter.end()) - start};
        // Boxes come from left to right, so the left edge is already right and only this one
        // moves.
        whole.right = box.right;
    }
    return found;
}

// From left to right. Letters that share a glyph share its width.
std::vector<Box> boxes(const TextLine& line, const QString& text) {
    std::vector<Box> found;
    for (const CTRun& run : line.runs) {
        for (const CTRun::Cluster& cluster : run.clusters()) {
            const QStringList letters = characters(text.sliced(cluster.letters.location, cluster.letters.length));
            const double width = cluster.width / double(std::max<qsizetype>(letters.size(), 1));
            double left = line.origin.x + run.x + cluster.x;
            // Boxes go rightwards, but the index of a right-to-left run goes down. A cluster of
            // two one-unit letters at 4, 12 wide, gives letter 5 in the left 6 and letter 4 in the
            // right 6.
            qsizetype index = run.isRightToLeft ? cluster.letters.end() : cluster.letters.location;
            for (qsizetype i = 0; i < letters.size(); ++i) {
                const qsizetype length = letters[run.isRightToLeft ? letters.size() - 1 - i : i].size();
                if (run.isRightToLeft) index -= length;
                found.push_back({{index, length}, left, left + width, run.isRightToLeft});
                if (!run.isRightToLeft) index += length;
                left += width;
            }
        }
    }
    return wholeLetters(found, line, text);
}

// Where the caret stands before each letter and at the end. Between letters that run in different ways, it stands with
// the one that follows.
std::map<qsizetype, double> carets(const TextLine& line, const QString& text) {
    std::map<qsizetype, double> found;
    const std::vector<Box> letters = boxes(line, text);
    for (const Box& box : letters)
        found[box.letter.end()] = box.edge(true);
    // Must come after the ends, so that a letter's start replaces the end of the one before. If
    // letter 0 runs rightwards from 0 to 10 and letter 1 leftwards between 10 and 18, index 1 gets
    // 10 first and then 18.
    for (const Box& box : letters)
        found[box.letter.location] = box.edge(false);
    if (found.empty()) found[line.range.location] = line.usedRect.minX();
    return found;
}

} // namespace

TextLayout::TextLayout(const NSAttributedString& text, const Options& options)
    : text_(text) {
    int maximumLines = options.maximumLines;
    // If 3 of 5 lines fit, the text is set again with a limit of 3, so that the Typesetter can end
    // the last one as the line break mode asks.
    for (bool isComplete = false; !isComplete;) {
        Typesetter typesetter(text_, options, maximumLines);
        typesetter.run();
        // The slack absorbs rounding. An unlimited height overflows to infinity here, and every
        // line fits.
        const double room = options.height * (1 + 1e-6) + 1e-6;
        const auto fits = [&](const TextLine& line) { return line.rect.maxY() <= room; };
        const int fitting = std::max(int(std::ranges::count_if(typesetter.lines, fits)), 1);
        // Compared before the limit is replaced and the lines are moved away. The second case ends
        // the loop when the single line that must stay is itself too high.
        isComplete = fitting == int(typesetter.lines.size()) || fitting == maximumLines;
        maximumLines = fitting;
        all = std::move(typesetter.lines);
        hasEmptyEnd = typesetter.hasEmptyEnd;
        isTruncated_ = typesetter.isTruncated;
    }
    CGRect used = CGRect::null();
    for (const TextLine& line : all)
        used = used.union_(line.usedRect);
    if (!text.isEmpty()) this->used = used;
}

// Halves the range between a scale that fits and one that does not; best is the layout at low.
// From 0.5 to 1 that takes at most 8 steps. If even the minimum is truncated, that layout is
// returned.
TextLayout TextLayout::shrunkToFit(const NSAttributedString& text, const Options& options, double minimumScale) {
    TextLayout whole(text, options);
    if (!whole.isTruncated() || minimumScale >= 1) return whole;
    double low = minimumScale, high = 1;
    TextLayout best(scaled(text, low), options);
    while (!best.isTruncated() && high - low > 0.002) {
        const double middle = (low + high) / 2;
        // Scales the original text each time, so that rounding does not add up.
        TextLayout next(scaled(text, middle), options);
        if (next.isTruncated()) {
            high = middle;
        } else {
            low = middle;
            best = std::move(next);
        }
    }
    return best;
}

TextLayout TextLayout::line(std::size_t index) const {
    TextLayout alone;
    // The whole text is kept because the line's ranges count from its start.
    alone.text_ = text_;
    alone.all = {all[index]};
    alone.used = all[index].usedRect;
    return alone;
}

void TextLayout::draw(CGContext& context, CGPoint at) const {
    const CGRect ink = inkBounds();
    if (ink.isNull()) return;
    context.paint(ink.offsetBy(at.x, at.y), [&](QPainter& painter) {
        TextPainter letters(painter, [&](const UIColor& color) { return context.brush(color); });
        paint(letters, at);
    });
}

CGRect TextLayout::inkBounds() const {
    CGRect ink = CGRect::null();
    for (const TextLine& line : all) {
        for (const CTRun& run : line.runs)
            ink = ink.union_(TextPainter::bounds(run, baseline(line, run)));
    }
    return ink;
}

void TextLayout::paint(TextPainter& painter, CGPoint at) const {
    const auto eachRun = [&](auto draw) {
        for (const TextLine& line : all) {
            for (const CTRun& run : line.runs)
                (painter.*draw)(run, baseline(line, run) + at);
        }
    };
    // Each pass covers the whole text before the next begins, so the background of one run can't
    // hide letters of another.
    eachRun(&TextPainter::drawBackground);
    eachRun(&TextPainter::drawLetters);
    eachRun(&TextPainter::drawLines);
}

CGRect TextLayout::caretRect(Position position) const {
    const qsizetype index = std::clamp<qsizetype>(position.index, 0, text_.length());
    // A line's end belongs to the next line; only the end of the text finds none and takes the
    // last.
    auto line = std::ranges::find_if(all, [&](const TextLine& each) { return index < each.range.end(); });
    if (line == all.end()) --line;
    const bool isAtStart = line != all.begin() && line->range.location == index;
    // With a wrapped line from 0 to 6, index 6 has found the second line, and upstream goes back
    // to the first.
    if (position.affinity == Affinity::upstream && isAtStart && std::prev(line)->isWrapped) --line;

    const auto places = carets(*line, text_.string());
    // Takes the last caret at or before the index, so an index inside a letter goes to its start.
    // The maximum keeps prev from stepping before the first caret.
    const auto place = std::prev(places.upper_bound(std::max(index, places.begin()->first)));
    // Spaces may hang over the end of the line; the caret stays with the text.
    return {std::clamp(place->second, line->rect.minX(), line->rect.maxX()), line->usedRect.minY(), 0,
            line->usedRect.height()};
}

TextLayout::Position TextLayout::position(CGPoint nearest) const {
    // A point above the text gets the first line, one below it the last.
    auto line = std::ranges::find_if(all, [&](const TextLine& each) { return nearest.y < each.rect.maxY(); });
    if (line == all.end()) --line;

    const auto places = carets(*line, text_.string());
    const auto farness = [&](const auto& place) { return std::abs(place.second - nearest.x); };
    Position found{.index = std::ranges::min_element(places, {}, farness)->first};
    // Without this, caretRect would put the caret at the start of the next line.
    if (line->isWrapped && found.index == line->range.end()) found.affinity = Affinity::upstream;
    return found;
}

// Joins neighbouring selected letters into one rectangle. Where directions mix, the letters of a
// range may stand apart, so one line can give several. A letter counts when its start lies in the
// range.
std::vector<CGRect> TextLayout::rects(NSRange range) const {
    std::vector<CGRect> found;
    for (const TextLine& line : all) {
        CGRect part = CGRect::null();
        const auto finish = [&] {
            if (!part.isNull()) found.push_back(part);
            part = CGRect::null();
        };
        for (const Box& box : boxes(line, text_.string())) {
            if (!range.contains(box.letter.location)) {
                finish();
                continue;
            }
            part = part.union_({box.left, line.usedRect.minY(), box.right - box.left, line.usedRect.height()});
        }
        finish();
    }
    return found;
}
