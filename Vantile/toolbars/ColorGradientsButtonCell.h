#pragma once

#include "gradients/Gradient.h"
#include "platform/ui/UICollectionViewCell.h"

#include <optional>

class UIButton;

// Leads to all colours and gradients, and wears the chosen one.
class ColorGradientsButtonCell final : public UICollectionViewCell {
public:
    ColorGradientsButtonCell();

    std::function<void()> onTap;
    void setTintGradient(const std::optional<Gradient>& gradient);

    void layoutSubviews() override;

private:
    const Ref<UIButton> button;
};
