#pragma once

#include "Vantile/items/TextCase.h"
#include "platform/graphics/TextAttributes.h"

#include <optional>

// A text whose look is changed while it is typed.
class FastFontUpdateDelegate {
public:
    // `updateAlignment` and `updateTextCase` go on to the next value, unless one is given.
    virtual void updateAlignment(const std::optional<NSTextAlignment>& alignment) = 0;
    virtual void updateTextCase(const std::optional<TextCase>& textCase) = 0;
    virtual void updateLetterSpacing(double spacing) = 0;
    virtual void updateLineSpacing(double spacing) = 0;

protected:
    ~FastFontUpdateDelegate() = default;
};
