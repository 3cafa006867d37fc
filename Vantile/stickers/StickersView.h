#pragma once

#include "Vantile/catalogue/ItemsView.h"
#include "Vantile/imports/StickerURL.h"

class PeelOffInteractionDelegate;
class Sticker;
class StickerModel;
class StickerPackModel;
class StickerPackView;
class SymbolStickerView;
class UISegmentedControl;

// Lets a person choose a sticker: one of the catalogue, a photo, the picture that was last copied, or a symbol. As a
// mask it may also be none, and show what lies around it.
class StickersView final : public ToolbarView, public ItemsViewDelegate {
public:
    explicit StickersView(bool includesAnimatedPacks, const Ref<UIImage>& copiedImage = nullptr);
    ~StickersView() override;

    std::function<void(const Ref<StickerModel>&)> stickerChanged;
    std::function<void(const StickerURL&)> imageChanged;
    std::function<void(const StickerURL&)> symbolChanged;

    // Follows stickers that are peeled off a pack.
    Weak<PeelOffInteractionDelegate> peelDelegate;

    // For masks.
    bool showEmptySticker = false;
    std::function<void(bool isInverted)> maskStatusChanged;
    void setMaskIsInverted(bool isInverted);

    // Shows the pack or the symbol that the element has now, or else all packs.
    void setSticker(const Ref<Sticker>& sticker);
    // The same, but a list in which it stands stays where it is.
    void markSticker(const Ref<Sticker>& sticker);
    void showPack(const Ref<StickerPackModel>& pack, bool animated);
    void showSymbol(const SymbolStickerID& symbol, bool animated);
    bool goBack() override;

    const Ref<ItemsView> itemsView;

    bool usesHeader() const override { return true; }
    void setHeaderView(const Ref<ToolbarHeaderView>& header) override;
    void configureHeader() override { updateHeader(); }
    void layoutSubviews() override;

    Ref<UICollectionViewCell> customItemCell(UICollectionView& list, IndexPath item) override;

private:
    enum class SpecialCell { image, photo, symbol };

    void updateHeader();
    void updateHeaderAction();
    void chooseInverted(bool isInverted);
    // Slides in from the right; the list goes out to the left.
    void open(const Ref<ToolbarView>& view, bool animated);
    void close();
    // The keys go back to the list, too.
    void leave();
    void itemChosen(const Ref<ItemModel>& item);
    void specialCellPressed(SpecialCell cell);
    void pickPhoto();
    void pickSymbol();

    const Ref<UIImage> copiedImage;
    std::vector<SpecialCell> specialCells;
    const Ref<UISegmentedControl> maskInvertControl;
    Ref<StickerModel> selectedSticker;
    // Lies over the list.
    Ref<ToolbarView> opened;
    // By a click or a key, not because the element has something of it.
    bool isOpenedByHand = false;
};
