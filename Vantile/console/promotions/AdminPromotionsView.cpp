/*
 * Shows the promotions screen and turns what is done there into loads and sheets. The section
 * functions read the view model's published values and write filters straight back into them.
 * body() watches the filters, the year and the month, and a change to one of them starts the load
 * that fits it, so whoever changes such a value need not load anything. State adds what belongs to
 * the screen alone, such as the month and day shown. Creating, using a holiday preset and editing
 * all end in one editorSheet value.
 */
#include "Vantile/console/promotions/AdminPromotionsView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminPickerSheet.h"
#include "Vantile/console/promotions/AdminPromotionCalendar.h"
#include "Vantile/console/promotions/AdminPromotionEditorSheet.h"
#include "Vantile/console/promotions/AdminPromotionRows.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UUID.h"

using namespace Qt::StringLiterals;

namespace {

using Model = AdminPromotionsViewModel;
using State = AdminPromotionsView::State;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// One key names both the tile and its lit choice. The tile works on the published flag itself, so
// body() notices a choice without further wiring.
FilterTile switchTile(const char* name, Published<bool>& isOn, const QString& onSymbol, const QString& offSymbol) {
    return filterTile(
        name, isOn,
        {{true, localized(QString::fromLatin1(name)), onSymbol}, {false, localized("filters.all"), offSymbol}}, false);
}

// An empty id stands for any gallery.
QString galleryFilterText(const Ref<Model>& model) {
    const QString id = model->galleryIdFilter;
    return id.isEmpty() ? localized("admin.promotions.filter.galleryAny") : (*model->galleryTitles)[id];
}

FilterTile galleryTile(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const bool isLit = !model->galleryIdFilter->isEmpty();
    // The entry that clears the filter is offered only while one is set. Both actions just change
    // a value and leave the loading to body().
    const auto menu = [s, model, isLit] {
        const auto clear = [model] { model->galleryIdFilter = QString(); };
        return Views{Button("admin.promotions.filter.pickGallery", [s] { s->showFilterGalleryPicker = true; }),
                     when(isLit, [&] {
                         return Button("admin.promotions.filter.clearGallery", clear, ButtonRole::destructive);
                     })};
    };
    return {"admin.promotions.filter.gallery", u"photo.on.rectangle.angled"_s, isLit, menu, galleryFilterText(model)};
}

View filtersSection(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    // The pickers are there only while the date filter is on. Their dates live in the model, so
    // switching the filter off and on again brings back the same window.
    const View dates = when(model->useDateFilter, [&] {
        return Group({DatePicker("admin.promotions.filter.fromDate", model->fromDate),
                      DatePicker("admin.promotions.filter.toDate", model->toDate)});
    });
    const View gallery = LabeledContent("admin.promotions.filter.gallery",
                                        Text(galleryFilterText(model)).lineLimit(1).foreground(quiet()))
                             .listRowHeight(44);
    return AdminFiltersSection(
        "admin.promotions.filtersSection",
        {projectTypeTile(AdminContextStore::shared()->selectedProjectType),
         switchTile("admin.promotions.filter.activeOnly", model->activeOnly, u"checkmark.seal"_s,
                    u"line.3.horizontal.decrease.circle"_s),
         switchTile("admin.promotions.filter.currentOnly", model->currentOnly, u"clock.badge.checkmark"_s, u"clock"_s),
         switchTile("admin.promotions.filter.useDate", model->useDateFilter, u"calendar.badge.clock"_s, u"calendar"_s),
         galleryTile(s)},
        Group({dates, gallery}));
}

// Shows a holiday together with the promotion planned for it, if there is one. The chip tells
// three cases apart: nothing planned, planned and active, planned but inactive. The first button
// stays in all three, so a holiday can be planned more than once.
View holidayPresetRow(const Ref<State>& s, const HolidayDefinition& holiday) {
    const auto promotion = s->model->holidayPromotion(holiday);
    const auto day = [](Date date) { return dateText(date, DateStyle::Medium); };
    const View chip = !promotion ? StatusChip(localized("admin.promotions.holidays.statusEmpty"), AdminColor::orange())
                      : promotion->isActive
                          ? StatusChip(localized("admin.promotions.holidays.statusScheduled"), AdminColor::green())
                          : StatusChip(activityText(*promotion), AdminColor::gray());
    const View planned = when(promotion.has_value(), [&] {
        const QString place =
            format(localized("admin.promotions.holidays.existing"),
                   {QString::number(promotion->position), QString::number(promotion->priority.value_or(0))});
        return VStack(
            Leading, 4,
            {Text((*s->model->galleryTitles)[promotion->galleryId]).font(UIFont::system(12, UIFontWeight::medium)),
             Text(place).font(Caption2).foreground(quiet())});
    });
    const View plan =
        Button(promotion ? "admin.promotions.holidays.createAnother" : "admin.promotions.holidays.usePreset",
               [s, holiday] { s->openHolidayPreset(holiday); })
            .buttonStyle(ButtonStyle::bordered);
    // The button is built only when there is a promotion, which makes the dereference valid. Its
    // action runs after this function has returned and therefore holds a copy.
    const View edit = when(promotion.has_value(), [&] {
        return Button("admin.promotions.holidays.editExisting", [s, promotion] { s->edit(*promotion); })
            .buttonStyle(ButtonStyle::tinted);
    });
    return VStack(Leading, 8,
                  {HStack({Text(displayTitle(holiday)).font(UIFont::system(15, UIFontWeight::semibold)).lineLimit(1),
                           Spacer(), chip}),
                   Text(format(localized("admin.promotions.holidays.window"),
                               {day(holiday.holidayDate), day(holiday.startDate), day(holiday.endDate)}))
                       .font(Caption)
                       .foreground(quiet()),
                   planned, HStack({plan, edit})});
}

View holidaysSection(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    // The argument is a distance from the year shown: with 2026 shown, 0 gives the text for 2026
    // and -1 the one for 2025.
    const auto year = [model](int years) {
        return format(localized("admin.promotions.holidays.year"), {QString::number(model->holidayYear + years)});
    };
    // Stepping changes the year and no more. body() then calls holidayYearChanged(), which empties
    // the list, and so the loading row appears.
    const View header =
        AdminPagingHeader(year, [model](int years) { model->holidayYear = model->holidayYear + years; });
    // A reload keeps the rows, so that nothing below them jumps.
    const View presets =
        model->isLoadingHolidays && model->holidayDefinitions->empty()
            ? AdminLoadingRow("title")
            : ForEach(
                  model->holidayDefinitions.get(), [](const HolidayDefinition& holiday) { return holiday.key; },
                  [s](const HolidayDefinition& holiday) { return holidayPresetRow(s, holiday); });
    return Section("admin.promotions.holidays.section", {header.listRowInsets({0, 4, 0, 4}), presets});
}

// The stepper alone loads nothing; the new number of days counts from the next load, by the button
// or otherwise. Rows of the last load stay meanwhile, and the loading or empty row shows only when
// there are none.
View upcomingSection(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const QString days = format(localized("admin.promotions.upcoming.days"), {QString::number(model->upcomingDays)});
    const View none = model->isLoadingUpcoming ? AdminLoadingRow("title")
                                               : Text("admin.promotions.upcoming.empty").foreground(quiet());
    const View items =
        model->upcomingItems->empty() ? none : ForEach(model->upcomingItems.get(), [model](const Promotion& promotion) {
            return AdminPromotionCompactRow(promotion, model);
        });
    return Section("admin.promotions.upcoming.section",
                   {Stepper(days, model->upcomingDays, 1, 365),
                    Button("admin.promotions.upcoming.load", [model] { return model->loadUpcoming(); })
                        .buttonStyle(ButtonStyle::bordered),
                    items});
}

View listSection(const Ref<Model>& model) {
    return Section(
        "admin.promotions.listSection",
        {PagedRows(model->items.get(), model->paging("admin.promotions.empty", u"megaphone"_s),
                   [model](const Promotion& promotion) { return AdminPromotionRowView(promotion, model); })});
}

} // namespace

