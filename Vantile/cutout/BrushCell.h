#pragma once

#include "MaskableView/MaskableView.h"
#include "platform/ui/UICollectionViewCell.h"

class UIImageView;
class UILabel;

// A kind of brush to choose. The chosen one for colours bears a gear: another tap leads to its colour.
class BrushCell final : public UICollectionViewCell {
public:
    BrushCell();

    void show(MaskableView::BrushKind kind, const UIColor& color, bool isOn);
    void layoutSubviews() override;

private:
    const Ref<UIView> surface;
    const Ref<UIImageView> swatch, settingsBadge;
    const Ref<UILabel> label;
};
