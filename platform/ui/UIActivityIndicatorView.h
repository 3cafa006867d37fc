#pragma once

#include "platform/ui/UIView.h"

class CAShapeLayer;

// An open ring that turns while something is under way.
class UIActivityIndicatorView : public UIView {
public:
    explicit UIActivityIndicatorView(const UIColor& color = UIColor::white());

    const UIColor& color() const;
    void setColor(const UIColor& color);

    void startAnimating();
    // Hides it, too.
    void stopAnimating();
    bool isAnimating() const { return animates; }

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    void layoutSubviews() override;

private:
    const Ref<CAShapeLayer> ring;
    bool animates = false;
};
