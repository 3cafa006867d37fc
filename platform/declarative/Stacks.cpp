#include "platform/declarative/Stacks.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace {
constexpr double infinity = std::numeric_limits<double>::infinity();
}

struct StackLayout::Share {
    Proposal proposal;
    CGSize size;
    // Across the stack, from the line on which the texts stand.
    double baseline = 0;
};

std::vector<StackLayout::Share> StackLayout::shares(const Proposal& proposal, LayoutItems items) const {
    const bool isRow = axis == Axis::horizontal;
    const std::optional<double> room = isRow ? proposal.width : proposal.height;
    const std::optional<double> across = isRow ? proposal.height : proposal.width;
    const auto offer = [&](std::optional<double> length) {
        return isRow ? Proposal(length, across) : Proposal(across, length);
    };
    const auto sizeOfSpacer = [&](double length) { return isRow ? CGSize{length, 0} : CGSize{0, length}; };

    std::vector<Share> shares(items.size());
    const auto ask = [&](std::size_t index, std::optional<double> length) {
        shares[index].proposal = offer(length);
        shares[index].size = items[index]->size(shares[index].proposal);
    };

    std::vector<std::size_t> spacers, others;
    double spacersNeed = 0;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const std::optional<double> least = items[i]->spacerMinimum();
        (least ? spacers : others).push_back(i);
        spacersNeed += least.value_or(0);
    }

    double left = 0;
    if (!room || std::isinf(*room)) {
        for (const std::size_t i : others)
            ask(i, room);
        left = room && !spacers.empty() ? infinity : 0;
    } else {
        left = *room - spacing * double(items.size() - 1) - spacersNeed;
        if (others.size() > 1) {
            std::vector<double> flexibility(items.size());
            for (const std::size_t i : others)
                flexibility[i] = lengthOf(items[i]->size(offer(infinity))) - lengthOf(items[i]->size(offer(0)));
            std::sort(others.begin(), others.end(), [&](std::size_t a, std::size_t b) {
                return flexibility[a] == flexibility[b] ? a < b : flexibility[a] < flexibility[b];
            });
        }
        for (std::size_t served = 0; served < others.size(); ++served) {
            ask(others[served], std::max(0.0, left / double(others.size() - served)));
            left -= lengthOf(shares[others[served]].size);
        }
    }
    for (const std::size_t i : spacers) {
        const double length = *items[i]->spacerMinimum() + std::max(0.0, left) / double(spacers.size());
        shares[i] = {offer(length), sizeOfSpacer(length)};
    }
    if (isRow && alignment.isBaseline) {
        for (std::size_t i = 0; i < items.size(); ++i)
            shares[i].baseline = items[i]->spacerMinimum() ? 0 : items[i]->firstBaseline(shares[i].proposal);
    }
    return shares;
}

CGSize StackLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    if (items.empty()) return {};
    double length = spacing * double(items.size() - 1), above = 0, below = 0;
    for (const Share& share : shares(proposal, items)) {
        length += lengthOf(share.size);
        above = std::max(above, share.baseline);
        below = std::max(below, breadthOf(share.size) - share.baseline);
    }
    length = std::max(0.0, length);
    return axis == Axis::horizontal ? CGSize{length, above + below} : CGSize{above + below, length};
}

void StackLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    const std::vector<Share> parts = shares(proposal, items);
    double deepest = 0;
    for (const Share& share : parts)
        deepest = std::max(deepest, share.baseline);
    double along = 0;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Share& share = parts[i];
        const double free = breadthOf(bounds.size) - breadthOf(share.size);
        if (axis == Axis::vertical) {
            items[i]->place(bounds.origin + CGPoint{free * alignment.x, along}, share.proposal);
        } else {
            const double down = alignment.isBaseline ? deepest - share.baseline : free * alignment.y;
            items[i]->place(bounds.origin + CGPoint{along, down}, share.proposal);
        }
        along += lengthOf(share.size) + spacing;
    }
}

double StackLayout::firstBaseline(const Proposal& proposal, LayoutItems items) const {
    if (items.empty()) return 0;
    const std::vector<Share> parts = shares(proposal, items);
    const double first = items.front()->firstBaseline(parts.front().proposal);
    if (axis == Axis::vertical) return first;
    double deepest = 0, height = 0;
    for (const Share& share : parts) {
        deepest = std::max(deepest, share.baseline);
        height = std::max(height, share.size.height);
    }
    return alignment.isBaseline ? deepest : first + (height - parts.front().size.height) * alignment.y;
}

CGSize PileLayout::sizeThatFits(const Proposal& proposal, LayoutItems items) const {
    CGSize size;
    for (LayoutItem* item : items) {
        const CGSize one = item->size(proposal);
        size = {std::max(size.width, one.width), std::max(size.height, one.height)};
    }
    return size;
}

void PileLayout::place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const {
    for (LayoutItem* item : items) {
        const CGSize size = item->size(proposal);
        item->place(bounds.origin + CGPoint{(bounds.width() - size.width) * alignment.x,
                                            (bounds.height() - size.height) * alignment.y},
                    proposal);
    }
}