// Members are initialised in the order of their declaration, so displayedMonth has its value by
// the time selectedDay is derived from it. Swapping the two in the header would break this.
State::State()
    : displayedMonth(Clock::current().now())
    , selectedDay(Calendar::current().startOfDay(displayedMonth)) {}

// Loads the sections one after another, the list first. The Ref keeps this object alive while the
// coroutine waits, even if the screen lets go of it. The selected day goes back to the one held in
// displayedMonth, on a refresh too.
Task<> State::reloadAll() {
    const Ref alive(this);
    selectedDay = Calendar::current().startOfDay(displayedMonth);
    co_await model->loadPromotions();
    co_await model->loadHolidays();
    co_await reloadCalendar();
    co_await model->loadUpcoming();
}

// Covers the whole grid, from its first day to its last, so the grid must hold at least one day.
// The dates are passed by value, and the local list may go once the task is returned.
Task<> State::reloadCalendar() {
    const std::vector<Date> days = calendarGridDays(displayedMonth);
    return model->loadCalendar(days.front(), days.back());
}

// Each type has galleries of its own.
Task<> State::projectTypeChanged() {
    // The flag is set before the filter is cleared, and only if clearing changes something. Set
    // for a filter that is empty already, it would find no change to use it up, and the next
    // gallery picked would load nothing.
    ignoresGalleryFilter = !model->galleryIdFilter->isEmpty();
    model->galleryIdFilter = QString();
    return reloadAll();
}

