#pragma once

#include "platform/declarative/Layout.h"

enum class Axis { horizontal, vertical };

// Views in a line. The least flexible are asked first, each for an equal part of what is left; spacers share the rest.
class StackLayout final : public Layout {
public:
    StackLayout(Axis axis, const Alignment& alignment, double spacing)
        : axis(axis)
        , alignment(alignment)
        , spacing(spacing) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;
    double firstBaseline(const Proposal& proposal, LayoutItems items) const override;

private:
    struct Share;
    std::vector<Share> shares(const Proposal& proposal, LayoutItems items) const;
    double lengthOf(CGSize size) const { return axis == Axis::horizontal ? size.width : size.height; }
    double breadthOf(CGSize size) const { return axis == Axis::horizontal ? size.height : size.width; }

    const Axis axis;
    const Alignment alignment;
    const double spacing;
};

// Views on top of each other, the last in front.
class PileLayout final : public Layout {
public:
    explicit PileLayout(const Alignment& alignment)
        : alignment(alignment) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;

private:
    const Alignment alignment;
};
