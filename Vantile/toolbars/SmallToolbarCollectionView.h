#pragma once

#include "PellamComponents/FadingView.h"

#include <variant>

class FilterBasicInfo;
class SmallToolbarCell;
class SmallToolbarCollectionCell;
class UIImage;
enum class AnimationEffect : unsigned char;
enum class SubtitlesAnimationEffect : unsigned char;

// A row of samples in the strip, from which one is chosen. The way to its number stands before them.
class SmallToolbarCollectionView final : public UIView,
                                         public UICollectionViewDataSource,
                                         public UICollectionViewDelegate {
public:
    using Item = std::variant<Ref<FilterBasicInfo>, AnimationEffect, SubtitlesAnimationEffect>;

    // The samples are made of `layerImage`. Without one they are empty.
    SmallToolbarCollectionView(std::vector<Item> items, const Ref<UIImage>& layerImage);

    // Called by a tap.
    std::function<void(int row)> handler;
    // Seen once it has an action.
    const Ref<SmallToolbarCell> toolbarActionCell;

    // The item of that kind, whatever its strength.
    void select(const Item& item);

    void layoutSubviews() override;
    int numberOfItems(UICollectionView&, int) override { return int(items.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath path) override;
    void didSelectItem(UICollectionView&, IndexPath path) override;
    void scrollViewDidScroll(UIScrollView&) override;

private:
    void showEffect(SmallToolbarCollectionCell& cell, int row);

    const std::vector<Item> items;
    const Ref<UIImage> layerImage;
    // Of the effects, as far as they were in sight.
    std::vector<Ref<UIImage>> samples;
    const Ref<components::FadingCollectionView> collectionView;
};
