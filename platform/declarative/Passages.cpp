/*
 * Plays transitions for places that come and go during an animated update. Arrivals are noted
 * while the tree is rebuilt and played together afterwards; departures start at once from a
 * picture, as the real view is about to go. A departing place with an origin leaves its rectangle
 * behind instead, and an arriving one with the same origin starts out from it. Arrivals and
 * origins last until play has used them.
 */
#include "platform/declarative/Passages.h"

#include "platform/declarative/Place.h"
#include "platform/ui/AnimationBlock.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

CGRect onScreen(const UIView& view) {
    return view.convertTo(nullptr, view.bounds());
}

// Where the transition begins, or ends.
void put(UIView& view, const Transition& transition, const std::optional<CGRect>& origin) {
    view.setAlpha(view.alpha() * transition.opacity);
    CGAffineTransform change = CGAffineTransform::scale(transition.scale, transition.scale);
    const CGSize size = view.bounds().size;
    change = change.concatenating(
        CGAffineTransform::translation(transition.way.x * size.width, transition.way.y * size.height));
    // Starting from another view replaces scale and way: for an origin 100 wide and a view 200
    // wide the scale is 0.5, and the centres meet. An empty view is left out, since its size is a
    // divisor.
    if (origin && size.width > 0 && size.height > 0) {
        const CGRect own = onScreen(view);
        change = CGAffineTransform::scale(origin->width() / own.width(), origin->height() / own.height())
                     .concatenating(
                         CGAffineTransform::translation(origin->midX() - own.midX(), origin->midY() - own.midY()));
    }
    view.setTransform(change.concatenating(view.transform()));
}

// All that is seen of a view, also beyond its bounds.
CGRect reach(const UIView& view) {
    CGRect all = view.bounds();
    if (view.clipsToBounds()) return all;
    for (const Ref<UIView>& child : view.subviews())
        all = all.union_(child->convertTo(&view, reach(*child)));
    // The blur is taken to reach three radii: a radius of 4 adds 12 on each side.
    const double soft = view.layer()->shadowOpacity() > 0 ? 3 * view.layer()->shadowRadius() : 0;
    return all.insetBy(-soft, -soft);
}

std::vector<Ref<UIView>> viewsOf(Place& place) {
    std::vector<Ref<UIView>> views;
    place.collectViews(views);
    return views;
}

Transition transitionOf(const Place& place) {
    const Transition* own = place.transition();
    return own ? *own : Transition::fade();
}

} // namespace

void Passages::arrive(Place& place) {
    const UIViewAnimation* how = AnimationBlock::animation();
    if (!how) return;
    // An ancestor that is arriving brings this place along; a second animation would add to its
    // own.
    for (const Place* above = place.parent(); above; above = above->parent()) {
        if (std::any_of(arrivals.begin(), arrivals.end(), [&](const Arrival& each) { return each.place == above; }))
            return;
    }
    arrivals.push_back({&place, *how});
    place.isArriving = true;
}

void Passages::forget(const Place& place) {
    std::erase_if(arrivals, [&](const Arrival& each) { return each.place == &place; });
}

void Passages::depart(Place& place) {
    const UIViewAnimation* how = AnimationBlock::animation();
    // What came in this same round has not played its arrival yet, so it gets no farewell.
    if (!how || place.isArriving) return;
    const Transition transition = transitionOf(place);
    for (const Ref<UIView>& view : viewsOf(place)) {
        UIView* const holder = view->superview();
        const CGRect seen = onScreen(*view);
        if (!view->window() || !seen.intersects(view->window()->bounds())) continue;
        if (transition.origin) {
            origins[*transition.origin] = seen;
            continue;
        }
        // The picture may be larger than the view. Its holder keeps the view's bounds, so centre
        // and transform carry over unchanged.
        const auto departing = make<DepartingView>(view->bounds());
        const CGRect whole = reach(*view).integral();
        const Ref<UIView> picture = view->snapshotView(whole);
        picture->setFrame(whole);
        departing->addSubview(picture);
        departing->setUserInteractionEnabled(false);
        // An animation is in force around this code, and the copy would otherwise travel to its
        // starting point.
        UIView::performWithoutAnimation([&] {
            departing->setCenter(view->center());
            departing->setTransform3D(view->layer()->transform());
        });
        holder->insertSubviewAbove(departing, *view);
        UIView::animate(
            *how, [&] { put(*departing, transition, {}); }, [departing](bool) { departing->removeFromSuperview(); });
    }
}

void Passages::play() {
    for (const Arrival& arrival : std::exchange(arrivals, {})) {
        arrival.place->isArriving = false;
        const Transition transition = transitionOf(*arrival.place);
        std::optional<CGRect> origin;
        if (transition.origin) {
            const auto known = origins.find(*transition.origin);
            // Nothing has left from there in this round, so the place appears without a
            // transition.
            if (known == origins.end()) continue;
            origin = known->second;
        }
        for (const Ref<UIView>& view : viewsOf(*arrival.place)) {
            const double alpha = view->alpha();
            const CGAffineTransform transform = view->transform();
            // The start is set without animation; the way back to the stored values is what gets
            // animated.
            UIView::performWithoutAnimation([&] { put(*view, transition, origin); });
            UIView::animate(arrival.how, [&] {
                view->setAlpha(alpha);
                view->setTransform(transform);
            });
        }
    }
    origins.clear();
}
