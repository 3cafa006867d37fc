#include "PhotoEditorKit/ButtonPill.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"

namespace {

constexpr double buttonWidth = 44, usualSpacing = 8;

} // namespace

ButtonPill::ButtonPill(double endMargin)
    : endMargin(endMargin)
    , spacing(endMargin > 0 ? 0 : usualSpacing) {
    setBackgroundColor(UIColor::gray(1, 0.14));
    layer()->setCornerRadius(height / 2);
}

Ref<UIButton> ButtonPill::add(const char* symbol, const QString& name) {
    const auto button = make<UIButton>(UIButtonConfiguration::barIcon());
    setSymbol(*button, symbol);
    button->setAccessibilityLabel(name);
    addSubview(button);
    buttons.push_back(button);
    invalidateIntrinsicContentSize();
    return button;
}

void ButtonPill::setSymbol(UIButton& button, const char* symbol) {
    button.setImage(UIImage::system(QString::fromLatin1(symbol), {15, UIImageSymbolWeight::medium}));
}

void ButtonPill::layoutSubviews() {
    double x = endMargin;
    for (const Ref<UIButton>& button : buttons) {
        if (button->isHidden()) continue;
        button->setFrame({x, 0, buttonWidth, height});
        x += buttonWidth + spacing;
    }
}

CGSize ButtonPill::intrinsicContentSize() const {
    const auto shown = std::ranges::count_if(buttons, [](const auto& button) { return !button->isHidden(); });
    return {double(shown) * (buttonWidth + spacing) - spacing + 2 * endMargin, height};
}
