#pragma once

#include "platform/foundation/NSRange.h"
#include "platform/graphics/Geometry.h"

#include <QString>

// Where typed text goes: implemented by whatever edits text, and returned by its `textInput`.
class UITextInput {
public:
    // Text that is certain, typed or composed. It takes the place of marked text.
    virtual void insertText(const QString& text) = 0;
    // Text that the input method is still composing, with the selection inside it. Empty ends composing.
    virtual void setMarkedText(const QString& text, NSRange selectedRange) = 0;
    // Ends when the caret or the focus goes elsewhere; the input method then begins anew.
    virtual bool hasMarkedText() const = 0;

    // A password, which no input method shall show or remember.
    virtual bool isSecret() const = 0;
    // In the window, so that the list of suggestions opens beside it.
    virtual CGRect caretRectInWindow() const = 0;

protected:
    ~UITextInput() = default;
};
