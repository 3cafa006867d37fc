/*
 * Shows changes of views as movements. An `AnimatedNode` describes a view together with an
 * animation and a watched value. Its `AnimatedPlace` compares that value with the former one and,
 * if it differs, updates and places the children inside `UIView::animate`. `withAnimation` does
 * the same for the view trees as a whole, and a `PassingNode` only carries the transition of its
 * view.
 */
#include "platform/declarative/Animation.h"

#include "platform/declarative/GroupPlace.h"
#include "platform/declarative/ViewTree.h"

#include <algorithm>
#include <limits>

namespace {

class AnimatedNode final : public Node {
public:
    AnimatedNode(const View& content, const Animation& animation, const AnyValue& value)
        : content(content)
        , animation(animation)
        , value(value) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const Animation animation;
    const AnyValue value;
};

class AnimatedPlace final : public Place {
public:
    void collectItems(std::vector<LayoutItem*>& items) override {
        std::vector<LayoutItem*> within;
        children.collectItems(within);
        // Content without items adds none, and several items within count as one to the outside.
        if (!within.empty()) items.push_back(this);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override { children.collectViews(views); }
    double firstBaseline(const Proposal& proposal) override { return children.bundle().firstBaseline(proposal); }
    const UIViewAnimation* ownAnimation() const override {
        // Holds only during the pass that saw the change. As soon as the tree counts another pass
        // it is over, without any reset.
        return changedIn == tree->pass() ? &as<AnimatedNode>().animation : nullptr;
    }

protected:
    void apply(const Node* former) override {
        const auto& now = as<AnimatedNode>();
        // Must come before `inOwnWay`, which reads `changedIn`. At the first time there is no
        // former node to compare with, so appearing does not count as a change.
        if (former && !(static_cast<const AnimatedNode*>(former)->value == now.value)) changedIn = tree->pass();
        inOwnWay([&] { children.update(*this, *tree, {&now.content, 1}, surroundings); });
    }
    CGSize measure(const Proposal& proposal) override { return children.bundle().size(proposal); }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        // Placing needs the animation as well as updating, since this is where children get their
        // new positions.
        inOwnWay([&] { children.bundle().place(area.origin, proposal); });
    }

private:
    void inOwnWay(const std::function<void()>& work) const {
        if (const UIViewAnimation* own = ownAnimation()) {
            UIView::animate(*own, work);
        } else {
            work();
        }
    }

    Children children;
    // The pass in which the value was another one.
    int changedIn = -1;
};

std::unique_ptr<Place> AnimatedNode::makePlace() const {
    return std::make_unique<AnimatedPlace>();
}

// One picture, so that all of the view moves together.
class PassingNode final : public GroupedNode {
public:
    PassingNode(const View& content, const Transition& transition)
        : GroupedNode(content)
        , passing(transition) {}

    // Changes nothing on the group, as the transition is handed out by the method below.
    void show(GroupView&) const override {}
    const Transition* transition() const override { return &passing; }

private:
    const Transition passing;
};

} // namespace

Animation Animation::after(double seconds) const {
    Animation later = *this;
    later.delay += seconds;
    return later;
}

Animation Animation::repeatForever(bool backAndForth) const {
    Animation endless = *this;
    endless.repeatCount = std::numeric_limits<double>::infinity();
    endless.autoreverses = backAndForth;
    return endless;
}

void withAnimation(const Animation& animation, const std::function<void()>& changes) {
    // Goes through a copy of the list, because showing one tree can add or remove others. The
    // second look into the present list skips a tree that has gone meanwhile, whose pointer must
    // not be used.
    const auto showAll = [] {
        // What one shows may take the place of another.
        for (ViewTree* tree : std::vector(ViewTree::all()))
            if (std::ranges::find(ViewTree::all(), tree) != ViewTree::all().end()) tree->show();
    };
    showAll();
    changes();
    // `changes` has already run outside of the animation and has only written values. What moves
    // is what the trees make of them here.
    UIView::animate(animation, showAll);
}

Transition Transition::combined(const Transition& other) const {
    // Factors multiply and ways add, so the defaults 1 and 0 change nothing: a fade combined with
    // a scale of 0.5 has opacity 0 and scale 0.5. Only for the origin does the order matter, as
    // the first one wins.
    return {opacity * other.opacity, scale * other.scale, way + other.way, origin ? origin : other.origin};
}

View View::animation(const Animation& animation, const AnyValue& value) const {
    return View(std::make_shared<AnimatedNode>(*this, animation, value));
}

View View::transition(const Transition& transition) const {
    return View(std::make_shared<PassingNode>(*this, transition));
}
