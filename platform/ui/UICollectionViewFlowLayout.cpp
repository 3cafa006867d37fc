/*
 * Breaks items into lines across the direction of scrolling and stacks the lines, headers and
 * footers along it. prepare measures everything once, moving `length` forward from section to
 * section; the lookups by rectangle and by item only read the lines, ends and sizes it left, so it
 * must run first. Sums are done along and across the scrolling, and rect turns them into x and y,
 * so the same code serves both directions. Lines are stored in ascending order, which the binary
 * searches depend on.
 */
#include "platform/ui/UICollectionViewFlowLayout.h"

#include "platform/ui/UICollectionView.h"

#include <algorithm>
#include <cmath>

namespace {

// Three columns of a third each fit, whatever the last digit says.
constexpr double tolerance = 0.01;

} // namespace

void UICollectionViewFlowLayout::prepare() {
    lines.clear();
    ends.clear();
    sizes.clear();
    length = 0;
    UICollectionView* const view = collectionView();
    if (!view) return;
    const bool isVertical = direction == ScrollDirection::vertical;
    const CGSize inner = view->bounds().size;
    const UIEdgeInsets outer = view->adjustedContentInset();
    // The room across the scrolling once the insets are off, never below zero: 390 wide with 20 on
    // both sides leaves 350.
    room = std::max(isVertical ? inner.width - outer.left - outer.right : inner.height - outer.top - outer.bottom, 0.0);

    const auto asked = view->collectionDelegate();
    for (int section = 0; section < view->numberOfSections(); ++section) {
        addEnd(ListElement::Kind::header, section, asked ? asked->sizeForHeader(*view, *this, section) : headerSize);
        // Sizes are kept by place, but the delegate is asked about the item that itemAtPlace finds
        // there. The entry must exist before addLines, which works on the last one.
        auto& own = sizes.emplace_back(std::size_t(view->numberOfPlaces(section)), size);
        for (std::size_t item = 0; asked && item < own.size(); ++item)
            own[item] = asked->sizeForItem(*view, *this, view->itemAtPlace(IndexPath(int(item), section)));
        addLines(section, asked ? asked->insetForSection(*view, *this, section) : insets,
                 asked ? asked->minimumInteritemSpacing(*view, *this, section) : itemSpacing,
                 asked ? asked->minimumLineSpacing(*view, *this, section) : lineSpacing);
        addEnd(ListElement::Kind::footer, section, asked ? asked->sizeForFooter(*view, *this, section) : footerSize);
    }
}

void UICollectionViewFlowLayout::addEnd(ListElement::Kind kind, int section, CGSize own) {
    // A header or footer without length gets no entry, so it is never answered as an element.
    if (along(own) > 0) ends.push_back({kind, section, length, along(own)});
    length += along(own);
}

void UICollectionViewFlowLayout::addLines(int section, const UIEdgeInsets& around, double between, double apart) {
    const bool isVertical = direction == ScrollDirection::vertical;
    const double before = isVertical ? around.left : around.top, after = isVertical ? around.right : around.bottom;
    const double whole = room - before - after;
    const auto& own = sizes.back();
    const std::size_t firstLine = lines.size();
    // In an empty section all_of never calls its test, so front() is not touched, and only the
    // insets add to the length.
    const bool isUniform =
        std::all_of(own.begin(), own.end(), [&](CGSize each) { return across(each) == across(own.front()); });
    length += isVertical ? around.top : around.left;
    for (std::size_t first = 0; first < own.size();) {
        Line line{IndexPath(int(first), section), 0, length, 0, 0, between};
        // Starts one gap below zero, because each item adds a gap before itself and the first has
        // none.
        double used = -between;
        std::size_t next = first;
        // The first item is taken even if it is too wide, so a line is never empty and the loop
        // moves on. In 320 points, items of 50 with 10 between use 50, 110, 170, 230, 290; a sixth
        // would need 350, so five fit.
        while (next < own.size() && (next == first || used + between + across(own[next]) <= whole + tolerance)) {
            used += between + across(own[next]);
            line.thickness = std::max(line.thickness, along(own[next]));
            ++next;
        }
        line.count = int(next - first);
        int places = line.count;
        const bool isLast = next == own.size();
        if (isLast && isUniform) {
            // As many as would stand in a full line.
            while (used + between + across(own[first]) <= whole + tolerance && across(own[first]) + between > 0) {
                // Two such items at the end use 110; counting on to five places makes it 290, so
                // their gap equals that of the full lines. Without the test for a width above zero
                // this would never end.
                used += between + across(own[first]);
                ++places;
            }
        }
        const double left = std::max(whole - used, 0.0);
        // Mixed widths cannot stand in columns, so the last line takes the gap above it unless
        // that is more than fills the line. As the only line of its section it keeps the minimum.
        if (isLast && !isUniform) {
            if (lines.size() > firstLine)
                line.gap = std::min(lines.back().gap, between + left / std::max(places - 1, 1));
        } else if (places > 1) {
            // Five places that leave 30 over get 10 + 30 / 4 = 17.5.
            line.gap = between + left / (places - 1);
        } else {
            // A lone item has no gap to widen, so it is centred: 200 in 320 starts at 60.
            line.lead = left / 2;
        }
        line.lead += before;
        lines.push_back(line);
        length += line.thickness + (isLast ? 0 : apart);
        first = next;
    }
    length += isVertical ? around.bottom : around.right;
}

