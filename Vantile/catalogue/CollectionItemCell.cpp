/*
 * Shows a pack with its title, a button for all of it and an inner list of its backgrounds: a
 * strip that scrolls sideways or, if isWhole, a grid of squares. configureForCurrentItem() fills
 * collectionItems, reloads the list and schedules the selection. Cells, taps and the selection all
 * use positions in that vector, so a change to it needs a reload. heightFor() and wholeHeight()
 * give heights that must agree with sizeForItem() and layoutSubviews().
 */
#include "Vantile/catalogue/CollectionItemCell.h"

#include "Vantile/catalogue/ItemImageCell.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UICollectionViewFlowLayout.h"
#include "platform/ui/UILabel.h"

#include <algorithm>
#include <cmath>
#include <map>

using namespace Qt::StringLiterals;

namespace {

// aroundStrip is the header of 44 and the 16 left free below the list.
constexpr double headerHeight = 44, aroundStrip = 60, gap = 8, usualMargin = 16;

// As many squares as fit beside each other, of about that size.
struct Squares {
    static constexpr double usual = 76;

    // One gap is added to the width because n squares have n − 1 gaps. A width of 375 gives 351 /
    // 84, so 4 columns, with a side of floor(351 / 4 − 8) = 79. At least one column remains, which
    // avoids a division by zero.
    explicit Squares(double width)
        : columns(std::max(int((width - 2 * usualMargin + gap) / (usual + gap)), 1))
        , side(std::floor((width - 2 * usualMargin + gap) / columns - gap)) {}

    // Must stay declared before side, which is computed from it.
    int columns;
    double side;
};

Ref<UICollectionViewFlowLayout> strip() {
    const auto layout = make<UICollectionViewFlowLayout>();
    layout->setScrollDirection(UICollectionViewFlowLayout::ScrollDirection::horizontal);
    layout->setSectionInset({0, usualMargin, 0, usualMargin});
    layout->setMinimumLineSpacing(gap);
    layout->setMinimumInteritemSpacing(gap);
    return layout;
}

} // namespace

CollectionItemCell::CollectionItemCell()
    : itemsCollectionView(make<UICollectionView>(CGRect(), strip()))
    , seeAllButton(make<UIButton>()) {
    titleLabel->setFont(UIFont::system(17, UIFont::Weight::semibold));
    titleLabel->setTextColor(UIColor::named(u"label"_s));
    itemsCollectionView->registerCell<ItemImageCell>(u"ItemImageCell"_s);
    itemsCollectionView->dataSource = this;
    itemsCollectionView->delegate = this;
    itemsCollectionView->setBackgroundColor(UIColor::clear());
    itemsCollectionView->showsHorizontalScrollIndicator = false;
    itemsCollectionView->alwaysBounceHorizontal = true;
    seeAllButton->setTitle(localized("fontList.all"));
    seeAllButton->titleLabel()->setFont(UIFont::system(13, UIFont::Weight::semibold));
    seeAllButton->setTitleColor(UIColor::named(u"secondaryLabel"_s));
    // The cell owns the button, so a strong reference in its handler would keep the cell alive
    // forever.
    seeAllButton->on(UIControlEvents::touchUpInside, weakly(this, [](CollectionItemCell& self) {
                         if (self.seeAllHandler) self.seeAllHandler(as<BackgroundPackModel>(self.currentItem));
                     }));
    contentView()->addSubview(itemsCollectionView);
    contentView()->addSubview(seeAllButton);
}

void CollectionItemCell::setMargin(double next) {
    // Stores the new margin and compares it with the old one in one step; an equal margin causes
    // no new layout.
    if (next == std::exchange(margin, next)) return;
    as<UICollectionViewFlowLayout>(itemsCollectionView->collectionViewLayout())
        ->setSectionInset({0, margin, 0, margin});
    setNeedsLayout();
}

double CollectionItemCell::heightFor(double width) {
    constexpr double inSight = 6, usualShape = 9.0 / 16;
    // Six pictures of 9:16 and the five gaps between them fill the width. At 375 each is 55.8 wide
    // and 99 high, which makes 159 in all.
    return std::floor((width - (inSight - 1) * gap) / inSight / usualShape) + aroundStrip;
}

double CollectionItemCell::wholeHeight(std::size_t pictures, double width) {
    const Squares squares(width);
    // The last row has no gap below it. At a width of 375, ten pictures take 3 rows: 60 + 3 × 87 −
    // 8 = 313.
    return aroundStrip + std::ceil(double(pictures) / squares.columns) * (squares.side + gap) - gap;
}

