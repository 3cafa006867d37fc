#pragma once

#include "Vantile/console/AdminPages.h"
#include "Vantile/console/promotions/AdminGalleryTitles.h"
#include "Vantile/console/promotions/AdminPromotions.h"

// A promotion as it stands in the form.
struct AdminPromotionEditorPayload {
    V2ProjectType projectType = V2ProjectType::template_;
    QString galleryId;
    qint64 position = 1;
    qint64 priority = 100;
    std::vector<PromotionsAPI::DateRange> dateRanges;
    QString name;
    QString description;
    PromotionsAPI::PromotionSourceType sourceType = PromotionsAPI::PromotionSourceType::manual;
    std::optional<QString> holidayKey;
    bool repeatAnnually = false;
    bool isActive = true;

    static AdminPromotionEditorPayload of(const Promotion& promotion);
    bool operator==(const AdminPromotionEditorPayload&) const = default;
};

// Promotions in four ways: the list under its filters, a month of days, the holidays of a year, and what comes next.
class AdminPromotionsViewModel final : public AdminPages<Promotion> {
public:
    using Payload = AdminPromotionEditorPayload;

    AdminPromotionsViewModel();

    Published<std::vector<PromotionsAPI::CalendarDay>> calendarDays;
    Published<std::vector<HolidayDefinition>> holidayDefinitions;
    Published<Promotions> holidayPromotions, upcomingItems;
    const Ref<AdminGalleryTitles> galleryTitles = make<AdminGalleryTitles>();
    Published<bool> isLoadingCalendar = false, isLoadingHolidays = false, isLoadingUpcoming = false;

    // What the list is narrowed to.
    Published<bool> activeOnly = false, currentOnly = false, useDateFilter = false;
    Published<Date> fromDate, toDate;
    Published<QString> galleryIdFilter;

    // The days that are offered for a new promotion.
    Published<Date> manualFromDate, manualToDate;
    Published<int> holidayYear;
    Published<int> upcomingDays = 30;

    Task<> loadPromotions() { return load(true); }
    Task<> loadCalendar(Date from, Date to);
    Task<> loadHolidays();
    // The holidays of another year don't stay while new ones load.
    Task<> holidayYearChanged();
    Task<> loadUpcoming();

    Promotions promotions(Date day) const;
    std::vector<HolidayDefinition> holidays(Date day) const;
    // How many places of the feed are taken twice.
    int conflictCount(Date day) const;
    std::optional<Promotion> holidayPromotion(const HolidayDefinition& holiday) const;
    // As the server has it by now, also when its last change has taken it out of all lists.
    Promotion current(const Promotion& promotion) const;

    Task<bool> createPromotion(Payload payload);
    // The promotion as it was when somebody began to change it.
    Task<bool> updatePromotion(Promotion promotion, Payload payload);
    Task<bool> delete_(QString id);
    Task<> toggleActive(Promotion promotion);

protected:
    Task<Page> fetch(qint64 offset) const override;

private:
    struct Holidays {
        std::vector<HolidayDefinition> definitions;
        Promotions promotions;
    };
    using Days = std::vector<PromotionsAPI::CalendarDay>;

    Task<Days> fetchCalendar(PromotionsAPI::DateRange range) const;
    Task<Holidays> fetchHolidays() const;
    Task<Promotions> fetchUpcoming() const;
    Task<Promotion> remembered(Task<Promotion> change);
    // The answer, unless something newer has been asked since, or it went wrong. `asked` counts the questions.
    template <class Answer>
    Task<std::optional<Answer>> newest(Published<bool>& isLoading, unsigned& asked, Task<Answer> question);
    template <class Result>
    Task<bool> change(Task<Result> work, const char* success);
    // The payload as it is sent, unless `errorMessage` tells what is missing.
    std::optional<Payload> checked(Payload payload);

    unsigned calendarsAsked = 0, holidaysAsked = 0, upcomingAsked = 0;
    std::optional<PromotionsAPI::DateRange> lastCalendarRange;
    std::optional<Promotion> lastChanged;
};
