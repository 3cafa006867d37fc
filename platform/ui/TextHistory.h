#pragma once

#include "platform/foundation/NSRange.h"
#include "platform/graphics/NSAttributedString.h"

#include <functional>
#include <optional>
#include <vector>

// Takes back what was typed into one text, word by word. What the page as a whole takes back is not its business.
class TextHistory {
public:
    struct Change {
        qsizetype location = 0;
        NSAttributedString before;
        NSAttributedString after;
        // In place of letters: something else that is set beside the text, such as its colour.
        std::function<void()> toBefore = {};
        std::function<void()> toAfter = {};
        // By which it is set. What the same one does next goes on with this step.
        const void* slider = nullptr;
    };

    // Letters that are typed or deleted one after the other become one step.
    void record(const Change& change, bool isTyping);
    // The caret has gone elsewhere: what follows is a step of its own.
    void closeStep() { isOpen = false; }
    void clear();

    // The change to be made now.
    std::optional<Change> undo();
    std::optional<Change> redo();
    bool canUndo() const { return done > 0; }
    bool canRedo() const { return done < steps.size(); }

private:
    bool join(const Change& change);

    std::vector<Change> steps;
    // The others have been taken back.
    std::size_t done = 0;
    bool isOpen = false;
};
