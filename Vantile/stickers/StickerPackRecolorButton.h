#pragma once

#include "gradients/Gradient.h"
#include "platform/ui/UIButton.h"

// Leads to the colours of a pack, and shows the one that it has.
class StickerPackRecolorButton final : public UIButton {
public:
    StickerPackRecolorButton();

    void show(const std::optional<Gradient>& color);
    void layoutSubviews() override;

private:
    const Ref<UIView> colorView;
    Ref<CALayer> swatch;
};
