#include "Vantile/toolbars/FontsView.h"

#include "Vantile/catalogue/ImageItemView.h"
#include "Vantile/catalogue/SimpleItemCell.h"
#include "Vantile/catalogue/model/ItemType.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/foundation/Localized.h"

#include <algorithm>
#include <cmath>

FontsView::FontsView() {
    loadItems(ItemType::text, false);
}

void FontsView::syncSelectedFont(const Font& font) {
    const Ref<FontModel> model = font.font;
    if (!model || (selectedFont && selectedFont->id == model->id)) return;
    selectedFont = model;
    currentFilter = as<TextFontModel>(model) ? FilterItem::textItems : FilterItem::staticItems;
    applyCurrentFilter();
    updateFilterMenu();
    selectCurrentItem();
}

void FontsView::markFont(const Ref<FontModel>& font) {
    selectedFont = font;
    markCurrentItem();
}

void FontsView::showText(const QString& text) {
    const auto next = text.isEmpty() ? std::nullopt : std::optional(text);
    if (std::exchange(customText, next) == next) return;
    collectionView->reloadData();
    collectionView->layoutIfNeeded();
    markCurrentItem();
}

void FontsView::configureHeader() {
    ItemsView::configureHeader();
    if (headerView()) headerView()->searchBar->setPlaceholder(localized("Search fonts"));
}

std::optional<IndexPath> FontsView::currentItemIndexPath() const {
    const auto& shown = searchedItems();
    const auto found = std::find_if(shown.begin(), shown.end(),
                                    [&](const auto& item) { return selectedFont && item->id == selectedFont->id; });
    return found == shown.end() ? std::nullopt : std::optional(IndexPath(int(found - shown.begin())));
}

Ref<UICollectionViewCell> FontsView::cellForItem(UICollectionView& list, IndexPath path) {
    const auto cell = dequeueItemCell(list, searchedItems()[std::size_t(path.item)]);
    cell->setCellType(ItemCellType::small);
    // Who looks for a font knows its name.
    cell->imageFontView->setCustomText(isSought() ? std::nullopt : customText);
    cell->configureForCurrentItem();
    return cell;
}

CGSize FontsView::sizeForItem(UICollectionView& list, const UICollectionViewFlowLayout&, IndexPath) {
    // In the panel of a small window a third would put hearts on letters.
    constexpr double smallPanel = 340;
    const int columns = list.bounds().width() < smallPanel ? 2 : 3;
    const double width = std::floor((list.bounds().width() - 8 * (columns + 1)) / columns);
    return {width, width / 2};
}

void FontsView::didSelectItem(UICollectionView&, IndexPath path) {
    selectedFont = as<FontModel>(searchedItems()[std::size_t(path.item)]);
    if (fontChanged && selectedFont) fontChanged(selectedFont);
}
