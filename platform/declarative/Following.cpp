/*
 * Follows where a view is within the scroll view around it, or else within the window, and can
 * shrink and fade it accordingly. FollowedPlace puts its content into a group; each arrangement
 * and each scroll step asks the tree for a refresh. The refresh works out the visible frame and,
 * if it has changed, calls the node's function after the update. That function either passes the
 * frame on or sets the transform and alpha of the group.
 */
#include "platform/declarative/GroupPlace.h"
#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>

namespace {

// Hears where it is, at each step of scrolling too.
class FollowedNode final : public Node {
public:
    // The room is what the scroll view shows, or the window.
    using Moved = std::function<void(GroupView& group, const CGRect& frame, CGSize room)>;

    FollowedNode(const View& content, Moved moved)
        : content(content)
        , moved(std::move(moved)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const Moved moved;
};

class FollowedPlace final : public Place {
public:
    // A refresh asked for by wait may still be pending when the place goes.
    ~FollowedPlace() override { tree->forget(*this); }

    void collectItems(std::vector<LayoutItem*>& items) override {
        std::vector<LayoutItem*> within;
        children.collectItems(within);
        // Stands for all its contents as a single item, and for none if they are empty, so that an
        // empty view takes no part in the layout.
        if (!within.empty()) items.push_back(this);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        children.collectViews(within);
        setSubviews(*group, within);
        views.push_back(group);
        // Subscribes once. While there is no scroll view the flag stays false, so the next
        // collection looks again. Scrolling moves the origin of the bounds, which is why these are
        // watched.
        if (UIScrollView* const scroll = scrollView(); scroll && !std::exchange(isFollowing, true))
            scrolling = scroll->layer()->boundsPublisher().sink([this](const CGRect&) { wait(); });
    }
    double firstBaseline(const Proposal& proposal) override { return children.bundle().firstBaseline(proposal); }
    Room roomForContents() const override { return room().within(frame(), *group); }

protected:
    void apply(const Node*) override { children.update(*this, *tree, {&as<FollowedNode>().content, 1}, surroundings); }
    CGSize measure(const Proposal& proposal) override { return children.bundle().size(proposal); }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        // Bounds and centre instead of a frame, since the transitions give the group a transform
        // and a frame would depend on it.
        group->setBounds({{}, area.size});
        group->setCenter({area.midX(), area.midY()});
        children.bundle().place({}, proposal);
        tree->afterUpdate(whileHere([this] { wait(); }));
    }
    void refresh() override {
        // Cleared before the early returns, or a place without a window would not ask again.
        isWaiting = false;
        if (!group->superview()) return;
        const Room around = room();
        UIView* const window = around.scrollView ? around.scrollView : static_cast<UIView*>(group->window());
        if (!window) return;
        // Starts from the frame of the place and not of the group, which a transition alters.
        // Taking off the origin of the bounds turns a position in the content into one in the
        // visible part: x 500 with the scroll at 480 becomes 20.
        const CGRect seen =
            around.holder->convertTo(window, frame()).offsetBy(-window->bounds().minX(), -window->bounds().minY());
        // Stores the new frame and stops if it equals the last one. At first there is none, so the
        // function is called at least once.
        if (std::exchange(known, seen) == seen) return;
        tree->afterUpdate(whileHere([this, seen, size = window->bounds().size] {
            // Taken from the node that is current when the call runs, and copied so that it
            // survives a rebuild it may cause.
            const auto moved = as<FollowedNode>().moved;
            moved(*group, seen, size);
        }));
    }

private:
    void wait() {
        // Several steps before the next refresh ask for it only once.
        if (!std::exchange(isWaiting, true)) tree->needsRefresh(*this);
    }

    const Ref<GroupView> group = make<GroupView>();
    Children children;
    Token scrolling;
    std::optional<CGRect> known;
    bool isFollowing = false, isWaiting = false;
};

std::unique_ptr<Place> FollowedNode::makePlace() const {
    return std::make_unique<FollowedPlace>();
}

} // namespace

View View::onFrameChange(std::function<void(const CGRect&)> handler) const {
    return View(std::make_shared<FollowedNode>(
        *this, [handler = std::move(handler)](GroupView&, const CGRect& frame, CGSize) { handler(frame); }));
}

View View::neighborTransition(double scale, double opacity) const {
    return View(std::make_shared<FollowedNode>(*this, [=](GroupView& group, const CGRect& frame, CGSize room) {
        const double way = frame.midX() - room.width / 2;
        // The distance between the middles in widths of the view, at most 1. A view 100 wide and
        // 50 off the middle has a share of 0.5; with a scale of 0.8 its size is then 0.9. The
        // lower bound of 1 avoids a division by zero.
        const double share = std::clamp(std::abs(way) / std::max(frame.width(), 1.0), 0.0, 1.0);
        const double size = 1 + (scale - 1) * share;
        // The side towards the middle stays where it is: beside wide and narrow ones the gap is the same.
        CGAffineTransform smaller = CGAffineTransform::scale(size, size);
        // Scaling about the centre draws each side in by 5 in that example. A view to the right is
        // moved by -5, one to the left by 5.
        smaller.tx = std::copysign((1 - size) * frame.width() / 2, -way);
        group.setTransform(smaller);
        group.setAlpha(1 + (opacity - 1) * share);
    }));
}

View View::scrollTransition(double scale, double opacity) const {
    return View(std::make_shared<FollowedNode>(*this, [=](GroupView& group, const CGRect& frame, CGSize room) {
        // The share of a length that lies beyond one end of the room, whichever end hides more.
        // From -30 to 70 in a room of 200 it is 0.3; wholly inside it is 0, as for an empty
        // length.
        const auto hidden = [](double from, double to, double end) {
            return to > from ? std::clamp(std::max(-from, to - end) / (to - from), 0.0, 1.0) : 0;
        };
        // The direction that hides more decides, so this serves scrolling both across and down.
        const double share =
            std::max(hidden(frame.minX(), frame.maxX(), room.width), hidden(frame.minY(), frame.maxY(), room.height));
        const double size = 1 + (scale - 1) * share;
        group.setTransform(CGAffineTransform::scale(size, size));
        group.setAlpha(1 + (opacity - 1) * share);
    }));
}
