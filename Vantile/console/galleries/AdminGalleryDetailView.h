#pragma once

#include "Vantile/console/galleries/AdminGalleriesViewModel.h"

// One gallery. The list that opened it says how its changes went.
struct AdminGalleryDetailView {
    V2Gallery gallery;
    Ref<AdminGalleriesViewModel> model;

    struct State : ObservableObject {
        Published<bool> showEditor = false, showDeleteConfirm = false, overwriteAutoTranslation = false;
    };
    View body(const Ref<State>& s) const;
};
