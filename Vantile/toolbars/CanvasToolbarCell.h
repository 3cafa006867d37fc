#pragma once

#include "platform/ui/UICollectionViewCell.h"

class UILabel;

// The name of a shape. The chosen one is white.
class CanvasToolbarCell final : public UICollectionViewCell {
public:
    CanvasToolbarCell();

    static CGSize sizeFor(const QString& title);

    void setTitle(const QString& title);
    void setSelected(bool isSelected) override;
    void layoutSubviews() override;

private:
    void updateLook();

    const Ref<UILabel> ratioLabel;
};
