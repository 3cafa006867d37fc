#pragma once

#include "platform/ui/UIButton.h"

// A word over a photo, on its own surface: the way out of the screen, or on.
constexpr double capsuleButtonHeight = 36;

inline Ref<UIButton> capsuleButton(const QString& title, UIFont::Weight weight) {
    UIButtonConfiguration look;
    look.font = UIFont::system(16, weight);
    look.backgroundColor = UIColor::gray(1, 0.14);
    look.cornerRadius = capsuleButtonHeight / 2;
    look.contentInsets = {6, 18, 6, 18};
    look.minimumSize = {0, capsuleButtonHeight};
    return make<UIButton>(look, title);
}

// The step that the screen is about.
inline void setColors(UIButton& button, const UIColor& background, const UIColor& text) {
    UIButtonConfiguration look = *button.configuration();
    look.backgroundColor = background;
    look.foregroundColor = text;
    button.setConfiguration(look);
}
