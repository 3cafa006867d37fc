#pragma once

#include "PellamFoundation/Clamping.h"
#include "platform/ui/UIView.h"

class CAShapeLayer;
class UIActivityIndicatorView;

// A ring that fills clockwise from the top. Without any progress a spinner turns in its middle.
class CircularProgressView final : public UIView {
public:
    explicit CircularProgressView(const CGRect& frame = {});

    // 0…1. Its changes are shown as movements.
    double progress() const { return part; }
    void setProgress(double progress);
    void setProgressLineColor(const UIColor& color);
    void setProgressLineWidth(double width);

    void layoutSubviews() override;
    void display() override;

private:
    const Ref<CAShapeLayer> whole, ring;
    const Ref<UIActivityIndicatorView> spinner;
    Clamping<double> part{1, {0, 1}};
};
