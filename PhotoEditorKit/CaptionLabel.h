#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UIView.h"

class UILabel;

// One or a few words over the photo.
class CaptionLabel final : public UIView {
public:
    CaptionLabel();

    // Leaves by itself after some seconds; without a number it stays until it is hidden.
    void show(const QString& text, std::optional<double> seconds = {});
    void hide(double duration = 0.2);

    CGSize intrinsicContentSize() const override;

private:
    const Ref<UILabel> label;
    DispatchWorkItem hiding;
};
