#include "Vantile/catalogue/SimpleItemCell.h"

#include "OrvaneKit/BigAreaButton.h"
#include "Vantile/catalogue/ImageItemView.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/placeHeart.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

Ref<UIImage> heart(const char* name) {
    return UIImage::named(QString::fromLatin1(name))->withRenderingMode(UIImageRenderingMode::alwaysTemplate);
}

} // namespace

SimpleItemCell::SimpleItemCell()
    : imageFontView(make<ImageItemView>())
    , favoriteButton(make<BigAreaButton>()) {
    static const Ref<UIImage> on = heart("favoriteItemIcon"), off = heart("not_favoriteItemIcon");
    tellsName = true;
    layer()->setCornerRadius(16);
    setClipsToBounds(true);
    setBackgroundColor(UIColor::gray(1, 0.05));
    favoriteButton->setImage(off);
    favoriteButton->setImage(on, UIControlState::selected);
    favoriteButton->setAccessibilityLabel(u"heart"_s);
    favoriteButton->on(UIControlEvents::touchUpInside, weakly(this, [](auto& self) { self.toggleFavorite(); }));
    contentView()->insertSubview(imageFontView, 0);
    contentView()->addSubview(favoriteButton);
}

void SimpleItemCell::setCellType(ItemCellType type) {
    ItemCell::setCellType(type);
    const bool isSmall = type == ItemCellType::small;
    layer()->setCornerRadius(isSmall ? 12 : 16);
    setBackgroundColor(isSmall ? UIColor::named(u"toolbarItemBackgroundColor"_s) : UIColor::gray(1, 0.05));
}

void SimpleItemCell::configureForCurrentItem() {
    ItemCell::configureForCurrentItem();
    if (!currentItem) return;
    const bool isLow = cellType() == ItemCellType::medium && currentItem->authorName;
    const bool isPack = bool(as<StickerPackModel>(currentItem));
    imageFontView->setPosition(isPack                               ? ItemPosition::top
                               : isLow                              ? ItemPosition::bottom
                               : cellType() == ItemCellType::normal ? ItemPosition::center
                                                                    : ItemPosition::full);
    imageFontView->setCurrentItem(currentItem);
    titleLabel->setHidden(!isPack);
    if (isPack) titleLabel->setText(currentItem->localizedName());
    titleLabel->setTextColor(showsItemBackgrounds() ? signColor() : UIColor::named(u"secondaryLabel"_s));
    setAccessibilityLabel(currentItem->localizedName());

    const auto favorites = FavoritesManager::favoriteFontNames();
    const bool isFavorite = std::find(favorites.begin(), favorites.end(), currentItem->itemKey()) != favorites.end();
    favoriteButton->setSelected(isFavorite);
    favoriteButton->setTintColor(signColor().withAlphaComponent(isFavorite ? 1 : 0.6));
}

void SimpleItemCell::bindDownloadState() {
    ItemCell::bindDownloadState();
    favoriteButton->setHidden(!currentItem || !currentItem->isDownloaded);
    imageFontView->setAlpha(!currentItem || currentItem->isDownloaded ? 1 : currentItem->isDownloading ? 0.3 : 0.55);
}

void SimpleItemCell::toggleFavorite() {
    if (!currentItem) return;
    UISelectionFeedbackGenerator().selectionChanged();
    FavoritesManager::toggleFavorite(*currentItem);
    favoriteButton->setSelected(!favoriteButton->isSelected());
    favoriteButton->setTintColor(signColor().withAlphaComponent(favoriteButton->isSelected() ? 1 : 0.6));
}

void SimpleItemCell::prepareForReuse() {
    ItemCell::prepareForReuse();
    imageFontView->setCurrentItem(nullptr);
}

void SimpleItemCell::layoutSubviews() {
    ItemCell::layoutSubviews();
    const CGSize size = bounds().size;
    imageFontView->setFrame(bounds());
    // From the middle of the heart to the corner.
    const bool isPack = !titleLabel->isHidden();
    const double corner = cellType() == ItemCellType::small    ? 12
                          : isPack                             ? 16
                          : cellType() == ItemCellType::medium ? 18
                                                               : 24;
    placeHeart(*favoriteButton, size, corner, isPack ? 14 : corner);
    titleLabel->setFrame({14, size.height - 24.5, size.width - 58, 18});
}
