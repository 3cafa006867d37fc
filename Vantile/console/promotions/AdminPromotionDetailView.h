/*
 * Declares the screen for one promotion; its state holds just the flags for the editor and the two
 * confirmations.
 */
#pragma once

#include "Vantile/console/promotions/AdminPromotionsViewModel.h"
#include "platform/declarative/View.h"

struct AdminPromotionDetailView {
    Promotion promotion;
    Ref<AdminPromotionsViewModel> model;

    struct State : ObservableObject {
        Published<bool> showEditor = false, showDeleteConfirm = false, showTurnOffConfirm = false;
    };
    View body(const Ref<State>& s) const;
};
