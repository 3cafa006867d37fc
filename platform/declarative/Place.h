#pragma once

#include "platform/declarative/StackedItems.h"
#include "platform/declarative/View.h"

#include <memory>
#include <span>
#include <vector>

class LazyEntries;
class ListEntries;
class MenuContents;
class Place;
struct Transition;
struct UIViewAnimation;
class UIScrollView;
class UIView;
class ViewTree;

using EnvironmentRef = std::shared_ptr<const Environment>;

// What a View holds. Immutable; it is compared with its successor and then dropped.
class Node {
public:
    virtual ~Node() = default;
    virtual std::unique_ptr<Place> makePlace() const = 0;
    // Whether the place of the former node lives on with this one.
    virtual bool continues(const Node& former) const;
    // Whether it shows the same as a former node of its kind.
    virtual bool equals(const Node& /*former*/) const { return false; }
    // What a menu shows of it: texts, symbols, and entries for buttons.
    virtual void addTo(MenuContents&) const {}

    // For lazy lists. The entries that can be built one by one:
    virtual const ListEntries* listEntries() const { return nullptr; }
    // Adds the views that stand for this one, if there are any such.
    virtual bool addEntriesTo(LazyEntries&, quint64 /*path*/) const { return false; }
    virtual int gridColumns() const { return 1; }
};

// Where a node stands on the screen. It outlives its nodes: state, subscriptions, measures and classic views are here.
class Place : public LayoutItem {
public:
    Place() = default;
    Place(const Place&) = delete;
    Place& operator=(const Place&) = delete;
    virtual ~Place();

    void begin(ViewTree& tree, Place* parent);
    // Takes on the next node and what is around it; nothing happens if both show what is there.
    void update(const std::shared_ptr<const Node>& next, const EnvironmentRef& around);

    const Node* currentNode() const { return node.get(); }
    Place* parent() const { return above; }
    int depth() const { return level; }
    // Whether it is in sight, apart from what covers the whole tree.
    bool isPresent() const;

    // The views that stand for this one in a layout: itself, or those that a group hands on.
    virtual void collectItems(std::vector<LayoutItem*>& items) { items.push_back(this); }
    // The classic views by which it is seen, from back to front.
    virtual void collectViews(std::vector<Ref<UIView>>& views) = 0;

    CGSize size(const Proposal& proposal) final;
    void place(CGPoint origin, const Proposal& proposal) final;
    // In the classic view that holds it.
    const CGRect& frame() const { return area; }

    // Call when the size of the view, or of something within it, may have changed.
    void invalidateLayout();

    // A value that it has read is another one.
    void refreshNow();

    // How it comes and goes, if it says so.
    virtual const Transition* transition() const { return nullptr; }
    // How changes within are shown at this moment, if that is another way than elsewhere.
    virtual const UIViewAnimation* ownAnimation() const { return nullptr; }
    bool isArriving = false;

    // What the contents of a place learn of where they are, in the points of the classic view that holds them.
    struct Room {
        UIView* holder = nullptr;
        UIScrollView* scrollView = nullptr;
        // All that there is, and the part of it that no bar covers.
        CGRect full, safe;

        Room within(const CGRect& area, UIView& next) const;
    };
    virtual Room roomForContents() const { return room(); }
    Room room() const { return above ? above->roomForContents() : Room(); }
    UIScrollView* scrollView() const { return room().scrollView; }

protected:
    // Another node or another environment has come; of the first node there is no former one.
    virtual void apply(const Node* former) = 0;
    virtual CGSize measure(const Proposal& proposal) = 0;
    virtual void arrange(const CGRect& area, const Proposal& proposal) = 0;
    virtual void forgetItems() {}
    // Runs `work` and watches what it reads, in place of what was read before.
    void watching(const std::function<void()>& work);
    virtual void refresh() {}
    // For classic views, which may live a little longer than the place.
    std::function<void()> whileHere(std::function<void()> work);
    virtual bool showsChildren() const { return true; }

    template <class N>
    const N& as() const {
        return static_cast<const N&>(*node);
    }
    const Environment& environment() const { return *surroundings; }

    ViewTree* tree = nullptr;
    std::shared_ptr<const Node> node;
    EnvironmentRef surroundings;

private:
    struct Measured {
        Proposal proposal;
        CGSize size;
    };

    Place* above = nullptr;
    int level = 0;
    std::vector<Measured> measured;
    CGRect area;
    std::optional<Proposal> arranged;
    Tokens reads;
    std::shared_ptr<const bool> life;
    bool isOutdated = false;
};

// A view that touches a bar runs on beneath it.
CGRect spreadUnderBars(const CGRect& area, const Place::Room& around);

// The places of views that stand side by side; each is known by its position.
class Children {
public:
    void update(Place& parent, ViewTree& tree, std::span<const View> views, const EnvironmentRef& environment);
    void collectItems(std::vector<LayoutItem*>& items) const;
    void collectViews(std::vector<Ref<UIView>>& views) const;
    // All of them as one.
    StackedItems bundle() const;

    // None for an empty view.
    const std::vector<std::unique_ptr<Place>>& all() const { return places; }

private:
    std::vector<std::unique_ptr<Place>> places;
};

// Brings the place at `slot` to the next view: it goes on, ends, or a fresh one begins.
void updatePlace(std::unique_ptr<Place>& slot, const View& next, Place& parent, ViewTree& tree,
                 const EnvironmentRef& environment);

// Passes everything on to its contents: for places that only listen, remember or change the environment.
class TransparentPlace : public Place {
public:
    void collectItems(std::vector<LayoutItem*>& items) override { children.collectItems(items); }
    void collectViews(std::vector<Ref<UIView>>& views) override { children.collectViews(views); }
    const Transition* transition() const override {
        const auto& all = children.all();
        return all.size() == 1 && all.front() ? all.front()->transition() : nullptr;
    }

protected:
    // The layout asks the items instead.
    CGSize measure(const Proposal&) override { return {}; }
    void arrange(const CGRect&, const Proposal&) override {}

    void show(const View& content, const EnvironmentRef& environment) { show({&content, 1}, environment); }
    void show(std::span<const View> contents, const EnvironmentRef& environment) {
        children.update(*this, *tree, contents, environment);
    }

    Children children;
};
