#pragma once

#include "gradients/Gradient.h"
#include "platform/ui/UICollectionViewCell.h"

class UIImageView;

// A disc in a colour, or a sign on one that leads to a colour.
class SmallColorCell final : public UICollectionViewCell {
public:
    enum class Role { none, picker, eyedropper, swatch };
    // On a phone. It fills its cell.
    static constexpr double size = 48;

    explicit SmallColorCell(const CGRect& frame = {});

    void show(Role role, const Gradient& color = {});
    void setSelected(bool isSelected) override;
    void layoutSubviews() override;

private:
    // The gap sets a chosen light colour apart from the ring.
    const Ref<UIView> disc, ring, gap;
    const Ref<UIImageView> sign;
    Ref<CALayer> color;
};
