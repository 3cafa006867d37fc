#pragma once

#include "platform/ui/UICollectionViewCell.h"

class UILabel;
class UIVisualEffectView;

// A word on a capsule of glass, which is brighter while it is selected.
class TitleCell final : public UICollectionViewCell {
public:
    TitleCell();

    const Ref<UILabel> titleLabel;

    // A colour takes the place of the glass.
    void setBackgroundColor(const UIColor& color) override;
    void setSelected(bool isSelected) override;
    void prepareForReuse() override;
    void layoutSubviews() override;

private:
    void updateAppearance();

    const Ref<UIVisualEffectView> blurEffectView;
    const Ref<UIView> selectionView;
};
