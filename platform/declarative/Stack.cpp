/*
 * Builds stacks, groups, spacers, size readers and the modifiers that lay out a view. Stacks and
 * modifiers share LayoutNode and LayoutPlace: the place gathers layout items from its children and
 * leaves measuring and placing to a Layout object. A modifier differs in that it vanishes when it
 * has no contents and hands its layout one item for each view. Groups pass their children on to
 * whatever is around them, and a GeometryReader builds its contents only once it has been given a
 * size.
 */
#include "platform/declarative/Stack.h"

#include "platform/declarative/BuiltPlace.h"
#include "platform/declarative/Frames.h"
#include "platform/declarative/LazyEntries.h"
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Stacks.h"
#include "platform/declarative/ViewTree.h"

#include <limits>

namespace {

class LayoutNode final : public Node {
public:
    LayoutNode(std::shared_ptr<const Layout> layout, Views views, bool isModifier)
        : layout(std::move(layout))
        , views(std::move(views))
        , isModifier(isModifier) {}
    std::unique_ptr<Place> makePlace() const override;
    // Only the dynamic type of the layout counts, not its values. An HStack that turns into a
    // VStack continues, since both use StackLayout; a padding that turns into a frame does not.
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const LayoutNode*>(&former);
        if (!other) return false;
        const Layout &theirs = *other->layout, &own = *layout;
        return typeid(theirs) == typeid(own);
    }

    // A menu takes the views themselves; the layout around them has no meaning there.
    void addTo(MenuContents& menu) const override { menu.add(views); }

    const std::shared_ptr<const Layout> layout;
    const Views views;
    // It stands around a view and is nothing without it. Its layout gets one item for each view, whatever that holds.
    const bool isModifier;
};

class LayoutPlace final : public Place {
public:
    // A modifier around nothing yields no item, so a padding around an empty view does not claim
    // room or spacing in a stack. A stack stays an item even when it is empty.
    void collectItems(std::vector<LayoutItem*>& found) override {
        if (!as<LayoutNode>().isModifier || hasContents()) found.push_back(this);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        if (!as<LayoutNode>().isModifier || hasContents()) children.collectViews(views);
    }
    double firstBaseline(const Proposal& proposal) override {
        // The local pointer keeps the items alive through the call, even if forgetItems runs
        // meanwhile. The same goes for measure and arrange.
        const auto kept = items();
        return layout().firstBaseline(proposal, kept->items);
    }

protected:
    void apply(const Node* former) override {
        const auto& now = as<LayoutNode>();
        children.update(*this, *tree, now.views, surroundings);
        // Layouts are small and not worth comparing; measures further down stay known.
        if (former) invalidateLayout();
    }
    CGSize measure(const Proposal& proposal) override {
        const auto kept = items();
        return layout().sizeThatFits(proposal, kept->items);
    }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        const auto kept = items();
        layout().place(area, proposal, kept->items);
    }
    // Drops only this place's own reference. A layout that is still at work holds another, and the
    // next call to items gathers afresh.
    void forgetItems() override { collected = nullptr; }

private:
    // Some of the items point into bundles, so both have to live and die together. The other items
    // belong to the children and are not owned here.
    struct Collected {
        std::vector<LayoutItem*> items;
        std::vector<std::unique_ptr<StackedItems>> bundles;
    };

    const Layout& layout() const { return *as<LayoutNode>().layout; }

    // Looks at all children together: an overlay still stands if only one of its two views has
    // contents.
    bool hasContents() {
        std::vector<LayoutItem*> found;
        children.collectItems(found);
        return !found.empty();
    }

    // Long lists build entries while they are placed, and then everything around them is to be measured again: whoever
    // lays the items out keeps them meanwhile.
    std::shared_ptr<const Collected> items() {
        if (collected) return collected;
        const auto now = std::make_shared<Collected>();
        if (!as<LayoutNode>().isModifier) {
            children.collectItems(now->items);
        } else {
            // A modifier's layout finds its views by position, so each child must give exactly one
            // item. A child with none or several is wrapped in a bundle: for a Group of two texts
            // behind a single view, the layout sees two items, not three. A null child becomes an
            // empty bundle, so the positions after it do not shift.
            for (const auto& child : children.all()) {
                std::vector<LayoutItem*> found;
                if (child) child->collectItems(found);
                if (found.size() != 1) {
                    now->bundles.push_back(std::make_unique<StackedItems>(std::move(found)));
                    // The pointer stays valid when bundles grows, because the vector moves only
                    // the unique_ptrs and not what they own.
                    found = {now->bundles.back().get()};
                }
                now->items.push_back(found.front());
            }
        }
        return collected = now;
    }

    Children children;
    std::shared_ptr<const Collected> collected;
};

