#pragma once

#include "Vantile/console/feed/AdminFeedLayout.h"
#include "platform/declarative/View.h"

// One row of the feed in the form of a layout.
struct AdminFeedLayoutRowEditor {
    Binding<AdminFeedLayoutEditorItem> row;
    Action pickEntity, remove;
    std::function<void(int way)> move;

    struct State : ObservableObject {
        // As they were typed: a comma must not vanish before the next id is there.
        Published<QString> multipleIds;
    };
    View body(const Ref<State>& s) const;
};
