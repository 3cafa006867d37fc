#include "Vantile/toolbars/BackdropsView.h"

#include "Vantile/catalogue/CollectionItemCell.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/fetchItem.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/toolbars/ColorGradientsButtonCell.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double gap = 8, buttonHeight = 48, packHeight = 136, slideSeconds = 0.25;
const QString buttonCell = u"ColorGradientsButtonCell"_s, packCell = u"CollectionItemCell"_s;
// How stored pages name a backdrop that is a colour.
const QString colorBackground = u"CustomBackground"_s;

} // namespace

BackdropsView::BackdropsView()
    : colorPickerView(make<ColorPickerView>()) {
    setClipsToBounds(true);
    collectionView->registerCell<ColorGradientsButtonCell>(buttonCell);
    collectionView->registerCell<CollectionItemCell>(packCell);
    collectionView->setContentInset({gap, 0, gap, 0});
    collectionView->allowsSelection = false;

    const Ref<Items> catalogue = ItemsManager::shared()->items;
    items.assign(catalogue->backgrounds.begin(), catalogue->backgrounds.end());
    filterItems = FilterItems{{FilterItem::all}, tagFilters(catalogue->tags->backgroundTags)};
    applyCurrentFilter();

    colorPickerView->chosen =
        weakly(this, [](BackdropsView& self, const std::optional<Gradient>& color) { self.colorChosen(color); });
    fullScreen = colorPickerView->requestsFullScreen.publisher().dropFirst().sink(
        weakly(this, [](BackdropsView& self, bool isWanted) { self.requestsFullScreen = isWanted; }));
    colorPickerView->setHidden(true);
    addSubview(colorPickerView);
}

BackdropsView::~BackdropsView() = default;

// What is chosen

void BackdropsView::setSelectedBackground(const Ref<Backdrop>& backdrop) {
    selected = backdrop;
    const Ref<ItemModel> background = backdrop ? backdrop->itemModel() : nullptr;
    const std::optional<Gradient> gradient = backdrop ? backdrop->gradient.get() : std::nullopt;
    for (const Ref<ListCell>& cell : collectionView->visibleCells()) {
        if (const auto pack = as<CollectionItemCell>(cell)) {
            pack->selectedItem = background;
            pack->scheduleSelectCurrentItem();
        } else {
            as<ColorGradientsButtonCell>(cell)->setTintGradient(gradient);
        }
    }
    // After undo it is another one.
    if (colorPickerVisible && gradient != colorPickerView->currentColor()) colorPickerView->setCurrentColor(gradient);
}

std::optional<IndexPath> BackdropsView::currentItemIndexPath() const {
    if (!selected) return std::nullopt;
    if (selected->gradient.get()) return hasColorButton() ? std::optional(IndexPath(0)) : std::nullopt;
    const auto& packs = searchedItems();
    const Ref<ItemModel> background = selected->itemModel();
    const auto pack = std::ranges::find_if(
        packs, [&](const Ref<ItemModel>& each) { return background && each->id == background->id; });
    if (pack == packs.end()) return std::nullopt;
    return IndexPath(int(pack - packs.begin()), packSection());
}

void BackdropsView::select(const Ref<Backdrop>& backdrop) {
    setSelectedBackground(backdrop);
    if (backgroundChanged) backgroundChanged(backdrop);
}

void BackdropsView::itemPressed(const Ref<ItemModel>& item) {
    if (const auto background = as<BackgroundModel>(item))
        select(make<Backdrop>(background, std::nullopt, background->tintColor()));
}

void BackdropsView::colorChosen(const std::optional<Gradient>& color) {
    select(color ? make<Backdrop>(make<BackgroundModel>(colorBackground, colorBackground), color) : nullptr);
}

// The list

int BackdropsView::numberOfItems(UICollectionView&, int section) {
    return section < packSection() ? 1 : int(searchedItems().size());
}

Ref<UICollectionViewCell> BackdropsView::cellForItem(UICollectionView& list, IndexPath path) {
    if (path.section < packSection()) {
        const auto cell = list.dequeueReusableCell<ColorGradientsButtonCell>(buttonCell);
        cell->setTintGradient(selected ? selected->gradient.get() : std::nullopt);
        cell->onTap = weakly(this, [](BackdropsView& self) { self.setShowsColorPicker(true); });
        return cell;
    }
    const Ref<ItemModel> pack = searchedItems()[std::size_t(path.item)];
    fetchPreview(pack);
    const auto cell = list.dequeueReusableCell<CollectionItemCell>(packCell);
    cell->setCellType(ItemCellType::small);
    cell->aspectRatio = 1;
    cell->isWhole = UIScreen::main().isWide();
    cell->currentItem = pack;
    cell->selectedItem = selected ? selected->itemModel() : nullptr;
    cell->itemPressed = weakly(this, [](BackdropsView& self, const Ref<ItemModel>& item) { self.itemPressed(item); });
    cell->configureForCurrentItem();
    return cell;
}

CGSize BackdropsView::sizeForItem(UICollectionView& list, const UICollectionViewFlowLayout&, IndexPath path) {
    const double width = list.bounds().width();
    if (path.section < packSection()) return {width, buttonHeight};
    if (!UIScreen::main().isWide()) return {width, packHeight};
    const auto pack = as<BackgroundPackModel>(searchedItems()[std::size_t(path.item)]);
    return {width, CollectionItemCell::wholeHeight(pack->backgrounds.size(), width)};
}

// The colours

void BackdropsView::setShowsColorPicker(bool shows) {
    if (shows == colorPickerVisible || !window()) return;
    colorPickerVisible = shows;
    if (shows) {
        if (headerView()) headerView()->searchBar->resignFirstResponder();
        colorPickerView->setCurrentColor(selected ? selected->gradient.get() : std::nullopt);
        colorPickerView->setHidden(false);
    }
    configureHeader();
    UIView::animate(
        slideSeconds, [self = Ref(this)] { self->placeFaces(); },
        [self = Ref(this)](bool) { self->colorPickerView->setHidden(!self->colorPickerVisible); });
}

void BackdropsView::placeFaces() {
    const CGRect room = bounds();
    collectionView->setFrame(room.offsetBy(colorPickerVisible ? -room.width() : 0, 0));
    collectionView->setAlpha(colorPickerVisible ? 0 : 1);
    colorPickerView->setFrame(room.offsetBy(colorPickerVisible ? 0 : room.width(), 0));
}

void BackdropsView::layoutSubviews() {
    BaseItemsView::layoutSubviews();
    placeFaces();
}

void BackdropsView::configureHeader() {
    const Ref<ToolbarHeaderView>& header = headerView();
    if (!header) return;
    header->resetHeader();
    if (colorPickerVisible) {
        colorPickerView->setHeaderView(header);
        colorPickerView->configureHeader();
        header->setAction({}, UIImage::system(u"arrow.backward"_s, symbolBox(20)), localized("editor.back"),
                          weakly(this, [](BackdropsView& self) { self.setShowsColorPicker(false); }));
        return;
    }
    BaseItemsView::configureHeader();
    updateFilterMenu();
    header->searchBar->setPlaceholder(localized("Search backdrops"));
    header->setAction({}, UIImage::named(u"toolbarClear"_s), localized("stickers.clear"),
                      weakly(this, [](BackdropsView& self) { self.select(nullptr); }));
}