// Runs once displayedMonth has changed. A day picked in the month before does not stay selected.
Task<> State::monthChanged() {
    selectedDay = Calendar::current().startOfDay(displayedMonth);
    return reloadCalendar();
}

Task<> State::galleryFilterChanged() {
    // Reads and resets the flag in one step, so it swallows a single change: the one made by
    // projectTypeChanged(), whose reloadAll() loads the list already.
    if (std::exchange(ignoresGalleryFilter, false)) co_return;
    co_await model->loadPromotions();
}

// The selected day and the calendar follow in monthChanged(), which body() calls.
void State::shiftDisplayedMonth(int months) {
    displayedMonth = Calendar::current().adding(months, Calendar::Unit::Month, displayedMonth);
}

// The day also becomes both ends of the manual range, so createManualPromotion() then starts with
// that one day.
void State::selectCalendarDay(Date day) {
    selectedDay = day;
    model->manualFromDate = day;
    model->manualToDate = day;
}

// New promotions pass through here, and a project type already in the seed is overwritten. The
// empty promotion tells the form that this is a new one; edit() fills it and leaves the seed at
// its defaults.
void State::create(AdminPromotionEditorPayload seed) {
    seed.projectType = AdminContextStore::shared()->selectedProjectType;
    editorSheet = AdminPromotionSheetState{uuidString(), {}, std::move(seed)};
}

void State::createManualPromotion() {
    create({.dateRanges = {orderedRange(model->manualFromDate, model->manualToDate)}});
}

// Source, key and the yearly flag belong together: with all three matches() goes by the key, so
// the promotion still counts for this holiday in later years, when its dates no longer overlap.
void State::openHolidayPreset(const HolidayDefinition& holiday) {
    create({.position = holiday.defaultPosition,
            .priority = holiday.defaultPriority,
            .dateRanges = {{holiday.startDate, holiday.endDate}},
            .name = holiday.name,
            .sourceType = PromotionsAPI::PromotionSourceType::holiday,
            .holidayKey = holiday.key,
            .repeatAnnually = true});
}

void State::edit(const Promotion& promotion) {
    editorSheet = AdminPromotionSheetState{uuidString(), promotion, {}};
}

View AdminPromotionsView::body(const Ref<State>& s) const {
    const Ref<Model> model = s->model;
    const auto reload = [s] { return s->reloadAll(); };
    const auto reloadList = [model] { return model->loadPromotions(); };
    const View list = List(
        {filtersSection(s), holidaysSection(s), AdminPromotionCalendar(s), upcomingSection(s), listSection(model)});
    // One value stands for the switch and both dates. While the filter is off it is empty, so
    // changed dates load nothing; switching on turns it into a pair, which counts as a change and
    // loads the list.
    const auto dates =
        model->useDateFilter ? std::optional(std::pair(model->fromDate.get(), model->toDate.get())) : std::nullopt;
    return adminListChrome(list, localized("admin.modules.promotions"), model->isPerforming)
        .toolbar(Trailing, {AdminCreateToolbarButton("admin.promotions.createButton", [s] { s->create(); })})
        .sheet(s->editorSheet,
               [model](const AdminPromotionSheetState& sheet) {
                   return AdminPromotionEditorSheet{model, sheet.promotion, sheet.seed};
               })
        .sheet(s->showFilterGalleryPicker,
               [model] {
                   return AdminGalleryPickerSheet(AdminContextStore::shared()->selectedProjectType,
                                                  model->galleryIdFilter);
               })
        .task(reload)
        .refreshable(reload)
        .onChange(AdminContextStore::shared()->selectedProjectType.get(), [s] { return s->projectTypeChanged(); })
        .onChange(s->displayedMonth.get(), [s] { return s->monthChanged(); })
        .onChange(model->galleryIdFilter.get(), [s] { return s->galleryFilterChanged(); })
        .onChange(model->activeOnly.get(), reloadList)
        .onChange(model->currentOnly.get(), reloadList)
        .onChange(dates, reloadList)
        .onChange(model->holidayYear.get(), [model] { return model->holidayYearChanged(); })
        .alert("error.title", model->errorMessage)
        .modifier(adminToast(model->statusMessage));
}
