/*
 * Gives each letter of a text a square cell, and each cell a place on a path or in the lines of a
 * layout manager. The work is done in two steps: `generateGlyphs` fills `letters` and `boxes`,
 * which share their indices, and `layoutIfNeeded` then turns the boxes into `places`, which may be
 * fewer. Each step has a flag of its own, so the boxes can be newer than the places.
 * `boxLocations` and `lineRects` lay out again before they answer, `textBounds` does not.
 */
#include "PathText/PathImageTextLayoutManager.h"

#include "platform/foundation/Text.h"

using namespace Qt::StringLiterals;

namespace {

const QString lineBreak = u"\n"_s;

// Line feed to carriage return follow one another in Unicode; the others are next line, line
// separator and paragraph separator.
bool isLineBreak(QChar letter) {
    const char16_t unit = letter.unicode();
    return (unit >= 0x0A && unit <= 0x0D) || unit == 0x85 || unit == 0x2028 || unit == 0x2029;
}

// A space takes three times the room that other letters get.
double weight(const QString& letter) {
    return letter == u" " ? 3 : 1;
}

double maxX(const std::vector<CGRect>& rects) {
    return rects.empty() ? 0 : rects.back().maxX();
}

// Moves these letters apart until the line is longer by `slack`, and what follows along with them.
void justify(std::vector<CGRect>& rects, const QStringList& letters, qsizetype begin, qsizetype end, double slack) {
    // Each gap grows by the weight of the letter before it. With "a", "b", a space and "c" and a
    // slack of 60 the total is 5, so "b" moves by 12, the space by 24 and "c" by 60. Letters from
    // `end` on move by the whole slack.
    double total = 0, extra = 0;
    for (qsizetype i = begin; i + 1 < end; ++i)
        total += weight(letters[i]);
    for (qsizetype i = begin; i < letters.size(); ++i) {
        rects[std::size_t(i)].origin.x += extra;
        if (i + 1 < end) extra += weight(letters[i]) * slack / total;
    }
}

} // namespace

struct PathImageTextLayoutManager::Line {
    QStringList letters;
    std::vector<CGRect> rects;
    // Without the line break before and the spaces behind them.
    qsizetype begin = 0;
    qsizetype end = 0;
    // The room beside the first letter in its cell.
    double inset = 0;
};

void PathImageTextLayoutManager::setText(const NSAttributedString& text) {
    text_ = text;
    needsGlyphGeneration = true;
}

void PathImageTextLayoutManager::setPath(const std::optional<CGPath>& path) {
    path_ = path;
    needsLayout = true;
}

double PathImageTextLayoutManager::widthOf(const QString& letter) const {
    if (widths) {
        if (const auto found = widths->find(letter); found != widths->end()) return double(found->second);
    }
    return std::trunc(mappingLetterSize);
}

double PathImageTextLayoutManager::liftOf(const QString& letter) const {
    if (!indent) return 0;
    const auto found = indent->find(letter);
    return found == indent->end() ? 0 : double(found->second);
}

void PathImageTextLayoutManager::generateGlyphs() {
    letters.clear();
    boxes.clear();
    if (text_.isEmpty()) return;
    if (path_) {
        addAlongPath();
    } else {
        addInLines();
    }
}

void PathImageTextLayoutManager::addAlongPath() {
    const double unit = letterSize / mappingLetterSize, half = letterSize / 2;
    letters = characters(text_.string());
    double x = 0;
    for (const QString& letter : letters) {
        // A line break keeps its box, so that `boxes` and `letters` stay in step, but takes no
        // width along the path.
        const bool isBreak = letter == lineBreak;
        const double width = isBreak ? 0 : widthOf(letter), lift = isBreak ? 0 : liftOf(letter) * unit;
        // The cell is centred on the middle of the letter: with a `letterSize` of 50 and a mapping
        // size of 200, a letter 120 wide at x = 0 has its middle at 15 and its cell from -10 to
        // 40. Spacing counts for no less than minus half the width, so no middle lies left of the
        // one before, as `tangents` needs it.
        boxes.push_back({.bounds = {x + width * unit / 2 - half, -lift - half, letterSize, letterSize},
                         .baseline = half - lift,
                         .indent = lift});
        // Letters may be pushed into one another, but never past one another.
        x += (width + std::max(letterSpacing, -width / 2)) * unit;
    }
}

PathImageTextLayoutManager::Line PathImageTextLayoutManager::measured(const QStringList& letters) const {
    const double unit = letterSize / mappingLetterSize;
    Line line{.letters = letters, .begin = letters.startsWith(lineBreak) ? 1 : 0, .end = letters.size()};
    while (line.end > line.begin && letters[line.end - 1].trimmed().isEmpty())
        --line.end;

    double x = 0;
    bool isFirst = true;
    for (qsizetype i = 0; i < letters.size(); ++i) {
        if (letters[i] == lineBreak) {
            line.rects.push_back({x, 0, 0, letterSize});
            continue;
        }
        // Spaces behind the last letter keep a rect, so that rects and letters stay in step, but
        // one without width, from which `addInLines` makes a cell without width.
        const double width = i < line.end ? widthOf(letters[i]) : 0;
        // Half of what the cell has over the letter: 40 for a first letter 120 wide in a cell of
        // 200, before scaling.
        if (std::exchange(isFirst, false)) line.inset = (mappingLetterSize - width) / 2 * unit;
        if (x > 0) x += std::max(letterSpacing, -width / 2) * unit;
        line.rects.push_back({x, -liftOf(letters[i]) * unit, width * unit, letterSize});
        x += width * unit;
    }
    return line;
}

