#pragma once

#include "Vantile/canvas/EditMode.h"
#include "Vantile/toolbars/base/SmallToolbarAction.h"

class EditorModel;

enum class StripPlace {
    page,
    // The panel has all distances of a text together.
    besidePanel,
    // No element is turned out of a room, and glass has no page behind it there.
    room,
};

// All that the strip below the canvas offers for the element of the mode, in that order. Nothing while none is edited:
// that belongs to the screen. Each action hands itself to `perform`.
std::vector<Ref<SmallToolbarAction>>
smallToolbarActions(const EditMode& mode, const EditorModel& page, StripPlace place,
                    const std::function<void(SmallToolbarAction& action)>& perform);

// Does what needs no tool: the next alignment or case of a text that is typed, deleting. False for all other actions.
bool performInPlace(SmallToolbarAction& action, const EditMode& mode, EditorModel& page);
