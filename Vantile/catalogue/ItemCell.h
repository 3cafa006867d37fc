#pragma once

#include "platform/ui/UICollectionViewCell.h"

class DownloadSigns;
class ItemModel;
class UIButton;
class UIImageView;
class UILabel;

// How much room a cell has for what it tells beside the picture.
enum class ItemCellType { normal, light, small, medium };

// Shows an item of the catalogue and its way from the server. Set the type and the item, then configure the cell.
class ItemCell : public UICollectionViewCell {
public:
    ItemCell();
    ~ItemCell() override;

    ItemCellType cellType() const { return type; }
    virtual void setCellType(ItemCellType type);
    // Shows a frame when it is chosen.
    bool isSelectable = true;
    Ref<ItemModel> currentItem;
    // Opens an item of the cell, now or when it has arrived.
    std::function<void(const Ref<ItemModel>&)> itemPressed;

    virtual void configureForCurrentItem();
    // Opens the item when it is here or, if that is what a person has tapped, a part of it.
    void startDownload(const Ref<ItemModel>& part = nullptr);
    void openAuthorPage();
    // 1: liked, 2: disliked, 0: neither.
    void setLikeStatus(int status);

    void setSelected(bool isSelected) override;
    void prepareForReuse() override;
    void layoutSubviews() override;

protected:
    // Follows the item's download from now on. Only the cell that was bound last does.
    virtual void bindDownloadState();
    virtual void updateSelectionAppearance();
    // A tap anywhere on the cell means the whole item.
    virtual bool isOneTarget() const { return true; }
    // Of texts and signs on the item.
    UIColor signColor() const;
    double authorHeight() const;

    const Ref<UILabel> titleLabel;

private:
    void showAuthor();
    void showBadge();

    // Most items are here: their cells do without these.
    Ref<DownloadSigns> download;
    Ref<UIButton> authorButton;
    Ref<UIImageView> badgeImageView;
    ItemCellType type = ItemCellType::normal;
};
