/*
 * Ties the galleries screen to a State that makes its own view model, so flags and model begin
 * together.
 */
#pragma once

#include "Vantile/console/galleries/AdminGalleriesViewModel.h"

// The galleries of the catalogue.
struct AdminGalleriesView {
    struct State : ObservableObject {
        const Ref<AdminGalleriesViewModel> model = make<AdminGalleriesViewModel>();
        Published<bool> showCreateSheet = false, showReembedConfirm = false, showRetranslateConfirm = false;
    };
    View body(const Ref<State>& s) const;
};
