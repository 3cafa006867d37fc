#include "platform/declarative/ScrollView.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/ui/UIScrollView.h"

namespace {

class ScrollNode final : public Node {
public:
    ScrollNode(Axis axis, const View& contents, bool showsIndicators)
        : axis(axis)
        , contents(contents)
        , showsIndicators(showsIndicators) {}
    std::unique_ptr<Place> makePlace() const override;

    const Axis axis;
    const View contents;
    const bool showsIndicators;
};

class ScrollPlace final : public LeafPlace<UIScrollView> {
public:
    ScrollPlace()
        : LeafPlace(make<UIScrollView>()) {}

    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        children.collectViews(within);
        setSubviews(*view, within);
        views.push_back(view);
    }

protected:
    void show() override {
        const ScrollNode& now = as<ScrollNode>();
        view->showsVerticalScrollIndicator = view->showsHorizontalScrollIndicator = now.showsIndicators;
        children.update(*this, *tree, {&now.contents, 1}, surroundings);
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize contents = children.bundle().size(within(proposal));
        return isRow() ? CGSize{proposal.width.value_or(contents.width), contents.height}
                       : CGSize{contents.width, proposal.height.value_or(contents.height)};
    }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        view->setFrame(area);
        Bundle contents = children.bundle();
        view->setContentSize(contents.size(within(proposal)));
        contents.place({}, within(proposal));
    }

private:
    bool isRow() const { return as<ScrollNode>().axis == Axis::horizontal; }
    Proposal within(const Proposal& proposal) const {
        return isRow() ? Proposal({}, proposal.height) : Proposal(proposal.width, {});
    }

    Children children;
};

std::unique_ptr<Place> ScrollNode::makePlace() const {
    return std::make_unique<ScrollPlace>();
}

} // namespace

View ScrollView(Axis axis, const View& contents, bool showsIndicators) {
    return View(std::make_shared<ScrollNode>(axis, contents, showsIndicators));
}
