#pragma once

#include "PhotoEditorKit/model/AdjustmentKind.h"
#include "platform/ui/UICollectionViewCell.h"

class CAShapeLayer;
class UIImageView;
class UILabel;

// A round tile with the symbol of an adjustment. A ring around it tells how far that goes: clockwise and yellow for
// more, the other way and grey for less.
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

        bool operator==(const Contents&) const = default;
    };

    AdjustmentTileCell();

    void show(const Contents& contents);
    void layoutSubviews() override;

private:
    void drawRing();

    const Ref<CAShapeLayer> surface, track, progress;
    const Ref<UIImageView> icon;
    const Ref<UILabel> number;
    std::optional<Contents> shown;
};