void PathImageTextLayoutManager::addInLines() {
    std::vector<Line> lines;
    double right = 0, inset = 0;
    for (const QString& string : lineStrings(*textLayoutManager)) {
        lines.push_back(measured(characters(string)));
        right = std::max(right, maxX(lines.back().rects));
        inset = std::max(inset, lines.back().inset);
    }

    const double half = letterSize / 2, advance = letterSize + lineSpacing * letterSize / mappingLetterSize;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        auto& [string, rects, begin, end, ownInset] = lines[i];
        const double slack = std::abs(right - maxX(rects));
        double x = 0;
        if (alignment != NSTextAlignment::justified) {
            const double part = alignment == NSTextAlignment::left ? 0 : alignment == NSTextAlignment::center ? 0.5 : 1;
            x = inset + part * slack;
        } else if (i + 1 < lines.size() && slack > 0.0001 && end - begin >= 2) {
            // The last line keeps its spacing, as does one with a single letter, which has no gap
            // to widen.
            justify(rects, string, begin, end, slack);
        }
        for (const CGRect& rect : rects) {
            const double cell = rect.width() == 0 ? 0 : letterSize;
            boxes.push_back({.bounds = {rect.midX() + x - half - cell / 2,
                                        rect.midY() + double(i) * advance - letterSize, cell, letterSize},
                             .baseline = half});
        }
        letters += string;
    }
}

void PathImageTextLayoutManager::layoutIfNeeded() {
    if (std::exchange(needsGlyphGeneration, false)) generateGlyphs();
    if (!std::exchange(needsLayout, false)) return;
    if (path_) {
        TangentGenerator along(*path_);
        places = tangents(boxes, along);
    } else {
        places.clear();
        for (const GlyphBoxes& box : boxes)
            places.push_back({.point = {box.bounds.midX(), box.bounds.midY()}});
    }
}

CGRect PathImageTextLayoutManager::textBounds() const {
    CGRect bounds = CGRect::null();
    // The two differ in number when the boxes were made anew without a layout, or the path has no
    // places.
    for (std::size_t i = 0; i < std::min(boxes.size(), places.size()); ++i)
        bounds = bounds.union_(glyphFrame(boxes[i], places[i], 0));
    return bounds.isNull() ? CGRect() : bounds;
}

std::vector<PathBoxLocation> PathImageTextLayoutManager::boxLocations() {
    // `setText` sets only the flag for the glyphs; without this, the loop could pair old places
    // with new letters.
    needsLayout = true;
    layoutIfNeeded();
    std::vector<PathBoxLocation> found;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const auto& [t, point, angle] = places[i];
        const CGSize cell = boxes[i].bounds.size;
        // Along a path the point lies on the path and the indent lifts the cell off it; in lines
        // the lift is already in the bounds and the indent is 0.
        found.push_back({.frame = {{point.x - cell.width / 2, point.y - cell.height / 2 - boxes[i].indent}, cell},
                         .trueWidth = cell.width,
                         .angle = angle,
                         .letter = letters[qsizetype(i)]});
    }
    return found;
}

std::vector<CGRect> PathImageTextLayoutManager::lineRects() {
    const auto all = boxLocations();
    if (all.empty()) return {};
    if (path_) return {textBounds()};
    std::vector<CGRect> rects;
    std::size_t next = 0;
    for (const QString& line : lineStrings(*textLayoutManager)) {
        CGRect rect = CGRect::null();
        // Cells are dealt out by count, so `characterCount` must agree with `characters`:
        // "one\ntwo" takes cells 0 to 2 for its first line and 3 to 6 for the second, break
        // included.
        for (const std::size_t end = next + std::size_t(characterCount(line)); next < std::min(end, all.size()); ++next)
            rect = rect.union_(all[next].frame);
        if (!rect.isNull()) rects.push_back(rect);
    }
    return rects;
}

QStringList lineStrings(const NSLayoutManager& manager) {
    const QString& text = manager.textStorage()->text.string();
    QStringList lines;
    bool hadBreak = false;
    for (const TextLine& fragment : manager.lineFragments()) {
        QString line = text.sliced(fragment.range.location, fragment.range.length);
        const bool hasBreak = !line.isEmpty() && isLineBreak(line.back());
        // A break moves to the front of the next line and becomes a plain "\n" whatever it was:
        // "one\r\ntwo\n" gives "one", "\ntwo" and "\n". A line that was only wrapped passes none
        // on.
        if (hasBreak) line.chop(line.endsWith(u"\r\n") ? 2 : 1);
        lines.push_back(std::exchange(hadBreak, hasBreak) ? lineBreak + line : line);
    }
    if (hadBreak) lines.push_back(lineBreak);
    return lines;
}

std::vector<CGRect> usedLineRects(const NSLayoutManager& manager) {
    std::vector<CGRect> rects;
    for (const TextLine& line : manager.lineFragments()) {
        if (line.usedRect.width() > 0 && line.usedRect.height() > 0) rects.push_back(line.usedRect);
    }
    return rects;
}
