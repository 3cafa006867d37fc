/*
 * Shows a view for each entry of a list and keeps the place of an entry across updates by its
 * identity. The node owns the entries and numbers equal identities to tell them apart. At each
 * apply the place matches the new identities with the former ones, moves known places over, makes
 * the missing ones and drops the rest, then lets each build its view by index. It has no layout of
 * its own and hands the items and views of its entries on in list order.
 */
#include "platform/declarative/ForEach.h"

#include "platform/declarative/BuiltPlace.h"
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/ScrollTarget.h"
#include "platform/declarative/ViewTree.h"

#include <QHash>

#include <map>
#include <numeric>

namespace {

class ForEachNode final : public Node {
public:
    explicit ForEachNode(std::unique_ptr<ListEntries> given)
        : entries(std::move(given)) {
        QHash<Identity, int> seen;
        seen.reserve(qsizetype(entries->ids.size()));
        // Equal ids are told apart by a count: a, b, a get 0, 0, 1. The count is looked up before
        // the number is written, so equal ids share one counter. Without this the map in apply
        // would match two entries to one place.
        for (Identity& id : entries->ids)
            id.repetition = seen[id]++;
    }
    std::unique_ptr<Place> makePlace() const override;
    const ListEntries* listEntries() const override { return entries.get(); }

    // Menus take the built entries directly, without making places for them.
    void addTo(MenuContents& menu) const override {
        for (std::size_t i = 0; i < entries->ids.size(); ++i)
            menu.add(entries->build(i));
    }

    const std::unique_ptr<ListEntries> entries;
};

class EntryPlace final : public BuiltPlace {
public:
    void show(const std::shared_ptr<const Node>& list, std::size_t next, const EnvironmentRef& around) {
        // Set before the update, because contents reads it to build the view.
        index = next;
        update(list, around);
    }

protected:
    View contents() override { return as<ForEachNode>().entries->build(index); }

private:
    std::size_t index = 0;
};

class ForEachPlace final : public Place, public ScrollTarget {
public:
    // The tree holds a plain pointer to this place from the first apply on.
    ~ForEachPlace() override { std::erase(tree->scrollTargets, this); }
    std::optional<CGRect> reveal(const Identity& id, UIScrollView& in) override {
        const auto found =
            std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.id == id; });
        return found == entries.end() ? std::nullopt : frameIn(in, *found->place);
    }
    void collectItems(std::vector<LayoutItem*>& items) override {
        for (const Entry& entry : entries)
            entry.place->collectItems(items);
    }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        for (const Entry& entry : entries)
            entry.place->collectViews(views);
    }

protected:
    void apply(const Node* first) override {
        // Without a former node this is the first apply, so the place is registered just once.
        if (!first) tree->scrollTargets.push_back(this);
        const std::vector<Identity>& ids = as<ForEachNode>().entries->ids;
        std::vector<Entry> former = std::exchange(entries, {});
        std::map<Identity, std::size_t> places;
        for (std::size_t i = 0; i < former.size(); ++i)
            places[former[i].id] = i;
        // Stays true only if the counts agree and each id is found at its former index; a, b
        // turned into b, a is a change although both are known.
        bool isSameOrder = former.size() == ids.size();
        for (std::size_t i = 0; i < ids.size(); ++i) {
            const auto known = places.find(ids[i]);
            if (known == places.end()) {
                entries.push_back({ids[i], std::make_unique<EntryPlace>()});
                entries.back().place->begin(*tree, this);
                tree->passages.arrive(*entries.back().place);
            } else {
                // Leaves an empty pointer in the former list, by which the loop below tells kept
                // places from those that are gone.
                entries.push_back(std::move(former[known->second]));
            }
            isSameOrder = isSameOrder && known != places.end() && known->second == i;
        }
        for (const Entry& gone : former) {
            // Reported while the place still exists; it is destroyed by the clear that follows.
            if (gone.place) tree->passages.depart(*gone.place);
        }
        former.clear();
        // With the same entries in the same order the list itself needs no new layout, and only
        // their contents are updated.
        if (!isSameOrder) {
            tree->structureChanged();
            invalidateLayout();
        }
        // Kept places are shown again too, since the index or the data behind an unchanged id may
        // be different now.
        for (std::size_t i = 0; i < entries.size(); ++i)
            entries[i].place->show(node, i, surroundings);
    }
    // The entries are collected as items themselves, so the list has no size to give.
    CGSize measure(const Proposal&) override { return {}; }
    void arrange(const CGRect&, const Proposal&) override {}

private:
    struct Entry {
        Identity id;
        std::unique_ptr<EntryPlace> place;
    };
    std::vector<Entry> entries;
};

std::unique_ptr<Place> ForEachNode::makePlace() const {
    return std::make_unique<ForEachPlace>();
}

} // namespace

View ForEach(std::unique_ptr<ListEntries> entries) {
    return View(std::make_shared<ForEachNode>(std::move(entries)));
}

View ForEach(int count, std::function<View(int index)> build) {
    // A negative count gives an empty list.
    std::vector<int> numbers(std::max(count, 0));
    std::iota(numbers.begin(), numbers.end(), 0);
    // Each number is its own id: going from 3 to 5 keeps the places of 0 to 2 and adds two at the
    // end.
    return ForEach(numbers, std::identity(), std::move(build));
}
