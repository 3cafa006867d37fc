#pragma once

#include "platform/foundation/Published.h"

class EditorViewController;

// Letters that no font of the computer has are boxes on the page. It says so, once, and writes them as soon as the
// person has added a font.
class MissingLetters final {
public:
    // Of which it is a part.
    explicit MissingLetters(EditorViewController& editor)
        : editor(editor) {}

    // To be called when another page or other words are there.
    void look();

private:
    void writeAgain();

    EditorViewController& editor;
    bool hasTold = false;
    Token newFonts;
};
