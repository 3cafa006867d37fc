#pragma once

#include "platform/ui/UIView.h"

class UIButton;

// Symbols side by side on one surface, over the photo.
class ButtonPill final : public UIView {
public:
    static constexpr double height = 44;

    // Buttons stand apart by 8, or with this much room at both ends and none in between.
    explicit ButtonPill(double endMargin = 0);

    // `name` says what it does, for those who cannot see the symbol.
    Ref<UIButton> add(const char* symbol, const QString& name);
    static void setSymbol(UIButton& button, const char* symbol);

    // Hidden buttons take no room.
    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;

private:
    const double endMargin, spacing;
    std::vector<Ref<UIButton>> buttons;
};
