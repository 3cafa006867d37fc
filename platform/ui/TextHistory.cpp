#include "platform/ui/TextHistory.h"

#include <utility>

// What is typed goes on behind the last letter, what is deleted before it. A space ends a word and belongs to it.
bool TextHistory::join(const Change& change) {
    if (!isOpen || done == 0) return false;
    Change& last = steps[done - 1];
    if (change.before.isEmpty() && last.before.isEmpty()) {
        const bool beginsWord = last.after.string().back().isSpace() && !change.after.string().front().isSpace();
        if (beginsWord || last.location + last.after.length() != change.location) return false;
        last.after.append(change.after);
    } else if (change.after.isEmpty() && last.after.isEmpty()) {
        if (change.location + change.before.length() != last.location) return false;
        last.location = change.location;
        last.before.replace({}, change.before);
    } else {
        return false;
    }
    return true;
}

void TextHistory::record(const Change& change, bool isTyping) {
    steps.resize(done);
    if (change.slider && done > 0 && steps.back().slider == change.slider) {
        steps.back().toAfter = change.toAfter;
        return;
    }
    if (!isTyping || !join(change)) steps.push_back(change);
    done = steps.size();
    isOpen = isTyping;
}

void TextHistory::clear() {
    steps.clear();
    done = 0;
    isOpen = false;
}

std::optional<TextHistory::Change> TextHistory::undo() {
    isOpen = false;
    if (!canUndo()) return std::nullopt;
    Change change = steps[--done];
    std::swap(change.before, change.after);
    std::swap(change.toBefore, change.toAfter);
    return change;
}

std::optional<TextHistory::Change> TextHistory::redo() {
    isOpen = false;
    if (!canRedo()) return std::nullopt;
    return steps[done++];
}