CGSize UICollectionViewFlowLayout::collectionViewContentSize() const {
    return direction == ScrollDirection::vertical ? CGSize{room, length} : CGSize{length, room};
}

CGRect UICollectionViewFlowLayout::rect(double along, double across, CGSize size) const {
    return direction == ScrollDirection::vertical ? CGRect({across, along}, size) : CGRect({along, across}, size);
}

void UICollectionViewFlowLayout::append(const Line& line, std::vector<UICollectionViewLayoutAttributes>& to) const {
    double place = line.lead;
    for (int item = line.first.item; item < line.first.item + line.count; ++item) {
        const CGSize own = sizes[std::size_t(line.first.section)][std::size_t(item)];
        // An item thinner than its line is centred in it: 30 in a line of 50 starts 10 further on.
        to.push_back(
            {IndexPath(item, line.first.section), rect(line.begin + (line.thickness - along(own)) / 2, place, own)});
        place += across(own) + line.gap;
    }
}

std::vector<UICollectionViewLayoutAttributes>
UICollectionViewFlowLayout::layoutAttributesForElements(const CGRect& wanted) {
    const bool isVertical = direction == ScrollDirection::vertical;
    const double begin = isVertical ? wanted.minY() : wanted.minX(), end = isVertical ? wanted.maxY() : wanted.maxX();
    std::vector<UICollectionViewLayoutAttributes> found;
    for (const SectionEnd& each : ends) {
        if (each.begin < end && each.begin + each.length > begin)
            found.push_back({IndexPath(0, each.section),
                             rect(each.begin, 0, isVertical ? CGSize{room, each.length} : CGSize{each.length, room}),
                             each.kind});
    }
    // Skips the lines that end before the rectangle, then goes on until one begins behind it. This
    // needs line ends that never go back.
    for (auto line =
             std::partition_point(lines.begin(), lines.end(), [&](const Line& each) { return each.end() <= begin; });
         line != lines.end() && line->begin < end; ++line)
        append(*line, found);
    return found;
}

UICollectionViewLayoutAttributes UICollectionViewFlowLayout::layoutAttributesForItem(IndexPath item) {
    // Finds the first line that starts after the item; the one before it is the only one that can
    // hold it. With lines from 0, 5 and 10, item 7 is the third of the second line. An item that
    // is in no line gets an empty frame.
    const auto after = std::upper_bound(lines.begin(), lines.end(), item,
                                        [](IndexPath each, const Line& line) { return each < line.first; });
    if (after == lines.begin()) return {item, {}};
    std::vector<UICollectionViewLayoutAttributes> line;
    append(*std::prev(after), line);
    const auto place = std::size_t(item.item - std::prev(after)->first.item);
    return place < line.size() && std::prev(after)->first.section == item.section
               ? line[place]
               : UICollectionViewLayoutAttributes{item, {}};
}

// Line breaks depend only on the size across the scrolling, so a vertical layout stays as it is
// when just the height changes.
bool UICollectionViewFlowLayout::shouldInvalidateLayout(CGSize before, CGSize now) const {
    return across(before) != across(now);
}
