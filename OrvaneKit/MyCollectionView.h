/*
 * Shows a vector of items in one section, with closures from the caller that fill cells, answer
 * selections and give sizes. The constructor moves the items into a shared vector, registers the
 * cell class and installs delegate closures that read this vector. `update` replaces its contents
 * and reloads, so the closures need not be set again.
 */
#pragma once

#include "OrvaneKit/CollectionViewDelegate.h"
#include "platform/ui/UICollectionView.h"

using namespace Qt::StringLiterals;

struct CollectionArrangement {
    UICollectionViewFlowLayout::ScrollDirection scrollDirection = UICollectionViewFlowLayout::ScrollDirection::vertical;
    double minimumLineSpacing = 0, minimumItemSpacing = 0;
    // A row that has room stands in the middle.
    bool centredItems = false;
};

// One section of items of one kind in cells of one kind.
template <class Item, class Cell>
class MyCollectionView final : public UICollectionView {
public:
    MyCollectionView(std::vector<Item> items, const CollectionArrangement& arrangement,
                     std::function<void(const Item&, Cell&, IndexPath)> cellForRow,
                     std::function<void(const Item&, IndexPath)> didSelect, std::function<CGSize(const Item&)> itemSize)
        : UICollectionView({}, layoutFor(arrangement))
        , items(std::make_shared<std::vector<Item>>(std::move(items))) {
        registerCell<Cell>(u"Cell"_s);
        showsVerticalScrollIndicator = showsHorizontalScrollIndicator = false;
        alwaysBounceVertical = true;
        updateWithHandler(*this, [&](CollectionViewDelegate& on) {
            // `this->` matters: the bare name is the parameter, which has been moved from already.
            // Capturing the shared vector lets later updates be seen.
            const auto item = [all = this->items](IndexPath place) -> const Item& {
                return (*all)[std::size_t(place.item)];
            };
            // Weak, so that closures installed on the view do not hold the view itself and keep it
            // alive.
            const Weak<MyCollectionView> view(this);
            on.numberOfItemsInSection = [all = this->items](int) { return int(all->size()); };
            on.cellForItemAt = [=](IndexPath place) -> Ref<UICollectionViewCell> {
                const auto cell = view.lock()->template dequeueReusableCell<Cell>(u"Cell"_s);
                cellForRow(item(place), *cell, place);
                return cell;
            };
            on.didSelectItemAt = [=](IndexPath place) { didSelect(item(place), place); };
            on.sizeForItemAt = [=](IndexPath place) { return itemSize(item(place)); };
            if (arrangement.centredItems) on.insetForSectionAt = [view](int) { return view.lock()->centring(); };
        });
    }

    // Writes into the vector that the closures share; a new vector would leave them with the old
    // items. References to earlier items end here.
    void update(std::vector<Item> next) {
        *items = std::move(next);
        // Only after the exchange, so that the list asks for the counts and cells of the new
        // items.
        reloadData();
    }

private:
    // Static, as it runs for the base class before the members of this one exist.
    static Ref<UICollectionViewLayout> layoutFor(const CollectionArrangement& arrangement) {
        const auto layout = make<UICollectionViewFlowLayout>();
        layout->setScrollDirection(arrangement.scrollDirection);
        layout->setMinimumLineSpacing(arrangement.minimumLineSpacing);
        layout->setMinimumInteritemSpacing(arrangement.minimumItemSpacing);
        return layout;
    }

    // By the room that items of the layout's own size would take, with air between them.
    UIEdgeInsets centring() const {
        // With no items the total would be -20, and each side would get half the width and 10
        // more.
        if (items->empty()) return {};
        constexpr double air = 20, least = 40;
        const auto& layout = static_cast<const UICollectionViewFlowLayout&>(*collectionViewLayout());
        const double count = double(items->size());
        const double total = (layout.itemSize().width + layout.minimumInteritemSpacing()) * count + air * (count - 1);
        const double available = frame().width() - contentInset().left - contentInset().right;
        // Three items of 50 with a spacing of 10 count (50 + 10) * 3 + 20 * 2 = 220; with 320
        // available, each side gets 50. Where the total does not fit, each side gets 40.
        const double side = total < available ? (available - total) / 2 : least;
        return {0, side, 0, side};
    }

    const std::shared_ptr<std::vector<Item>> items;
};
