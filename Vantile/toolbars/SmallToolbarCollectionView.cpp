#include "Vantile/toolbars/SmallToolbarCollectionView.h"

#include "Vantile/items/AnimationEffect.h"
#include "Vantile/items/FilterBasicInfo.h"
#include "Vantile/subtitles/panels/effectLook.h"
#include "Vantile/toolbars/SmallToolbarCell.h"
#include "Vantile/toolbars/SmallToolbarCollectionCell.h"
#include "Vantile/toolbars/effectSample.h"
#include "animated-image/ZqImage.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Cell = SmallToolbarCollectionCell;

const QString cellName = u"SmallToolbarCollectionCell"_s;

Ref<UICollectionViewFlowLayout> row() {
    constexpr double gap = 8;
    const auto layout = make<UICollectionViewFlowLayout>();
    layout->setScrollDirection(UICollectionViewFlowLayout::ScrollDirection::horizontal);
    layout->setItemSize({Cell::width, Cell::height});
    layout->setMinimumLineSpacing(gap);
    layout->setSectionInset({0, gap, 0, gap});
    return layout;
}

bool isSame(const SmallToolbarCollectionView::Item& one, const SmallToolbarCollectionView::Item& other) {
    const auto* effect = std::get_if<Ref<FilterBasicInfo>>(&one);
    const auto* otherEffect = std::get_if<Ref<FilterBasicInfo>>(&other);
    return effect && otherEffect ? (*effect)->isSameKind(**otherEffect) : one == other;
}

} // namespace

SmallToolbarCollectionView::SmallToolbarCollectionView(std::vector<Item> items, const Ref<UIImage>& layerImage)
    : toolbarActionCell(make<SmallToolbarCell>())
    , items(std::move(items))
    , layerImage(layerImage)
    , samples(this->items.size())
    , collectionView(make<components::FadingCollectionView>(CGRect(), row())) {
    toolbarActionCell->setShowSeparator(false);
    toolbarActionCell->setTintColor(UIColor::named(u"premium_subtitles"_s));
    collectionView->registerCell<Cell>(cellName);
    collectionView->setLeftToRight(true);
    collectionView->showsHorizontalScrollIndicator = false;
    collectionView->dataSource = this;
    collectionView->delegate = this;
    addSubview(toolbarActionCell);
    addSubview(collectionView);
}

void SmallToolbarCollectionView::select(const Item& item) {
    const auto found = std::ranges::find_if(items, [&](const Item& each) { return isSame(each, item); });
    const auto selected = found == items.end() ? std::nullopt : std::optional(IndexPath(int(found - items.begin())));
    if (!selected || !collectionView->indexPathsForSelectedItems().contains(*selected))
        collectionView->selectItem(selected, window() != nullptr, ListView::ScrollPosition::centered);
    if (const auto* effect = std::get_if<Ref<FilterBasicInfo>>(&item))
        toolbarActionCell->setEnabled((*effect)->showsValue());
}

void SmallToolbarCollectionView::layoutSubviews() {
    const bool hasAction = toolbarActionCell->action() != nullptr;
    const double left = hasAction ? SmallToolbarCell::side : 0;
    toolbarActionCell->setHidden(!hasAction);
    collectionView->setFrame({left, 0, bounds().width() - left, bounds().height()});
    collectionView->layoutIfNeeded();
    scrollViewDidScroll(*collectionView);
}

// Only where there is more to come.
void SmallToolbarCollectionView::scrollViewDidScroll(UIScrollView&) {
    constexpr double longest = 24;
    const double before = collectionView->contentOffset().x;
    const double after = collectionView->contentSize().width - collectionView->bounds().width() - before;
    collectionView->setFadeTop(std::clamp(before, 0.0, longest));
    collectionView->setFadeBottom(std::clamp(after, 0.0, longest));
}

Ref<UICollectionViewCell> SmallToolbarCollectionView::cellForItem(UICollectionView& list, IndexPath path) {
    const auto cell = list.dequeueReusableCell<Cell>(cellName);
    const Item& item = items[std::size_t(path.item)];
    const auto* animation = std::get_if<AnimationEffect>(&item);
    if (const auto* effect = std::get_if<SubtitlesAnimationEffect>(&item)) {
        cell->setAccessibilityLabel(effectTitle(*effect));
        cell->showSample(layerImage);
        cell->playOver(ZqImage::named(effectPreview(*effect)));
    } else if (!animation) {
        showEffect(*cell, path.item);
    } else if (*animation == AnimationEffect::none) {
        cell->showNone();
    } else {
        cell->play(*animation, layerImage);
    }
    return cell;
}

void SmallToolbarCollectionView::showEffect(Cell& cell, int row) {
    const auto& effect = std::get<Ref<FilterBasicInfo>>(items[std::size_t(row)]);
    cell.setAccessibilityLabel(effect->tipText());
    if (!effect->isActive() || !layerImage) return cell.showNone();
    if (const Ref<UIImage>& sample = samples[std::size_t(row)]) return cell.showSample(sample);
    makeEffectSample(*effect, layerImage, Cell::width,
                     weakly(this, [row](SmallToolbarCollectionView& self, const Ref<UIImage>& sample) {
                         self.samples[std::size_t(row)] = sample;
                         if (const auto shown = as<Cell>(self.collectionView->cellForItem(IndexPath(row))))
                             shown->showSample(sample);
                     }));
}

void SmallToolbarCollectionView::didSelectItem(UICollectionView&, IndexPath path) {
    if (handler) handler(path.item);
}