std::unique_ptr<Place> LayoutNode::makePlace() const {
    return std::make_unique<LayoutPlace>();
}

// The flag set here is what separates a modifier from the stacks, which go through Arranged.
View modified(std::shared_ptr<const Layout> layout, Views views) {
    return View(std::make_shared<LayoutNode>(std::move(layout), std::move(views), true));
}

class GroupNode final : public Node {
public:
    explicit GroupNode(Views views)
        : views(std::move(views)) {}
    std::unique_ptr<Place> makePlace() const override;
    void addTo(MenuContents& menu) const override { menu.add(views); }
    // In a long list the views count as entries one by one, under the path of the group, instead
    // of the group as a single entry.
    bool addEntriesTo(LazyEntries& entries, quint64 path) const override {
        entries.add(views, path);
        return true;
    }

    const Views views;
};

class GroupPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override { show(as<GroupNode>().views, surroundings); }
};

std::unique_ptr<Place> GroupNode::makePlace() const {
    return std::make_unique<GroupPlace>();
}

class SpacerNode final : public Node {
public:
    explicit SpacerNode(double minimum)
        : minimum(minimum) {}
    std::unique_ptr<Place> makePlace() const override;
    bool equals(const Node& former) const override { return static_cast<const SpacerNode&>(former).minimum == minimum; }

    const double minimum;
};

// A spacer has no UIView. A stack recognises it by spacerMinimum.
class SpacerPlace final : public Place {
public:
    void collectViews(std::vector<Ref<UIView>>&) override {}
    std::optional<double> spacerMinimum() const override { return as<SpacerNode>().minimum; }

protected:
    void apply(const Node* former) override {
        // The minimum may have changed, and with it the sizes worked out around this place.
        if (former) invalidateLayout();
    }
    // Outside of a stack it fills what there is.
    CGSize measure(const Proposal& proposal) override { return proposal.size(as<SpacerNode>().minimum); }
    void arrange(const CGRect&, const Proposal&) override {}
};

std::unique_ptr<Place> SpacerNode::makePlace() const {
    return std::make_unique<SpacerPlace>();
}

class GeometryNode final : public Node {
public:
    explicit GeometryNode(std::function<View(CGSize)> build)
        : build(std::move(build)) {}
    std::unique_ptr<Place> makePlace() const override;

    const std::function<View(CGSize)> build;
};

// Contents depend on a size that is known only when the place is arranged. Until then there is
// nothing to build, and measuring does not ask the contents but answers with the proposal alone.
class GeometryPlace final : public BuiltPlace {
public:
    // It stands as one item, however many views the function returns.
    void collectItems(std::vector<LayoutItem*>& items) override { items.push_back(this); }

protected:
    void apply(const Node*) override {
        // Before the first arrangement a new node only waits: contents reads the known size, which
        // is still empty. Later on, a new function is run at once with the last size.
        if (known) refresh();
    }
    View contents() override { return as<GeometryNode>().build(*known); }
    CGSize measure(const Proposal& proposal) override { return proposal.size(); }
    void arrange(const CGRect& area, const Proposal&) override {
        // An empty optional differs from every size, so the first arrangement always builds. After
        // that a mere move keeps the contents and only places them again.
        if (known != area.size) {
            // Has to come before refresh, since contents dereferences it.
            known = area.size;
            refresh();
        }
        children.bundle().place(area.origin, area.size);
    }

private:
    std::optional<CGSize> known;
};

