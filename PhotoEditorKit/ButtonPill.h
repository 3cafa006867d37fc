#pragma once

#include "platform/ui/UIView.h"

class UIButton;

// Symbols side by side on one surface, over the photo.
class ButtonPill final : public UIView {
public:
    static constexpr double height = 44;

    ButtonPill();

    // `name` says what it does, for those who cannot see the symbol.
    Ref<UIButton> add(const char* symbol, const QString& name);
    static void setSymbol(UIButton& button, const char* symbol);

    CGSize intrinsicContentSize() const override;

private:
    std::vector<Ref<UIButton>> buttons;
};
