#pragma once

#include "Vantile/console/promotions/AdminPromotionsViewModel.h"
#include "platform/declarative/View.h"

// What the form opens with: an existing promotion, or what is known about a new one.
struct AdminPromotionSheetState {
    QString id; // another one opens another sheet
    std::optional<Promotion> promotion;
    AdminPromotionEditorPayload seed;

    bool operator==(const AdminPromotionSheetState&) const = default;
};

// The galleries that are put in front for some days: planned by holiday, in a calendar, and as a list.
struct AdminPromotionsView {
    struct State : ObservableObject {
        State();

        const Ref<AdminPromotionsViewModel> model = make<AdminPromotionsViewModel>();
        Published<Date> displayedMonth, selectedDay;
        Published<std::optional<AdminPromotionSheetState>> editorSheet;
        Published<bool> showFilterGalleryPicker = false;

        Task<> reloadAll();
        Task<> projectTypeChanged();
        Task<> monthChanged();
        Task<> galleryFilterChanged();

        void shiftDisplayedMonth(int months);
        void selectCalendarDay(Date day);
        // For the project type that all admin screens work on.
        void create(AdminPromotionEditorPayload seed = {});
        void createManualPromotion();
        void openHolidayPreset(const HolidayDefinition& holiday);
        void edit(const Promotion& promotion);

    private:
        Task<> reloadCalendar();
        // The list is loaded anew anyway.
        bool ignoresGalleryFilter = false;
    };
    View body(const Ref<State>& s) const;
};
