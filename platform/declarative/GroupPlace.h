#pragma once

#include "platform/declarative/Place.h"
#include "platform/ui/UIView.h"

// Holds what belongs together on the screen, and takes touches only where one of them does.
class GroupView final : public UIView {
public:
    Ref<UIView> hitTest(CGPoint point) override;
    // A small button is met beside it, too.
    bool pointInside(CGPoint point) const override;
    // Or anywhere within its bounds.
    bool takesAllTouches = false;
    // No scroll view around it gets them.
    bool holdsTouches = false;
    bool yieldsToScrolling() const override { return !holdsTouches; }
    // What answers for its interactions.
    Ref<Object> keeper;
};

// A view that is changed as a whole, so that it needs a classic view around it.
class GroupedNode : public Node {
public:
    explicit GroupedNode(const View& content, const View& mask = {})
        : content(content)
        , mask(mask) {}

    // Called after each change of the node or of the size.
    virtual void show(GroupView& group) const = 0;
    virtual const Transition* transition() const { return nullptr; }
    std::unique_ptr<Place> makePlace() const override;

    const View content, mask;
};
