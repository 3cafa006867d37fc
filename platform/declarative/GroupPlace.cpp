/*
 * Gives a view that is changed as a whole a GroupView of its own, and decides which touches that
 * takes. GroupedPlace keeps the group, fills it with the views of its contents and has the node's
 * `show` adjust it after an update and after arranging. A mask is a second set of children, laid
 * out in a view of its own.
 */
#include "platform/declarative/GroupPlace.h"

#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIControl.h"

#include <algorithm>
#include <utility>

Ref<UIView> GroupView::hitTest(CGPoint point) {
    const Ref<UIView> hit = UIView::hitTest(point);
    // A hit on the group itself means that none of its views took the point, so it is left to what
    // lies behind.
    return hit.get() == this && !takesAllTouches ? nullptr : hit;
}

namespace {

// It may stand in groups of its size, each for one of its looks or words.
const UIControl* controlIn(const UIView& view) {
    // Follows groups with a single view down to the control. A group of several views, or any
    // other view, has none.
    const auto* const control = dynamic_cast<const UIControl*>(&view);
    const bool isGroup = dynamic_cast<const GroupView*>(&view) && view.subviews().size() == 1;
    return control || !isGroup ? control : controlIn(*view.subviews().front());
}

} // namespace

bool GroupView::pointInside(CGPoint point) const {
    if (UIView::pointInside(point)) return true;
    const UIControl* const control = controlIn(*this);
    // Beyond the group's bounds, the control itself says how far it reaches.
    if (!control || !superview() || !control->pointInside(convertTo(control, point))) return false;
    const auto& siblings = superview()->subviews();
    // A point within the bounds of a neighbouring control belongs to that one, however far this
    // one reaches.
    return std::none_of(siblings.begin(), siblings.end(), [&](const Ref<UIView>& each) {
        return each.get() != this && !each->isHidden() && controlIn(*each) &&
               each->bounds().contains(convertTo(each.get(), point));
    });
}

namespace {

class GroupedPlace final : public Place {
public:
    void collectItems(std::vector<LayoutItem*>& found) override {
        std::vector<LayoutItem*> within;
        contents.collectItems(within);
        // Counts as one item, however many it holds, and as none when it is empty.
        if (!within.empty()) found.push_back(this);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        contents.collectViews(within);
        if (!within.empty()) views.push_back(group);
        // Done for empty contents as well, so that views which have gone leave the group.
        setSubviews(*group, within);
        if (!masking) return;
        within.clear();
        maskContents.collectViews(within);
        setSubviews(*masking, within);
    }
    double firstBaseline(const Proposal& proposal) override { return contents.bundle().firstBaseline(proposal); }
    const Transition* transition() const override { return as<GroupedNode>().transition(); }
    Room roomForContents() const override { return room().within(frame(), *group); }

protected:
    void apply(const Node*) override {
        const auto& now = as<GroupedNode>();
        contents.update(*this, *tree, {&now.content, 1}, surroundings);
        maskContents.update(*this, *tree, {&now.mask, 1}, surroundings);
        if (now.mask && !masking) group->setMask(masking = make<UIView>());
        now.show(*group);
    }
    CGSize measure(const Proposal& proposal) override { return contents.bundle().size(proposal); }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        const CGRect bounds({}, area.size);
        // Bounds and centre stay meaningful under a transform that `show` may have set, which a
        // frame does not.
        group->setBounds(bounds);
        group->setCenter({area.midX(), area.midY()});
        contents.bundle().place({}, proposal);
        if (masking) {
            masking->setFrame(bounds);
            // The mask is offered the group's size and put in its middle: one 60 wide in 100
            // starts at 20.
            StackedItems mask = maskContents.bundle();
            const CGSize size = mask.size(area.size);
            mask.place({(area.width() - size.width) / 2, (area.height() - size.height) / 2}, area.size);
        }
        as<GroupedNode>().show(*group);
    }

private:
    const Ref<GroupView> group = make<GroupView>();
    Ref<UIView> masking;
    Children contents, maskContents;
};

} // namespace

std::unique_ptr<Place> GroupedNode::makePlace() const {
    return std::make_unique<GroupedPlace>();
}
