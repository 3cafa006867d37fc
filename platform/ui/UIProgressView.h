#pragma once

#include "platform/ui/UIView.h"

// How far something has come.
class UIProgressView : public UIView {
public:
    UIProgressView();

    double progress() const { return part; }
    // 0…1
    void setProgress(double progress, bool animated = false);
    void setProgressTintColor(const UIColor& color) { bar->setBackgroundColor(color); }

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;

private:
    const Ref<UIView> bar;
    double part = 0;
};
