#pragma once

#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIView.h"

// A ring that closes as something goes on, from the top and clockwise.
class ProgressRing final : public UIView {
public:
    ProgressRing();

    // 0…1. The ring moves there.
    double progress() const { return arc->strokeEnd(); }
    void setProgress(double progress);

    void layoutSubviews() override;

private:
    const Ref<CAShapeLayer> groove = make<CAShapeLayer>();
    const Ref<CAShapeLayer> arc = make<CAShapeLayer>();
    const Ref<CALayer> colors;
};
