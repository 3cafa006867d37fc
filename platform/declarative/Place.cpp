/*
 * Keeps the tree of places in step with the views and remembers its layout. A new view goes to the
 * existing place if its node continues the former one, so state survives; otherwise the old place
 * departs and a new one is made. Sizes and positions hold until a change clears them from that
 * place up to the root. A change to something read while building marks the place as outdated, and
 * the tree is asked to refresh it.
 */
#include "platform/declarative/Place.h"

#include "platform/declarative/Building.h"
#include "platform/declarative/ViewTree.h"

#include <cmath>
#include <typeinfo>

bool Node::continues(const Node& former) const {
    return typeid(*this) == typeid(former);
}

Place::~Place() {
    // The tree and the passages may still point here.
    if (isOutdated) tree->forget(*this);
    if (isArriving) tree->passages.forget(*this);
}

void Place::begin(ViewTree& newTree, Place* parent) {
    tree = &newTree;
    above = parent;
    level = parent ? parent->level + 1 : 0;
}

void Place::update(const std::shared_ptr<const Node>& next, const EnvironmentRef& around) {
    const bool isSameAround = surroundings == around || (surroundings && *surroundings == *around);
    // The same node in equal surroundings costs nothing; further down, a new but equal node is
    // taken over without being applied.
    if (node == next && isSameAround) return;
    const std::shared_ptr<const Node> former = std::exchange(node, next);
    if (!isSameAround) surroundings = around;
    if (former && isSameAround && node->equals(*former)) return;
    apply(former.get());
}

Place::Room Place::Room::within(const CGRect& area, UIView& next) const {
    return {&next, scrollView, full.offsetBy(-area.minX(), -area.minY()), safe.offsetBy(-area.minX(), -area.minY())};
}

bool Place::isPresent() const {
    for (const Place* place = above; place; place = place->above) {
        if (!place->showsChildren()) return false;
    }
    return true;
}

CGSize Place::size(const Proposal& proposal) {
    for (const Measured& known : measured) {
        if (known.proposal == proposal) return known.size;
    }
    const CGSize size = measure(proposal);
    // Stacks ask for the extremes and one or two real offers; older answers are of no use.
    constexpr std::size_t mostMeasures = 6;
    if (measured.size() == mostMeasures) measured.erase(measured.begin());
    measured.push_back({proposal, size});
    return size;
}

void Place::place(CGPoint origin, const Proposal& proposal) {
    const CGRect next(origin, size(proposal));
    if (arranged == proposal && area == next) return;
    area = next;
    arranged = proposal;
    arrange(area, proposal);
}

void Place::invalidateLayout() {
    // Any ancestor may have measured itself by this place, so all of them forget their sizes.
    for (Place* place = this; place; place = place->above) {
        place->measured.clear();
        place->arranged.reset();
        place->forgetItems();
    }
    tree->layoutChanged();
}

void Place::refreshNow() {
    isOutdated = false;
    refresh();
}

void Place::watching(const std::function<void()>& work) {
    // The work reads everything anew, so a pending refresh is dropped before it starts. Later
    // changes ask the tree for one refresh, however many there are.
    if (std::exchange(isOutdated, false)) tree->forget(*this);
    Building building(*surroundings, [this] {
        if (!std::exchange(isOutdated, true)) tree->needsRefresh(*this);
    });
    work();
    reads = building.takeSubscriptions();
}

std::function<void()> Place::whileHere(std::function<void()> work) {
    // The token dies with the place; the callback holds it weakly and then does nothing.
    if (!life) life = std::make_shared<const bool>(true);
    return [watched = std::weak_ptr<const bool>(life), work = std::move(work)] {
        if (!watched.expired()) work();
    };
}

CGRect spreadUnderBars(const CGRect& area, const Place::Room& around) {
    // An edge within half a point of the safe area moves to the full one: with safe at 100 and
    // full at 0, 100.3 becomes 0 and 120 stays.
    const auto spread = [](double own, double safe, double full) { return std::abs(own - safe) < 0.5 ? full : own; };
    const CGRect &safe = around.safe, &full = around.full;
    return CGRect::fromEdges(
        spread(area.minX(), safe.minX(), full.minX()), spread(area.minY(), safe.minY(), full.minY()),
        spread(area.maxX(), safe.maxX(), full.maxX()), spread(area.maxY(), safe.maxY(), full.maxY()));
}

void updatePlace(std::unique_ptr<Place>& slot, const View& next, Place& parent, ViewTree& tree,
                 const EnvironmentRef& environment) {
    const Node* former = slot ? slot->currentNode() : nullptr;
    if (!former && !next) return;
    if (former && next && next.node()->continues(*former)) return slot->update(next.node(), environment);
    // The picture has to be taken while the old view is still on the screen.
    if (slot) tree.passages.depart(*slot);
    slot = nullptr;
    if (next) {
        slot = next.node()->makePlace();
        slot->begin(tree, &parent);
        // After begin, as arrive looks up through the parents, and before update, so that places
        // built within find this one already arriving.
        tree.passages.arrive(*slot);
        slot->update(next.node(), environment);
    }
    tree.structureChanged();
    parent.invalidateLayout();
}

void Children::update(Place& parent, ViewTree& tree, std::span<const View> views, const EnvironmentRef& environment) {
    if (places.size() > views.size()) {
        // Views and places match by index: with three places and two views, the third departs and
        // is removed.
        for (std::size_t i = views.size(); i < places.size(); ++i) {
            if (places[i]) tree.passages.depart(*places[i]);
        }
        places.resize(views.size());
        tree.structureChanged();
        parent.invalidateLayout();
    }
    places.resize(views.size());
    for (std::size_t i = 0; i < views.size(); ++i)
        updatePlace(places[i], views[i], parent, tree, environment);
}

void Children::collectItems(std::vector<LayoutItem*>& items) const {
    // An empty view leaves an empty slot, which keeps the index of those behind it.
    for (const auto& place : places) {
        if (place) place->collectItems(items);
    }
}

StackedItems Children::bundle() const {
    std::vector<LayoutItem*> items;
    collectItems(items);
    return StackedItems(std::move(items));
}

void Children::collectViews(std::vector<Ref<UIView>>& views) const {
    for (const auto& place : places) {
        if (place) place->collectViews(views);
    }
}
