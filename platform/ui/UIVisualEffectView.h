#pragma once

#include "platform/ui/UIBlurEffect.h"
#include "platform/ui/UIView.h"

#include <optional>

// Glass: shows what lies behind it, blurred and tinted. Corners and masks cut it like any view.
class UIVisualEffectView : public UIView {
public:
    explicit UIVisualEffectView(const std::optional<UIBlurEffect>& effect = {});

    // Without one the view is clear.
    const std::optional<UIBlurEffect>& effect() const { return glass; }
    void setEffect(const std::optional<UIBlurEffect>& effect);

    // Holds what lies on the glass.
    const Ref<UIView>& contentView() const { return content; }

private:
    std::optional<UIBlurEffect> glass;
    const Ref<UIView> content;
};
