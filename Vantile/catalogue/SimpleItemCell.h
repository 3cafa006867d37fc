#pragma once

#include "Vantile/catalogue/ItemCell.h"

class BigAreaButton;
class ImageItemView;

// One item with a heart: a font, or a pack of stickers.
class SimpleItemCell final : public ItemCell {
public:
    SimpleItemCell();

    const Ref<ImageItemView> imageFontView;

    void setCellType(ItemCellType type) override;
    void configureForCurrentItem() override;
    void toggleFavorite();

    void prepareForReuse() override;
    void layoutSubviews() override;

protected:
    void bindDownloadState() override;

private:
    const Ref<BigAreaButton> favoriteButton;
};
