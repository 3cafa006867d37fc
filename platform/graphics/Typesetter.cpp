/*
 * Cuts a text at its line breaks into paragraphs, cuts these into lines that fit the width, and
 * stacks the lines from top to bottom. For each paragraph, lineEnd finds where a line stops and
 * addLine gives it a height, an alignment and a baseline. When the last allowed line cannot hold
 * the rest, truncated() may shorten it. Each line's place depends on the one before, so lines must
 * be added in order. Nothing is reset at the start, so an object serves for one run().
 */
#include "platform/graphics/Typesetter.h"

using namespace Qt::StringLiterals;

namespace {

// Line feed, vertical tab, form feed and carriage return, then next line, line separator and
// paragraph separator.
bool isLineBreak(QChar letter) {
    const char16_t unit = letter.unicode();
    return (unit >= 0x0A && unit <= 0x0D) || unit == 0x85 || unit == 0x2028 || unit == 0x2029;
}

// Relies on the runs standing from left to right, so that the last one ends the line.
double widthOf(const std::vector<CTRun>& runs) {
    return runs.empty() ? 0 : runs.back().x + runs.back().width;
}

void append(std::vector<CTRun>& line, std::vector<CTRun> more) {
    // Taken before the loop, because the line grows inside it while all new runs move by the same
    // distance.
    const double start = widthOf(line);
    for (CTRun& run : more) {
        run.x += start;
        line.push_back(std::move(run));
    }
}

// Widens the spaces among these letters evenly until the line is longer by `slack`.
bool stretch(std::vector<CTRun>& runs, const QString& text, NSRange letters, double slack) {
    const auto isGap = [&](const CTRun::Glyph& glyph) {
        return letters.contains(glyph.index) && text[glyph.index] == u' ';
    };
    qsizetype gaps = 0;
    for (const CTRun& run : runs)
        gaps += std::ranges::count_if(run.glyphs, isGap);
    // Nothing has been changed yet, so the caller can go on with the line as it is.
    if (gaps == 0) return false;

    // `moved` is all the width added so far. A run shifts by what was added before it, and its
    // glyphs, which count from the run's start, only by what was added inside it. With a slack of
    // 6 and 3 gaps, a run behind the first gap moves by 2, and its letters behind the second gap
    // by 2 more.
    double moved = 0;
    for (CTRun& run : runs) {
        const double before = moved;
        for (CTRun::Glyph& glyph : run.glyphs) {
            glyph.x += moved - before;
            if (!isGap(glyph)) continue;
            glyph.width += slack / double(gaps);
            moved += slack / double(gaps);
        }
        run.x += before;
        run.width += moved - before;
    }
    return true;
}

} // namespace

void Typesetter::run() {
    const QString& string = text.string();
    for (qsizetype start = 0, next = 0; start < string.size() && !isTruncated; start = next) {
        const qsizetype end = std::find_if(string.begin() + start, string.end(), isLineBreak) - string.begin();
        // "\r\n" is one break: in "ab\r\ncd" the first paragraph ends at 2 and the next starts at
        // 4. The minimum is for a last paragraph without a break, where end + 1 would pass the
        // text.
        next = std::min(end + (QStringView(string).sliced(end).startsWith(u"\r\n") ? 2 : 1), string.size());
        addParagraph(Paragraph(text, {start, end - start}), {start, next - start});
        if (maximumLines > 0 && int(lines.size()) == maximumLines) return;
    }
    // Behind a final break stands one more line without letters: "a\n" gets a second line with an
    // empty range at 2. An empty text gets its only line here.
    if (!isTruncated && (string.isEmpty() || isLineBreak(string.back()))) {
        hasEmptyEnd = true;
        addLine(Paragraph(text, {string.size(), 0}), {.runs = {}, .range = {string.size(), 0}});
    }
}

