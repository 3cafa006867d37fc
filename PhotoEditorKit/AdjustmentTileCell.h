#pragma once

#include "PhotoEditorKit/model/AdjustmentKind.h"
#include "platform/ui/UICollectionViewCell.h"

class RingTile;
class UILabel;

// The tile of an adjustment.
class AdjustmentTileCell final : public UICollectionViewCell {
public:
    struct Contents {
        AdjustmentKind kind = AdjustmentKind::auto_;
        double value = 0;
        bool isSelected = false;
        bool isEnabled = true;
        // The number takes the place of the symbol.
        bool showsValue = false;
        bool isAutoOn = false;
    };

    AdjustmentTileCell();

    void show(const Contents& contents);
    void layoutSubviews() override;

private:
    const Ref<RingTile> tile;
    // Where there is room.
    const Ref<UILabel> name;
};
