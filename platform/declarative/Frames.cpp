/*
 * Measures and places a view together with what a modifier puts around it. Each layout turns the
 * proposal of its parent into the one for its content, and does so alike when measuring and when
 * placing, so that the content is placed by the size it was measured with. A measure missing from
 * a proposal leaves the choice to the content. AttachedLayout is the one that looks beyond its
 * first item.
 */
#include "platform/declarative/Frames.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();

// The lower limit is applied last and wins where the two contradict each other: 50 between 80 and
// 60 gives 80. Without a lower limit nothing falls below 0.
double clamped(double value, std::optional<double> least, std::optional<double> most) {
    return std::max(least.value_or(0), std::min(value, most.value_or(infinity)));
}

std::optional<double> offered(std::optional<double> room, std::optional<double> least, std::optional<double> most) {
    // A fixed measure is offered even where the parent leaves the choice.
    if (!room) return least && least == most ? least : std::nullopt;
    // With a room of 300 and at most 200, the content is offered 200; with a room of 100 and at
    // least 150, it is offered 150 and may reach beyond the room.
    return clamped(*room, least, most);
}

// An upper limit makes the frame grow into its room; without one it keeps to the content. For
// content of 50 in a room of 300, at most 200 gives 200, an infinite limit gives 300 and none
// gives 50.
double chosen(double content, std::optional<double> room, std::optional<double> least, std::optional<double> most) {
    if (most && room) content = std::max(content, clamped(*room, least, most));
    return clamped(content, least, most);
}

} // namespace

Proposal FrameLayout::within(const Proposal& proposal) const {
    return {offered(proposal.width, limits.minWidth, limits.maxWidth),
            offered(proposal.height, limits.minHeight, limits.maxHeight)};
}

CGSize FrameLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    const CGSize content = items.front()->size(within(proposal));
    return {chosen(content.width, proposal.width, limits.minWidth, limits.maxWidth),
            chosen(content.height, proposal.height, limits.minHeight, limits.maxHeight)};
}

// The alignment shares out the free space: content of 50 in 200 at 0.5 starts at 75. Content of
// 300 would start at -50 and hang over equally on both sides.
void FrameLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    const CGSize content = items.front()->size(within(proposal));
    items.front()->place(bounds.origin + CGPoint{(bounds.width() - content.width) * alignment.x,
                                                 (bounds.height() - content.height) * alignment.y},
                         within(proposal));
}

// There are no bounds here, so the free height comes from the frame's own size. With a frame of
// 60, content of 20 and an alignment of 0.5, the content's baseline moves down by 20.
double FrameLayout::firstBaseline(const Proposal& proposal, LayoutItems items) const {
    const double free = sizeThatFits(proposal, items).height - items.front()->size(within(proposal)).height;
    return free * alignment.y + items.front()->firstBaseline(within(proposal));
}

// Never offers less than nothing: 30 less 16 on either side is 0. An open measure stays open.
Proposal PaddingLayout::within(const Proposal& proposal) const {
    const auto less = [](std::optional<double> room, double taken) {
        return room ? std::optional(std::max(0.0, *room - taken)) : std::nullopt;
    };
    return {less(proposal.width, insets.left + insets.right), less(proposal.height, insets.top + insets.bottom)};
}

CGSize PaddingLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    const CGSize content = items.front()->size(within(proposal));
    // Negative insets may take away more than the content has.
    return {std::max(0.0, content.width + insets.left + insets.right),
            std::max(0.0, content.height + insets.top + insets.bottom)};
}

void PaddingLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    items.front()->place(bounds.origin + CGPoint{insets.left, insets.top}, within(proposal));
}

double PaddingLayout::firstBaseline(const Proposal& proposal, LayoutItems items) const {
    return insets.top + items.front()->firstBaseline(within(proposal));
}

Proposal FixedSizeLayout::freed(const Proposal& proposal) const {
    return {width ? std::nullopt : proposal.width, height ? std::nullopt : proposal.height};
}

CGSize FixedSizeLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    return items.front()->size(freed(proposal));
}

void FixedSizeLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    items.front()->place(bounds.origin, freed(proposal));
}

Proposal AspectRatioLayout::shaped(const Proposal& proposal, LayoutItem& item) const {
    // A ratio stands for a size of that width and a height of 1. Otherwise the content is asked
    // what it would be with a free choice.
    const CGSize own = ratio ? CGSize{*ratio, 1} : item.size({});
    // Such a size has no shape to keep, and its height may be 0, by which the next step would
    // divide.
    if (own.width <= 0 || own.height <= 0) return proposal;
    const double shape = own.width / own.height;
    const bool hasWidth = proposal.width && std::isfinite(*proposal.width);
    const bool hasHeight = proposal.height && std::isfinite(*proposal.height);
    // An infinite measure cannot be scaled and is handed on as it is. With neither measure given,
    // the content gets its own size.
    if (!hasWidth && !hasHeight) return proposal.width || proposal.height ? proposal : Proposal(item.size({}));
    if (!hasHeight) return CGSize{*proposal.width, *proposal.width / shape};
    if (!hasWidth) return CGSize{*proposal.height * shape, *proposal.height};
    // Fitting goes by the width if the height that follows from it still has room; filling turns
    // the choice round. For a shape of 2 in 100 by 100, fitting gives 100 by 50 and filling 200 by
    // 100.
    const bool goesByWidth = (*proposal.width / shape <= *proposal.height) != fills;
    return goesByWidth ? CGSize{*proposal.width, *proposal.width / shape}
                       : CGSize{*proposal.height * shape, *proposal.height};
}

CGSize AspectRatioLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    return items.front()->size(shaped(proposal, *items.front()));
}

void AspectRatioLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    items.front()->place(bounds.origin, shaped(proposal, *items.front()));
}

CGSize OffsetLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    return items.front()->size(proposal);
}

void OffsetLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    items.front()->place(bounds.origin + way, proposal);
}

CGSize PositionLayout::sizeThatFits(const Proposal& proposal, LayoutItems) const {
    return proposal.size();
}

void PositionLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    const CGSize size = items.front()->size(proposal);
    // `middle` counts from the corner of the bounds: a view of 40 by 20 with its middle at 100, 50
    // begins at 80, 40.
    items.front()->place(bounds.origin + middle - CGPoint{size.width / 2, size.height / 2}, proposal);
}

CGSize AttachedLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    return items[main]->size(proposal);
}

void AttachedLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (i == main) {
            items[i]->place(bounds.origin, proposal);
            continue;
        }
        // Offered what the main view has taken, not what the parent proposed, so that a background
        // grows no larger than its view unless it insists.
        const CGSize size = items[i]->size(bounds.size);
        items[i]->place(bounds.origin + CGPoint{(bounds.width() - size.width) * alignment.x,
                                                (bounds.height() - size.height) * alignment.y},
                        bounds.size);
    }
}

double AttachedLayout::firstBaseline(const Proposal& proposal, LayoutItems items) const {
    // The others have no say, so that a background or an overlay does not shift a line of text.
    return items[main]->firstBaseline(proposal);
}