void CollectionItemCell::configureForCurrentItem() {
    ItemCell::configureForCurrentItem();
    using Direction = UICollectionViewFlowLayout::ScrollDirection;
    // Set each time, because a reused cell may have had the other form.
    as<UICollectionViewFlowLayout>(itemsCollectionView->collectionViewLayout())
        ->setScrollDirection(isWhole ? Direction::vertical : Direction::horizontal);
    itemsCollectionView->alwaysBounceHorizontal = !isWhole;
    const auto pack = as<BackgroundPackModel>(currentItem);
    if (!pack) return;
    // The newest favourites first. The oldest one has no lead over the others.
    const auto favorites = FavoritesManager::favoriteFontNames();
    std::map<QString, std::ptrdiff_t> ranks;
    for (std::size_t i = 0; i < favorites.size(); ++i)
        ranks.emplace(favorites[i], std::ptrdiff_t(i));
    // Equal ranks stay in the order of the pack.
    std::multimap<std::ptrdiff_t, Ref<BackgroundModel>, std::greater<>> ranked;
    // The rank is the place among the favourites, and 0 for all others. With favourites a, b, c
    // and a pack x, c, a, b the ranks are 0, 2, 0, 1, and the order becomes c, b, x, a.
    for (const Ref<BackgroundModel>& background : pack->backgrounds) {
        const auto found = ranks.find(background->itemKey());
        ranked.emplace(found == ranks.end() ? 0 : found->second, background);
    }
    collectionItems.clear();
    for (const auto& [rank, background] : ranked)
        collectionItems.push_back(background);
    titleLabel->setText(pack->localizedName());
    itemsCollectionView->reloadData();
    scheduleSelectCurrentItem();
}

void CollectionItemCell::bindDownloadState() {
    ItemCell::bindDownloadState();
    // seeAllHandler is looked at only here, so it should be set before this runs.
    seeAllButton->setHidden(!currentItem || !currentItem->isDownloaded || !seeAllHandler);
}

std::optional<IndexPath> CollectionItemCell::selectedIndexPath() const {
    if (!selectedItem) return std::nullopt;
    const auto found = std::find_if(collectionItems.begin(), collectionItems.end(), [&](const auto& background) {
        // Compared by key, so another object for the same background is found as well.
        return background->itemKey() == selectedItem->itemKey();
    });
    if (found == collectionItems.end()) return std::nullopt;
    return IndexPath(int(found - collectionItems.begin()));
}

void CollectionItemCell::scheduleSelectCurrentItem() {
    DispatchQueue::main().async(weakly(this, [](CollectionItemCell& self) {
        // Looked up when the block runs, as the cell may show another pack by then. Without a
        // match the selection is cleared and nothing scrolls.
        const auto chosen = self.selectedIndexPath();
        self.itemsCollectionView->selectItem(chosen, chosen.has_value(), ListView::ScrollPosition::centered);
    }));
}

Ref<UICollectionViewCell> CollectionItemCell::cellForItem(UICollectionView& list, IndexPath item) {
    const auto cell = list.dequeueReusableCell<ItemImageCell>(u"ItemImageCell"_s);
    cell->show(collectionItems[std::size_t(item.item)]);
    return cell;
}

CGSize CollectionItemCell::sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) {
    // The same squares as in wholeHeight(), so the rows fill the height given there.
    if (const double side = Squares(bounds().width()).side; isWhole) return {side, side};
    // Takes off what layoutSubviews() leaves around the list. The minimum of 1 keeps the size
    // positive while the cell has no height yet.
    const double height = std::max(1.0, bounds().height() - aroundStrip - authorHeight());
    return {height * aspectRatio, height};
}

void CollectionItemCell::didSelectItem(UICollectionView&, IndexPath item) {
    // A reference of its own, since the handler may lead to collectionItems being filled anew.
    const Ref<BackgroundModel> background = collectionItems[std::size_t(item.item)];
    // The first tap only starts the download; itemPressed needs a tap once it is there.
    if (!background->isDownloaded) {
        startDownload(background);
    } else if (itemPressed) {
        itemPressed(background);
    }
}

void CollectionItemCell::prepareForReuse() {
    ItemCell::prepareForReuse();
    // Otherwise the next pack would appear scrolled to where the last one was left.
    itemsCollectionView->setContentOffset({});
}

void CollectionItemCell::layoutSubviews() {
    ItemCell::layoutSubviews();
    const CGSize size = bounds().size;
    const double top = headerHeight + authorHeight(), button = seeAllButton->intrinsicContentSize().width;
    // The title ends 16 before the button: at a width of 375, a margin of 16 and a button of 40,
    // it reaches to 303 and the button starts at 319.
    titleLabel->setFrame({margin, authorHeight(), size.width - 2 * margin - usualMargin - button, headerHeight});
    seeAllButton->setFrame({size.width - margin - button, authorHeight(), button, headerHeight});
    // The list spans the full width, and the margin is an inset inside it, so pictures scroll
    // right to the edges of the cell.
    itemsCollectionView->setFrame({0, top, size.width, size.height - top - (aroundStrip - headerHeight)});
}
