#pragma once

#include "Vantile/document/EditorModel.h"

#include <set>

// A page as it was, for undo.
struct EditorModel::PageSnapshot {
    std::vector<Ref<EditorPreviewModel>> elements;
    // Whose items may be other ones, too.
    std::set<QString> changed;
    Ref<EditorPreviewModel> backdrop;
    Ref<EditorPreviewModel> background;
    Ref<EditorGroupModel> rootGroup;
    // Selected again when what was selected since then goes.
    std::optional<QString> selected;
};
