#pragma once

#include "Vantile/video/model/CurveSpeedPreset.h"
#include "platform/ui/UIControl.h"

class CAShapeLayer;
class UIImageView;
class UILabel;

// A speed curve to choose, drawn small.
class CurvePresetCard final : public UIControl {
public:
    explicit CurvePresetCard(CurvePreset preset);

    // The chosen one has a ring.
    void setSelected(bool isSelected) override;
    // Of the steady speed: its bar is level at normal speed, and leans to the side with others.
    void setSlope(double angle);

    static constexpr double tileSize = 52;
    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;
    QString accessibilityLabel() const override;

private:
    CGPath curve() const;

    const CurvePreset preset;
    const Ref<UIView> tile, lineBar;
    const Ref<UIImageView> glyph;
    const Ref<CAShapeLayer> curveLayer;
    const Ref<UILabel> name;
};
