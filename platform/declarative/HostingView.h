#pragma once

#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIView.h"

// A classic view that shows a declarative one.
class HostingView final : public UIView {
public:
    void layoutSubviews() override {
        tree.setRoom(bounds(), safeAreaInsets());
        tree.settle();
    }
    void safeAreaInsetsDidChange() override { setNeedsLayout(); }
    CGSize intrinsicContentSize() const override { return const_cast<ViewTree&>(tree).sizeThatFits({}); }
    CGSize sizeThatFits(CGSize size) const override { return const_cast<ViewTree&>(tree).sizeThatFits(size); }

    ViewTree tree{*this};
};
