/*
 * Works out crop frames as plain rectangles, with no view and no state of its own. Turning scales
 * the box to fit and then moves it into the room; resizing holds the size between a minimum and
 * what the room leaves, and then places it against the edges that stay.
 */
#include "PhotoEditorKit/cropBoxes.h"

#include "PellamFoundation/Rects.h"

namespace {

constexpr double smallest = 60;

// If the box is larger than the room, the inner max keeps the bounds of clamp in order, and the
// box starts at the room's left or top edge.
CGRect movedInto(const CGRect& room, const CGRect& box) {
    return {std::clamp(box.minX(), room.minX(), std::max(room.maxX() - box.width(), room.minX())),
            std::clamp(box.minY(), room.minY(), std::max(room.maxY() - box.height(), room.minY())), box.width(),
            box.height()};
}

} // namespace

CGRect largestCropBox(const CGRect& room, double ratio) {
    return fittedInto(room, ratio);
}

CGRect turnedCropBox(const CGRect& room, const CGRect& box) {
    // The sides are swapped first: a box of 200 × 400 in a room of 300 × 400 needs 400 across, so
    // it shrinks by 0.75 to 300 × 150.
    const double scale = std::min({room.width() / box.height(), room.height() / box.width(), 1.0});
    // With y pointing down, a box 10 to the right of the middle ends 10 above it.
    const CGPoint middle = center(room), way = center(box) - middle;
    return movedInto(room,
                     centered({0, 0, box.height() * scale, box.width() * scale}, middle + CGPoint{way.y, -way.x}));
}

CGRect resizedCropBox(const CGRect& room, const CGRect& box, const CropOverlayView::Handle& handle, CGPoint way,
                      std::optional<double> ratio) {
    const double left = box.minX() + (handle.movesLeft ? way.x : 0), top = box.minY() + (handle.movesTop ? way.y : 0);
    const double right = box.maxX() + (handle.movesRight ? way.x : 0),
                 bottom = box.maxY() + (handle.movesBottom ? way.y : 0);
    const double roomAcross = handle.movesLeft ? box.maxX() - room.minX() : room.maxX() - box.minX();
    const double roomDown = handle.movesTop ? box.maxY() - room.minY() : room.maxY() - box.minY();
    // The largest wins where a room is smaller than the minimum; std::clamp doesn't allow such
    // bounds.
    const auto held = [](double wanted, double smallest, double largest) {
        return std::min(std::max(wanted, smallest), largest);
    };

    CGSize size;
    if (ratio) {
        // With a ratio the width leads, unless only the top or bottom edge moves. Its minimum
        // keeps both sides at 60 or more: a ratio of 1.5 gives 90 × 60, one of 0.5 gives 60 × 120.
        const bool isByHeight = !handle.movesLeft && !handle.movesRight;
        size.width = held(isByHeight ? (bottom - top) * *ratio : right - left, smallest * std::max(*ratio, 1.0),
                          std::min(roomAcross, roomDown * *ratio));
        size.height = size.width / *ratio;
    } else {
        size = {held(right - left, smallest, roomAcross), held(bottom - top, smallest, roomDown)};
    }
    // Placed by the edges that stay. When only the top or bottom moves under a ratio, the left
    // edge stays and the width changes on the right.
    return {{handle.movesLeft ? box.maxX() - size.width : box.minX(),
             handle.movesTop ? box.maxY() - size.height : box.minY()},
            size};
}
