#pragma once

#include "platform/foundation/NSRange.h"

#include <QString>

#include <functional>

class UITextField;

// What a text field tells and asks. Where there is no closure, everything is allowed.
struct TextFieldDelegate {
    std::function<bool()> shouldBeginEditing;
    std::function<void()> didBeginEditing;
    std::function<bool()> shouldEndEditing;
    std::function<void()> didEndEditing;
    std::function<bool(NSRange, const QString& replacement)> shouldChangeCharacters;
    std::function<bool()> shouldClear;
    std::function<bool()> shouldReturn;
};

// Closures instead of a delegate, as for scroll views.
UITextField& updateWithHandler(UITextField& field, const std::function<void(TextFieldDelegate&)>& handler);
void clearClosureDelegates(UITextField& field);

// `shouldChangeCharacters` in whole texts: a question in the place of that one.
UITextField& shouldChangeText(UITextField& field,
                              std::function<bool(const QString& current, const QString& proposed)> question);
