/*
 * Lays out a view with a bar along its top or bottom edge, or lets it spread under the bars around
 * it. Both cases are one BarNode, told apart by its role. Its BarPlace keeps two inner places,
 * shows content and bar in them, measures the bar and leaves the rest of the height to the
 * content. Each inner place is handed its room before it is laid out, so that contents asking for
 * it meanwhile get the new one.
 */
#include "platform/declarative/Place.h"
#include "platform/declarative/ViewTree.h"

namespace {

// One view in a room of its own.
class RoomPlace final : public TransparentPlace {
public:
    void show(const View& content, const EnvironmentRef& environment) { TransparentPlace::show(content, environment); }
    StackedItems bundle() const { return children.bundle(); }
    Room roomForContents() const override { return given; }

    Room given;

protected:
    // Contents come through show() from BarPlace, not from a node of its own.
    void apply(const Node*) override {}
};

class BarNode final : public Node {
public:
    // Where a bar stands, or that the content ignores those that are there.
    enum class Role { top, bottom, ignored };

    BarNode(const View& content, const View& bar, Role role)
        : content(content)
        , bar(bar)
        , role(role) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content, bar;
    const Role role;
};

class BarPlace final : public Place {
public:
    void collectViews(std::vector<Ref<UIView>>& views) override {
        content.collectViews(views);
        bar.collectViews(views);
    }

protected:
    void apply(const Node* former) override {
        // The inner places are begun once, before anything is shown in them; later nodes are only
        // shown.
        if (!former) {
            content.begin(*tree, this);
            bar.begin(*tree, this);
        }
        content.show(as<BarNode>().content, surroundings);
        bar.show(as<BarNode>().bar, surroundings);
    }

    CGSize measure(const Proposal& proposal) override {
        const double taken = barHeight(proposal.width);
        // Offered a height of 600 with a bar of 50, the content gets 550; if it takes 200, the
        // whole measures 250.
        const CGSize size = content.bundle().size(less(proposal, taken));
        return {size.width, size.height + taken};
    }

    void arrange(const CGRect& area, const Proposal& proposal) override {
        const BarNode& now = as<BarNode>();
        if (now.role == BarNode::Role::ignored) {
            const CGRect whole = spreadUnderBars(area, room());
            content.given = room();
            // With the full room declared safe, contents are told of no bars to keep clear of.
            content.given.safe = content.given.full;
            content.bundle().place(whole.origin, whole == area ? proposal : Proposal(whole.size));
            return;
        }
        const double taken = barHeight(area.width());
        const bool isAtTop = now.role == BarNode::Role::top;
        bar.given = room();
        // The height stays open as in barHeight(), so that the bar is offered the same as when it
        // was measured.
        bar.bundle().place({area.minX(), isAtTop ? area.minY() : area.maxY() - taken}, {area.width(), {}});
        content.given = room();
        CGRect& safe = content.given.safe;
        // Only the edge at the bar moves: in an area from 100 to 700, a bar of 50 at the top makes
        // 150 the upper safe edge.
        const double top = isAtTop ? area.minY() + taken : safe.minY(),
                     bottom = isAtTop ? safe.maxY() : area.maxY() - taken;
        safe = CGRect::fromEdges(safe.minX(), top, safe.maxX(), bottom);
        content.bundle().place({area.minX(), area.minY() + (isAtTop ? taken : 0)}, less(proposal, taken));
    }

private:
    double barHeight(std::optional<double> width) {
        return as<BarNode>().bar ? bar.bundle().size({width, {}}).height : 0;
    }
    // An open height stays open, and a given one never falls below 0.
    static Proposal less(const Proposal& proposal, double height) {
        return {proposal.width,
                proposal.height ? std::optional(std::max(0.0, *proposal.height - height)) : std::nullopt};
    }

    RoomPlace content, bar;
};

std::unique_ptr<Place> BarNode::makePlace() const {
    return std::make_unique<BarPlace>();
}

} // namespace

View View::ignoresSafeArea() const {
    return View(std::make_shared<BarNode>(*this, View(), BarNode::Role::ignored));
}

// Every edge other than Top puts the bar at the bottom.
View View::safeAreaInset(const Alignment& edge, const View& bar) const {
    return View(std::make_shared<BarNode>(*this, bar, edge == Top ? BarNode::Role::top : BarNode::Role::bottom));
}
