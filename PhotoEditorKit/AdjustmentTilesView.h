#pragma once

#include "PhotoEditorKit/model/AdjustmentValues.h"
#include "platform/ui/UICollectionView.h"

class AdjustmentTileCell;
class AdjustmentTilesView;

class AdjustmentTilesViewDelegate {
public:
    virtual void didSelect(AdjustmentTilesView& tiles, AdjustmentKind kind) = 0;
    // The tile that was selected already.
    virtual void didReselect(AdjustmentTilesView& tiles, AdjustmentKind kind) = 0;

protected:
    ~AdjustmentTilesViewDelegate() = default;
};

// A tile for each adjustment. The selected one moves to the middle, above the mark of the ruler.
class AdjustmentTilesView final : public UIView, public UICollectionViewDataSource, public UICollectionViewDelegate {
public:
    AdjustmentTilesView();

    Weak<AdjustmentTilesViewDelegate> delegate;

    AdjustmentKind selectedKind() const { return selected; }
    void select(AdjustmentKind kind, bool scrolls);
    void setValues(const AdjustmentValues& values, bool isAutoOn);
    // What the ruler says meanwhile, in place of the selected tile's symbol; nothing when it rests.
    void setLiveValue(std::optional<double> value);

    void layoutSubviews() override;
    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

private:
    void refresh();
    void fill(AdjustmentTileCell& cell, AdjustmentKind kind) const;

    const Ref<UICollectionViewFlowLayout> layout;
    const Ref<UICollectionView> collection;
    AdjustmentKind selected = AdjustmentKind::exposure;
    AdjustmentValues values;
    bool isAutoOn = false;
    std::optional<double> liveValue;
};
