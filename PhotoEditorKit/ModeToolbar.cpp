/*
 * Shows the editor's modes as choices of a CapsuleBar, in the order of `modes`, so an index in the
 * bar is also an index in that list. A tap on another choice only reports it through onSelect, and
 * the selection moves when select is called.
 */
#include "PhotoEditorKit/ModeToolbar.h"

#include "PhotoEditorKit/photoEditorText.h"

#include <algorithm>

namespace {

using Mode = ModeToolbar::Mode;

struct Description {
    const char* title;
    const char* symbol;
};

Description description(Mode mode) {
    switch (mode) {
    case Mode::adjust:
        return {"Adjust", "dial.medium"};
    case Mode::mask:
        return {"Mask", "circle.rectangle.filled.pattern.diagonalline"};
    case Mode::crop:
        return {"Crop", "crop.rotate"};
    default:
        return {"Clean Up", "eraser.fill"};
    }
}

std::vector<CapsuleBar::Choice> choices(const std::vector<Mode>& modes) {
    std::vector<CapsuleBar::Choice> result;
    for (const Mode mode : modes)
        result.push_back({photoEditorText(QString::fromLatin1(description(mode).title)), description(mode).symbol});
    return result;
}

} // namespace

ModeToolbar::ModeToolbar(const std::vector<Mode>& modes)
    : CapsuleBar(choices(modes))
    , modes(modes) {}

void ModeToolbar::select(Mode mode) {
    // The mode must be in the list; otherwise the index would lie one past the end.
    chooseIndex(int(std::ranges::find(modes, mode) - modes.begin()));
}

void ModeToolbar::tapped(int choice) {
    if (choice != chosenIndex() && onSelect) onSelect(modes[std::size_t(choice)]);
}
