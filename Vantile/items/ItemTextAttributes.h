#pragma once

#include "gradients/Gradient.h"
#include "platform/foundation/NSRange.h"

#include <QString>

#include <variant>

class TextFontModel;

// A part of a text with a colour or a font of its own.
struct ItemTextAttributes {
    NSRange range;
    // A font that the catalogue does not know stays the text that was stored, and changes nothing.
    using Style = std::variant<QString, Gradient, Ref<TextFontModel>>;
    Style value;

    void fields(Coder& c);
    // Unknown fonts are never equal.
    bool operator==(const ItemTextAttributes& other) const;
};
