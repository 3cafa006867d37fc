#pragma once

#include "Vantile/items/EditorItemType.h"
#include "Vantile/rendering/PreviewView.h"

// With what the person is busy, which decides what the strip below the canvas offers.
struct EditMode {
    enum Kind {
        none,
        selected,
        // The item's toolbar is open.
        edit,
        // The item is drawn or typed.
        input,
        // There is no element yet.
        create,
    };

    Kind kind = none;
    Ref<PreviewView> preview;
    EditorItemType created = EditorItemType::none;

    bool operator==(const EditMode&) const = default;
};
