#pragma once

#include "Vantile/catalogue/BaseItemsView.h"

class Backdrop;
class ColorPickerView;
struct Gradient;

// What can lie behind a page: any colour or gradient, the backgrounds of the catalogue in a row for each pack, or
// nothing.
class BackdropsView final : public BaseItemsView {
public:
    BackdropsView();
    ~BackdropsView() override;

    // A person has chosen it. None takes the backdrop away.
    std::function<void(const Ref<Backdrop>&)> backgroundChanged;

    const Ref<Backdrop>& selectedBackground() const { return selected; }
    // Tells nobody.
    void setSelectedBackground(const Ref<Backdrop>& backdrop);

    std::optional<IndexPath> currentItemIndexPath() const override;
    void configureHeader() override;
    void layoutSubviews() override;

private:
    bool hasColorButton() const { return !searchIsActive() && currentFilter.kind == FilterItem::all; }
    int packSection() const { return hasColorButton() ? 1 : 0; }
    int numberOfSections(UICollectionView&) override { return packSection() + 1; }
    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) override;

    void select(const Ref<Backdrop>& backdrop);
    void itemPressed(const Ref<ItemModel>& item);
    void colorChosen(const std::optional<Gradient>& color);

    void setShowsColorPicker(bool shows);
    void placeFaces();

    Ref<Backdrop> selected;
    // Lies right of the list, or in its place.
    const Ref<ColorPickerView> colorPickerView;
    bool colorPickerVisible = false;
    Token fullScreen;
};
