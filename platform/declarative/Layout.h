#pragma once

#include "platform/graphics/Geometry.h"

#include <optional>
#include <span>
#include <vector>

// What a parent offers. No measure stands for "as you like"; infinity for "as much as you can take".
struct Proposal {
    std::optional<double> width, height;

    Proposal() = default;
    Proposal(std::optional<double> width, std::optional<double> height)
        : width(width)
        , height(height) {}
    Proposal(CGSize size)
        : width(size.width)
        , height(size.height) {}

    // What a view without a size of its own makes of it.
    CGSize size(double whenFree = 10) const { return {width.value_or(whenFree), height.value_or(whenFree)}; }
    bool operator==(const Proposal&) const = default;
};

// Where something lies in a room that is larger, in parts of it.
struct Alignment {
    double x = 0.5, y = 0.5;
    // Texts in a row stand on one line; elsewhere this is the top.
    bool isBaseline = false;

    bool operator==(const Alignment&) const = default;
};

constexpr Alignment Center{0.5, 0.5};
constexpr Alignment Leading{0, 0.5}, Trailing{1, 0.5}, Top{0.5, 0}, Bottom{0.5, 1};
constexpr Alignment TopLeading{0, 0}, TopTrailing{1, 0}, BottomLeading{0, 1}, BottomTrailing{1, 1};
constexpr Alignment FirstTextBaseline{0.5, 0, true};

// One of the views that a layout arranges.
class LayoutItem {
public:
    virtual CGSize size(const Proposal& proposal) = 0;
    virtual void place(CGPoint origin, const Proposal& proposal) = 0;
    // From the top of that size down to the line on which the first text stands.
    virtual double firstBaseline(const Proposal& proposal) { return size(proposal).height; }
    // Only spacers have one. They are served when all others have what they want.
    virtual std::optional<double> spacerMinimum() const { return {}; }

protected:
    ~LayoutItem() = default;
};

using LayoutItems = std::span<LayoutItem* const>;

// Arranges views: each is offered room, chooses its size and is put into its place. A layout of one's own is a subclass
// that is handed to `Arranged`. It remembers nothing.
class Layout {
public:
    virtual ~Layout() = default;

    virtual CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const = 0;
    // `bounds` has the size that was chosen for the same proposal.
    virtual void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const = 0;
    virtual double firstBaseline(const Proposal& proposal, LayoutItems items) const {
        return items.empty() ? 0 : items.front()->firstBaseline(proposal);
    }
};