void Typesetter::addParagraph(const Paragraph& paragraph, NSRange range) {
    const auto& letters = paragraph.letters();
    const bool hasMore = range.end() < text.length();
    std::size_t begin = 0;
    // The body runs at least once, so that an empty paragraph still takes up a line.
    do {
        const std::size_t end = lineEnd(letters, begin);
        const bool isWrapped = end < letters.size();
        const qsizetype start = letters.empty() ? range.location : letters[begin].index;
        // With a maximum of 0 this is never true, so the number of lines has no limit.
        const bool isLastLine = int(lines.size()) + 1 == maximumLines;
        isTruncated = isLastLine && (isWrapped || hasMore);
        // The two wrapping modes break the last line like any other; the remaining modes handle
        // all that is left of the paragraph as one line.
        if (isTruncated && options.lineBreakMode != NSLineBreakMode::byWordWrapping &&
            options.lineBreakMode != NSLineBreakMode::byCharWrapping) {
            const NSRange rest{start, range.end() - start};
            addLine(paragraph, {.runs = truncated(paragraph, rest, hasMore), .range = rest});
            return;
        }

        // The last line of a paragraph also takes in the line break.
        const NSRange letterRange{start, (isWrapped ? letters[end].index : range.end()) - start};
        Line line{.runs = paragraph.runs(letterRange), .range = letterRange, .isWrapped = isWrapped};
        std::size_t visible = end;
        for (; visible > begin && letters[visible - 1].isSpace; --visible)
            line.hanging += letters[visible - 1].width;
        line.visible = {start, visible < letters.size() ? letters[visible].index - start : letterRange.length};
        // At the end of a paragraph, spaces count as long as they fit, and only the excess hangs:
        // runs of 108 in a width of 100, with 12 of spaces at the end, leave 8 hanging.
        if (!isWrapped) line.hanging = std::clamp(widthOf(line.runs) - options.width, 0.0, line.hanging);
        addLine(paragraph, std::move(line));
        begin = isLastLine ? letters.size() : end;
    } while (begin < letters.size());
}

// Spaces never begin a line: they hang over its end.
std::size_t Typesetter::lineEnd(const std::vector<Paragraph::Letter>& letters, std::size_t begin) const {
    // A text gets the room that was measured for it, whatever the last digits became on the way.
    const double room = options.width * (1 + 1e-6) + 1e-6;
    // As long as this equals `begin`, the line has no place to break yet.
    std::size_t lastChance = begin;
    double width = 0;
    const bool breaksWords = options.lineBreakMode == NSLineBreakMode::byCharWrapping;
    for (std::size_t i = begin; i < letters.size(); ++i) {
        if (letters[i].mayStartLine || breaksWords) lastChance = i;
        width += letters[i].width;
        // A word wider than the line breaks before the letter that does not fit: with letters of 4
        // in a room of 10, the third starts the next line. A single letter that is too wide still
        // gets a line, so the result lies behind `begin` and addParagraph moves on.
        if (width > room && !letters[i].isSpace) return lastChance > begin ? lastChance : std::max(i, begin + 1);
    }
    return letters.size();
}

// The letters with "…" in place of those that have no room.
std::vector<CTRun> Typesetter::truncated(const Paragraph& paragraph, NSRange rest, bool hasMore) const {
    if (options.lineBreakMode == NSLineBreakMode::byClipping || rest.isEmpty()) return paragraph.runs(rest);
    // The dots are laid out as a text of their own, where their index is 0. They are then made to
    // stand for the hidden letters, so that their indices fit the whole text.
    const auto dots = [&](NSRange hidden, qsizetype lookOf) {
        auto runs = Paragraph(NSAttributedString(u"…"_s, text.attributes(lookOf)), {0, 1}).runs({0, 1});
        for (CTRun& run : runs) {
            run.range = hidden;
            for (CTRun::Glyph& glyph : run.glyphs)
                glyph.index = hidden.location;
        }
        return runs;
    };

    const auto& letters = paragraph.letters();
    // With more text behind this paragraph, its end is not the end of the text, so letters are
    // then kept from the start only.
    const bool fromBothEnds = options.lineBreakMode == NSLineBreakMode::byTruncatingMiddle && !hasMore;
    auto head = std::ranges::lower_bound(letters, rest.location, {}, &Paragraph::Letter::index), tail = letters.end();
    double room = options.width - widthOf(dots(rest, rest.location)), headWidth = 0, tailWidth = 0;
    while (head != tail) {
        // From both ends, the side that is narrower so far gets the next letter, and the head wins
        // a tie. With letters of 10 and a room of 35, the head gets two and the tail one.
        const bool isHead = !fromBothEnds || headWidth <= tailWidth;
        const double width = isHead ? head->width : std::prev(tail)->width;
        if (width > room) break;
        room -= width;
        (isHead ? headWidth : tailWidth) += width;
        isHead ? void(++head) : void(--tail);
    }
    const auto indexOf = [&](auto letter) { return letter == letters.end() ? rest.end() : letter->index; };
    const NSRange hidden{indexOf(head), indexOf(tail) - indexOf(head)};
    // No space before the dots.
    qsizetype headEnd = hidden.location;
    for (; head != letters.begin() && std::prev(head)->isSpace && headEnd > rest.location; --head)
        headEnd = std::prev(head)->index;

    std::vector<CTRun> parts[] = {paragraph.runs({rest.location, headEnd - rest.location}),
                                  dots(hidden, std::max(headEnd - 1, rest.location)),
                                  paragraph.runs({hidden.end(), rest.end() - hidden.end()})};
    // Parts are joined from left to right, so in a right-to-left paragraph the start of the text
    // has to come last.
    if (paragraph.isRightToLeft()) std::swap(parts[0], parts[2]);
    std::vector<CTRun> line;
    for (auto& part : parts)
        append(line, std::move(part));
    return line;
}

