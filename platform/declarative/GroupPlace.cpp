#include "platform/declarative/GroupPlace.h"

#include "platform/declarative/ViewTree.h"

#include <utility>

Ref<UIView> GroupView::hitTest(CGPoint point) {
    const Ref<UIView> hit = UIView::hitTest(point);
    return hit.get() == this && !takesAllTouches ? nullptr : hit;
}

namespace {

class GroupedPlace final : public Place {
public:
    void collectItems(std::vector<LayoutItem*>& found) override {
        std::vector<LayoutItem*> within;
        contents.collectItems(within);
        if (!within.empty()) found.push_back(this);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        contents.collectViews(within);
        if (!within.empty()) views.push_back(group);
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
        group->setBounds(bounds);
        group->setCenter({area.midX(), area.midY()});
        contents.bundle().place({}, proposal);
        if (masking) {
            masking->setFrame(bounds);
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
