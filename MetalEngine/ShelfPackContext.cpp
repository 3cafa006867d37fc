/*
 * Packs rectangles into rows of fixed height, stacked from y 0 downwards. Adding picks a row and
 * cuts the piece from the left end of its first gap that is wide enough. Removing gives the piece
 * back, joins it with free neighbours and drops empty rows at the bottom. The gaps of a row stay
 * sorted by x, and the joining relies on that.
 */
#include "MetalEngine/ShelfPackContext.h"

#include <algorithm>

namespace {

int side(int wanted) {
    return wanted > 0 ? wanted : 64;
}

} // namespace

ShelfPackContext::ShelfPackContext(int width, int height)
    : width(side(width))
    , height(side(height)) {}

// The lowest one with room, or a new one below the others if that wastes less.
ShelfPackContext::Shelf* ShelfPackContext::bestShelf(int wide, int high) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
        const bool hasRoom = std::ranges::any_of(shelf.gaps, [&](const Gap& gap) { return gap.width >= wide; });
        if (hasRoom && shelf.height >= high && (!best || shelf.height < best->height)) best = &shelf;
    }
    // An exact height wastes nothing. Otherwise a new shelf comes first: for a height of 20, a
    // shelf of 30 is used only when no shelf of 20 fits below.
    if (best && best->height == high) return best;
    const int end = shelves.empty() ? 0 : shelves.back().y + shelves.back().height;
    if (wide > width || end + high > height) return best;
    return &shelves.emplace_back(Shelf{end, high, {{0, width}}});
}

ShelfPackContext::Item ShelfPackContext::add(int wide, int high) {
    const int id = nextItemId++;
    Shelf* shelf = wide > 0 && high > 0 ? bestShelf(wide, high) : nullptr;
    if (!shelf) return {};
    const auto gap = std::ranges::find_if(shelf->gaps, [&](const Gap& each) { return each.width >= wide; });
    const Item item{id, gap->x, shelf->y, wide, high};
    gap->x += wide;
    gap->width -= wide;
    if (gap->width == 0) shelf->gaps.erase(gap);
    items[id] = item;
    return item;
}

void ShelfPackContext::remove(int itemId) {
    const auto found = items.find(itemId);
    if (found == items.end()) return;
    const Item item = found->second;
    items.erase(found);

    // No shelf has a height of zero, so each y belongs to one shelf.
    const auto shelf = std::ranges::find(shelves, item.y, &Shelf::y);
    auto& gaps = shelf->gaps;
    auto next = std::ranges::find_if(gaps, [&](const Gap& gap) { return gap.x > item.x; });
    next = gaps.insert(next, {item.x, item.width});
    // Neighbours become one.
    for (auto right = next + 1; right != gaps.end() && next->x + next->width == right->x; right = next + 1) {
        next->width += right->width;
        gaps.erase(right);
    }
    // In a width of 100, with pieces at 0 to 40 and 40 to 70, removing the first leaves gaps {0,
    // 40} and {70, 30}. Removing the second makes {40, 60} above and {0, 100} here.
    if (next != gaps.begin()) {
        const auto left = next - 1;
        if (left->x + left->width == next->x) {
            left->width += next->width;
            gaps.erase(next);
        }
    }
    // The room of the last shelves is free for others again.
    while (!shelves.empty() && shelves.back().gaps.size() == 1 && shelves.back().gaps.front().width == width)
        shelves.pop_back();
}
