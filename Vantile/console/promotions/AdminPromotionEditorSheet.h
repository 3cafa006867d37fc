#pragma once

#include "Vantile/console/promotions/AdminPromotionsViewModel.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/View.h"

// Some days in the form.
struct AdminPromotionDateRangeInput {
    QString id;
    Date startDate, endDate;

    bool operator==(const AdminPromotionDateRangeInput&) const = default;
};

// A form for a new promotion, of which something may be known already, or for one that is there.
struct AdminPromotionEditorSheet {
    Ref<AdminPromotionsViewModel> model;
    std::optional<Promotion> promotion = {};
    AdminPromotionEditorPayload seed = {};

    struct State : ObservableObject {
        explicit State(const AdminPromotionEditorSheet& sheet);

        const Ref<AdminPromotionsViewModel> model;
        const std::optional<Promotion> promotion;
        // All but the dates, which are in `ranges`.
        Published<AdminPromotionEditorPayload> form;
        Published<std::vector<AdminPromotionDateRangeInput>> ranges;
        // Those that were found for this place in the feed.
        Published<Promotions> conflictPromotions;
        Published<std::optional<AdminPromotionEditorPayload>> checked;
        const ScrollProxy scroll;
        Published<bool> showConflictConfirm = false, showCheckFailedConfirm = false;
        Published<bool> showProjectTypeChangeConfirm = false, showGalleryPicker = false, isSubmitting = false;

        AdminPromotionEditorPayload makePayload() const;
        // Of the form only what can be in the way of other promotions.
        AdminPromotionEditorPayload placeInFeed() const;
        bool hasProjectTypeChange() const;
        void addRange();
        void deleteRange(const QString& id);

        Task<> checkConflicts();
        // True once it is saved. Otherwise it may have asked something, and the answer goes on from there.
        Task<bool> submit(bool skipConflictCheck, bool projectTypeChangeConfirmed);
        Task<> submitAndClose(bool skipConflictCheck, SharedAction close);

    private:
        Task<Promotions> fetchConflicts() const;
        Task<bool> mayBeSaved();
    };
    View body(const Ref<State>& s) const;
};