void Typesetter::addLine(const Paragraph& paragraph, Line line) {
    const TextAttributes& look = text.isEmpty() ? options.typingAttributes : text.attributes(line.range.location);
    const NSParagraphStyle style = look.paragraphStyle.value_or(NSParagraphStyle());

    double ascent = 0, descent = 0;
    for (const CTRun& run : line.runs) {
        // A raised run reaches higher and less deep: an ascent of 10 and a descent of 3 with a
        // lift of 4 count as 14 and -1, and the 0 from the start wins over the -1.
        const double lift = run.attributes->baselineOffset.value_or(0);
        ascent = std::max(ascent, run.ascent + lift);
        descent = std::max(descent, run.descent - lift);
    }
    if (line.runs.empty()) {
        const UIFont font = look.font.value_or(UIFont::system(12));
        ascent = font.ascent();
        descent = font.descent();
    }
    const bool hasMultiple = style.lineHeightMultiple > 0 && std::isfinite(style.lineHeightMultiple);
    // Additional height goes above the letters, because the baseline is set from the bottom: an
    // ascent of 9 and a descent of 3 at a multiple of 1.5 give a height of 18 and a baseline 15
    // below the top.
    const double height = (ascent + descent) * (hasMultiple ? style.lineHeightMultiple : 1);
    const double gap = style.lineSpacing + (startsParagraph ? style.paragraphSpacing : 0);
    const double top = lines.empty() ? 0 : lines.back().rect.maxY() + gap;
    // Read by the next call: a line after an unwrapped one begins a paragraph and gets the
    // paragraph spacing.
    startsParagraph = !line.isWrapped;

    // Where the room has no end, nothing can stand in its middle.
    double width = widthOf(line.runs) - line.hanging;
    const double room = options.width < 1e7 ? options.width : width;
    const NSTextAlignment alignment = style.alignment;
    // The last line of a paragraph is not wrapped and keeps its natural width. If no space can be
    // widened, `width` stays too.
    if (alignment == NSTextAlignment::justified && line.isWrapped &&
        stretch(line.runs, text.string(), line.visible, room - width)) {
        width = room;
    }
    const bool isNatural = alignment == NSTextAlignment::natural || alignment == NSTextAlignment::justified;
    const bool isRight = isNatural ? paragraph.isRightToLeft() : alignment == NSTextAlignment::right;
    double x = isRight ? room - width : alignment == NSTextAlignment::center ? (room - width) / 2 : 0;
    // What is too long shows its beginning.
    if (!paragraph.isRightToLeft()) x = std::max(x, 0.0);

    // In right-to-left lines the hanging spaces lie to the left of the letters, so the runs start
    // that much before `x`.
    lines.push_back({.rect = {0, top, room, height},
                     .usedRect = {x, top, width, height},
                     .range = line.range,
                     .origin = {paragraph.isRightToLeft() ? x - line.hanging : x, top + height - descent},
                     .isWrapped = line.isWrapped,
                     .runs = std::move(line.runs)});
}
