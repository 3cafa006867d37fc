#pragma once

#include "Vantile/console/tags/AdminTagsViewModel.h"

// "Visible"
QString visibilityText(const V2Tag& tag);

// One tag. The list that opened it says how its changes went.
struct AdminTagDetailView {
    V2Tag tag;
    Ref<AdminTagsViewModel> model;

    struct State : ObservableObject {
        Published<bool> showEditor = false, showDeleteConfirm = false, overwriteAutoTranslation = false;
    };
    View body(const Ref<State>& s) const;
};
