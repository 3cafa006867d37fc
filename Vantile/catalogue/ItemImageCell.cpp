#include "Vantile/catalogue/ItemImageCell.h"

#include "OrvaneKit/BigAreaButton.h"
#include "Vantile/catalogue/ItemPreviews.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/placeHeart.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

ItemImageCell::ItemImageCell()
    : imageView(make<UIImageView>())
    , favoriteButton(make<BigAreaButton>()) {
    layer()->setCornerRadius(16);
    setClipsToBounds(true);
    setBackgroundColor(UIColor::gray(1, 0.05));
    imageView->setContentMode(UIViewContentMode::scaleAspectFill);
    imageView->setClipsToBounds(true);
    favoriteButton->setImage(UIImage::named(u"not_favoriteItemIcon"_s));
    favoriteButton->setImage(UIImage::named(u"favoriteItemIcon"_s), UIControlState::selected);
    favoriteButton->setAccessibilityLabel(u"heart"_s);
    // The heart stands on any picture.
    favoriteButton->layer()->setShadowOpacity(0.6);
    favoriteButton->layer()->setShadowRadius(1);
    favoriteButton->layer()->setShadowOffset({0, 1});
    favoriteButton->on(UIControlEvents::touchUpInside, weakly(this, [](auto& self) { self.favoriteButtonPressed(); }));
    contentView()->addSubview(imageView);
    contentView()->addSubview(favoriteButton);
}

ItemImageCell::~ItemImageCell() = default;

void ItemImageCell::show(const Ref<BackgroundModel>& background) {
    item = background;
    setAccessibilityLabel(item->itemKey());
    loadItemPreview(*this, item, {}, weakly(this, [shown = item](ItemImageCell& self, const Ref<UIImage>& image) {
        if (self.item == shown) self.imageView->setImage(image);
    }));
    const auto favorites = FavoritesManager::favoriteFontNames();
    favoriteButton->setHidden(!item->isDownloaded);
    favoriteButton->setSelected(std::find(favorites.begin(), favorites.end(), item->itemKey()) != favorites.end());
}

void ItemImageCell::favoriteButtonPressed() {
    if (!item) return;
    UISelectionFeedbackGenerator().selectionChanged();
    FavoritesManager::toggleFavorite(*item);
    favoriteButton->setSelected(!favoriteButton->isSelected());
}

void ItemImageCell::setSelected(bool isSelected) {
    UICollectionViewCell::setSelected(isSelected);
    layer()->setBorderColor(UIColor::white());
    layer()->setBorderWidth(isSelected ? 4 : 0);
}

void ItemImageCell::prepareForReuse() {
    item = nullptr;
    imageView->setImage(nullptr);
    layer()->setBorderWidth(0);
}

void ItemImageCell::layoutSubviews() {
    imageView->setFrame(bounds());
    placeHeart(*favoriteButton, bounds().size, 18, 18);
}