std::unique_ptr<Place> GeometryNode::makePlace() const {
    return std::make_unique<GeometryPlace>();
}

} // namespace

View HStack(const Alignment& alignment, double spacing, Views views) {
    return Arranged(std::make_shared<StackLayout>(Axis::horizontal, alignment, spacing), std::move(views));
}

View VStack(const Alignment& alignment, double spacing, Views views) {
    return Arranged(std::make_shared<StackLayout>(Axis::vertical, alignment, spacing), std::move(views));
}

View ZStack(const Alignment& alignment, Views views) {
    return Arranged(std::make_shared<PileLayout>(alignment), std::move(views));
}

// Also serves the three stacks above. The false lets the node stand even without contents and
// gives its layout every item of its children, so the views of a Group count singly.
View Arranged(std::shared_ptr<const Layout> layout, Views views) {
    return View(std::make_shared<LayoutNode>(std::move(layout), std::move(views), false));
}

View Group(Views views) {
    return View(std::make_shared<GroupNode>(std::move(views)));
}

View Spacer(double minimum) {
    return View(std::make_shared<SpacerNode>(minimum));
}

View when(bool condition, const std::function<View()>& view) {
    // The function runs at once, and only if the condition holds. It may therefore capture locals
    // by reference and use values that exist only in that case.
    return condition ? view() : View();
}

View GeometryReader(std::function<View(CGSize)> build) {
    return View(std::make_shared<GeometryNode>(std::move(build)));
}

View View::padding(const UIEdgeInsets& insets) const {
    return modified(std::make_shared<PaddingLayout>(insets), {*this});
}

View View::frame(std::optional<double> width, std::optional<double> height, const Alignment& alignment) const {
    // A given measure is both the least and the greatest, which fixes that side. One left out sets
    // no limit: a width of 44 alone leaves the height open.
    return frame({width, width, height, height}, alignment);
}

View View::frame(const Limits& limits, const Alignment& alignment) const {
    return modified(std::make_shared<FrameLayout>(limits, alignment), {*this});
}

View View::fillWidth(const Alignment& alignment) const {
    // With no least width and no greatest, the frame can follow whatever width it is offered.
    return frame({.maxWidth = std::numeric_limits<double>::infinity()}, alignment);
}

View View::fixedSize(bool horizontal, bool vertical) const {
    return modified(std::make_shared<FixedSizeLayout>(horizontal, vertical), {*this});
}

View View::scaledToFit(std::optional<double> aspectRatio) const {
    // The flag is all that separates fitting from filling, which passes true.
    return modified(std::make_shared<AspectRatioLayout>(aspectRatio, false), {*this});
}

View View::scaledToFill(std::optional<double> aspectRatio) const {
    return modified(std::make_shared<AspectRatioLayout>(aspectRatio, true), {*this});
}

View View::offset(double x, double y) const {
    return modified(std::make_shared<OffsetLayout>(CGPoint{x, y}), {*this});
}

View View::position(double x, double y) const {
    return modified(std::make_shared<PositionLayout>(CGPoint{x, y}), {*this});
}

View View::overlay(const View& front, const Alignment& alignment) const {
    // The number is the position of this view in the list: 0 here, 1 in background, where the
    // other view comes first to lie behind. Anyone who changes the order must change the number
    // too.
    return modified(std::make_shared<AttachedLayout>(0, alignment), {*this, front});
}

View View::background(const View& back, const Alignment& alignment) const {
    return modified(std::make_shared<AttachedLayout>(1, alignment), {back, *this});
}
