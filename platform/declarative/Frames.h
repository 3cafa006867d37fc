#pragma once

#include "platform/declarative/View.h"

// Layouts of a single view: what a modifier puts around it.

class FrameLayout final : public Layout {
public:
    FrameLayout(const View::Limits& limits, const Alignment& alignment)
        : limits(limits)
        , alignment(alignment) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;
    double firstBaseline(const Proposal& proposal, LayoutItems items) const override;

private:
    Proposal within(const Proposal& proposal) const;

    const View::Limits limits;
    const Alignment alignment;
};

class PaddingLayout final : public Layout {
public:
    explicit PaddingLayout(const UIEdgeInsets& insets)
        : insets(insets) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;
    double firstBaseline(const Proposal& proposal, LayoutItems items) const override;

private:
    Proposal within(const Proposal& proposal) const;

    const UIEdgeInsets insets;
};

// As large as the view likes to be, whatever is offered.
class FixedSizeLayout final : public Layout {
public:
    FixedSizeLayout(bool width, bool height)
        : width(width)
        , height(height) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;

private:
    Proposal freed(const Proposal& proposal) const;

    const bool width, height;
};

class AspectRatioLayout final : public Layout {
public:
    // Without a ratio, that of the view itself.
    AspectRatioLayout(std::optional<double> ratio, bool fills)
        : ratio(ratio)
        , fills(fills) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;

private:
    Proposal shaped(const Proposal& proposal, LayoutItem& item) const;

    const std::optional<double> ratio;
    const bool fills;
};

// Shows the view elsewhere and leaves its room where it was.
class OffsetLayout final : public Layout {
public:
    explicit OffsetLayout(CGPoint way)
        : way(way) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;

private:
    const CGPoint way;
};

// Takes all the room and puts the middle of the view at a point of it.
class PositionLayout final : public Layout {
public:
    explicit PositionLayout(CGPoint middle)
        : middle(middle) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;

private:
    const CGPoint middle;
};

// The view at `main` decides on the size, the others are offered exactly that.
class AttachedLayout final : public Layout {
public:
    AttachedLayout(std::size_t main, const Alignment& alignment)
        : main(main)
        , alignment(alignment) {}

    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override;
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override;
    double firstBaseline(const Proposal& proposal, LayoutItems items) const override;

private:
    const std::size_t main;
    const Alignment alignment;
};
