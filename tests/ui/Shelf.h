/*
 * Provides a collection view of numbered tiles that tests can scroll, select in and rearrange.
 * Shelf is its data source, delegate and drag and drop delegate at once: the cells are filled from
 * items, selections are written to log, and a drop changes items and the view together in one
 * batch. Tests read the result back through order(), which looks at the cells on screen and not at
 * items, and through said(), which empties the log.
 */
#pragma once

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

class Tile : public UICollectionViewCell {
public:
    Tile() {
        setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
        layer()->setCornerRadius(12);
        label->setTextAlignment(NSTextAlignment::center);
        label->setTextColor(UIColor::white());
        label->pinToEdges();
        contentView()->addSubview(label);
    }

    void setSelected(bool isSelected) override {
        UICollectionViewCell::setSelected(isSelected);
        layer()->setBorderColor(UIColor::white());
        // The width goes back to 0 when the tile is deselected, so a reused tile keeps no border
        // of its earlier item.
        layer()->setBorderWidth(isSelected ? 2 : 0);
    }

    const Ref<UILabel> label = make<UILabel>();
};

// An Object, so that it can travel as the dragged object and be cast back in performDrop.
struct Item : Object {
    explicit Item(const QString& name)
        : name(name) {}
    const QString name;
};

// Named tiles in a tool's sheet, whose header and foot cover 68 and 52 points.
class Shelf : public UIView,
              public UICollectionViewDataSource,
              public UICollectionViewDelegate,
              public UICollectionViewDragDelegate,
              public UICollectionViewDropDelegate {
public:
    Shelf(int count, CGSize itemSize)
        : UIView(CGRect(0, 300, 390, 544)) {
        for (int i = 0; i < count; ++i)
            items.push_back(make<Item>(QString::number(i)));
        layout->setItemSize(itemSize);
        layout->setMinimumInteritemSpacing(10);
        layout->setMinimumLineSpacing(10);
        collection->registerCell<Tile>(u"Tile"_s);
        collection->dataSource = this;
        collection->delegate = this;
        collection->setContentInset({0, 16, 0, 16});
        collection->pinToEdges();
        addSubview(collection);
        setAdditionalSafeAreaInsets({68, 0, 52, 0});
    }

    int numberOfItems(UICollectionView&, int) override { return int(items.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView& view, IndexPath item) override {
        const auto tile = view.dequeueReusableCell<Tile>(u"Tile"_s);
        tile->label->setText(items[std::size_t(item.item)]->name);
        // A set, so a tile that is reused counts once: its size is the number of different tiles
        // handed out, not of requests.
        made.insert(tile);
        return tile;
    }
    void didSelectItem(UICollectionView&, IndexPath item) override { log.append(QString::number(item.item)); }
    // The minus sets this apart from a selection: choosing 2 and then leaving it reads "2 -2".
    void didDeselectItem(UICollectionView&, IndexPath item) override { log.append(u'-' + QString::number(item.item)); }

    Ref<Object> objectForBeginningDrag(UICollectionView&, IndexPath item) override {
        // Null for the first item gives the drag no object to carry.
        return item.item == 0 ? nullptr : items[std::size_t(item.item)];
    }
    // The first one keeps its place.
    UIDropOperation dropOperation(UICollectionView&, CGPoint, std::optional<IndexPath> place) override {
        // A point over no item has no place and is refused like the first place.
        return place && place->item > 0 ? UIDropOperation::move : UIDropOperation::forbidden;
    }
    void performDrop(UICollectionView& view, UICollectionViewDropCoordinator& coordinator) override {
        if (!coordinator.destinationIndexPath || coordinator.destinationIndexPath->item == 0) return;
        const IndexPath from = coordinator.sourceIndexPath, to = *coordinator.destinationIndexPath;
        view.performBatchUpdates([&] {
            // The item is taken out before it is put in, so the target index counts in the list
            // without it: moving 1 to 3 in "0 1 2 3 4" gives "0 2 3 1 4". The view is told the
            // same two indices in the same batch, which keeps its count equal to items.
            items.erase(items.begin() + from.item);
            items.insert(items.begin() + to.item, as<Item>(coordinator.localObject));
            view.deleteItems({from});
            view.insertItems({to});
        });
        coordinator.drop(to);
    }

    // What stands in the list from left to right and down.
    QString order() const {
        // Sorted by top edge and then by left edge, which is reading order. Two cells with the
        // same origin would share a key, and only the later one would be kept.
        std::map<std::pair<double, double>, QString> names;
        for (const auto& cell : collection->visibleCells()) {
            if (!cell->isHidden()) names[{cell->frame().minY(), cell->frame().minX()}] = as<Tile>(cell)->label->text();
        }
        QStringList texts;
        for (const auto& [place, name] : names)
            texts.append(name);
        return texts.join(u' ');
    }
    QString said() { return std::exchange(log, {}).join(u' '); }

    std::vector<Ref<Item>> items;
    const Ref<UICollectionViewFlowLayout> layout = make<UICollectionViewFlowLayout>();
    // Must stay declared after layout, which its initialiser uses.
    const Ref<UICollectionView> collection = make<UICollectionView>(CGRect(), layout);
    std::set<Ref<Tile>> made;
    QStringList log;
};
