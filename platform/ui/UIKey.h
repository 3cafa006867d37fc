#pragma once

#include <QString>

// A key that was pressed. Letters of shortcuts are those of the Latin keyboard, whatever layout is on: Ctrl+C copies in
// Russian too.
struct UIKey {
    enum class Code {
        character,
        enter,
        escape,
        tab,
        backspace,
        deleteForward,
        left,
        right,
        up,
        down,
        home,
        end,
        pageUp,
        pageDown,
        // Does what the right mouse button does, where the keys are.
        menu
    };

    Code code = Code::character;
    // What it types; for a shortcut the letter, in lower case.
    QString characters;
    bool shift = false;
    bool control = false;
    bool alt = false;

    bool isShortcut(QChar letter) const {
        return control && !alt && code == Code::character && characters.size() == 1 && characters[0] == letter;
    }
};
