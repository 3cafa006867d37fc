/*
 * Holds what the promotions screen shows and carries out its loads and changes. The fetch
 * functions ask the API for the selected project type, have galleryTitles learn the galleries they
 * found, and return the answer without touching the published lists. The calendar, holiday and
 * upcoming loads pass their fetch through newest(), which drops overtaken answers, and then
 * publish the result. Creating and updating first pass checked(). These, deleting and switching on
 * or off go through change(), which loads the three sections again after a success.
 */
#include "Vantile/console/promotions/AdminPromotionsViewModel.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Localized.h"

#include <set>

namespace {

using Source = PromotionsAPI::PromotionSourceType;

constexpr double day = 86'400;

// Made anew for each call. As a temporary it lives until the end of the expression that awaits the
// request.
PromotionsAPI api() {
    return {AdminAPIProvider::shared().makeClient()};
}

// Read at each request, so a load follows the type selected at that moment.
V2ProjectType projectType() {
    return AdminContextStore::shared()->selectedProjectType;
}

std::vector<QString> galleryIds(const Promotions& promotions) {
    std::vector<QString> ids;
    for (const Promotion& promotion : promotions)
        ids.push_back(promotion.galleryId);
    return ids;
}

// What is equal stays as the server has it.
template <class Item, class Key>
std::vector<Item> inOrderOf(Key Item::* key, const std::vector<Item>& items) {
    std::vector<Item> sorted;
    // upper_bound finds the place behind all items with an equal key, which keeps those in their
    // given order: the keys 2, 1, 2 end as 1, the first 2, the second 2.
    for (const Item& item : items)
        sorted.insert(std::ranges::upper_bound(sorted, item.*key, {}, key), item);
    return sorted;
}

// A new promotion and a changed one are told alike.
template <class Request>
Request request(const AdminPromotionEditorPayload& form) {
    // The id is left out because a new promotion has none; updatePromotion() adds it.
    Request request;
    request.projectType = form.projectType;
    request.galleryId = form.galleryId;
    request.position = form.position;
    request.priority = form.priority;
    request.dateRanges = form.dateRanges;
    request.name = trimmedNonEmpty(form.name);
    request.description = trimmedNonEmpty(form.description);
    request.sourceType = form.sourceType;
    request.holidayKey = form.holidayKey;
    request.repeatAnnually = form.repeatAnnually;
    request.isActive = form.isActive;
    return request;
}

} // namespace

// Fills gaps with defaults so that a form has something to show. dateRangesOf() turns a single
// start and end into a list of one range, and request() then sends it as such.
AdminPromotionEditorPayload AdminPromotionEditorPayload::of(const Promotion& promotion) {
    return {.projectType = promotion.projectType.value_or(V2ProjectType::template_),
            .galleryId = promotion.galleryId,
            .position = promotion.position,
            .priority = promotion.priority.value_or(100),
            .dateRanges = dateRangesOf(promotion),
            .name = promotion.name.value_or(QString()),
            .description = promotion.description.value_or(QString()),
            .sourceType = promotion.sourceType.value_or(Source::manual),
            .holidayKey = promotion.holidayKey,
            .repeatAnnually = promotion.repeatAnnually.value_or(false),
            .isActive = promotion.isActive};
}

// The filter begins 14 days back and reaches 30 days ahead; a manual promotion is suggested for
// the next 7 days. A day is a fixed 86,400 seconds here, so the clock time can shift by an hour
// across a change to summer time.
AdminPromotionsViewModel::AdminPromotionsViewModel() {
    const Date now = Clock::current().now();
    fromDate = now.addingTimeInterval(-14 * day);
    toDate = now.addingTimeInterval(30 * day);
    manualFromDate = now;
    manualToDate = now.addingTimeInterval(7 * day);
    holidayYear = Calendar::current().components(now).year;
}

auto AdminPromotionsViewModel::fetch(qint64) const -> Task<Page> {
    // The two pickers can be set either way round, so the dates are put in order before they are
    // sent. They go along only while the date filter is on.
    const PromotionsAPI::DateRange window = orderedRange(fromDate, toDate);
    const auto galleryId = trimmedNonEmpty(galleryIdFilter.get());
    const auto found = co_await api().list({.activeOnly = activeOnly,
                                            .currentOnly = currentOnly,
                                            .fromDate = useDateFilter ? std::optional(window.startDate) : std::nullopt,
                                            .toDate = useDateFilter ? std::optional(window.endDate) : std::nullopt,
                                            .galleryId = galleryId,
                                            .projectType = projectType()});
    std::vector<QString> ids = galleryIds(found.data);
    // The filter shows its gallery's title even when no promotion was found for it, so that title
    // has to be learned too.
    ids.push_back(galleryId.value_or(QString()));
    co_await galleryTitles->learn(ids);
    // The whole list comes at once.
    co_return Page{found.data, ApiMeta{.hasMore = false}};
}

auto AdminPromotionsViewModel::fetchCalendar(PromotionsAPI::DateRange range) const -> Task<Days> {
    auto found =
        co_await api().calendar({.fromDate = range.startDate, .toDate = range.endDate, .projectType = projectType()});
    // A gallery whose promotion runs for several days occurs here once for each of them.
    std::vector<QString> ids;
    for (const PromotionsAPI::CalendarDay& each : found.data)
        std::ranges::copy(galleryIds(each.promotions), std::back_inserter(ids));
    co_await galleryTitles->learn(ids);
    co_return inOrderOf(&PromotionsAPI::CalendarDay::date, found.data);
}

auto AdminPromotionsViewModel::fetchHolidays() const -> Task<Holidays> {
    // Read once, so that the holidays and their promotions are asked for the same type even if the
    // selection changes during the first wait.
    const V2ProjectType type = projectType();
    const auto found = co_await api().holidays({.year = holidayYear, .projectType = type});
    Holidays holidays{inOrderOf(&HolidayDefinition::holidayDate, found.data), {}};
    // For an empty list the two searches below would give the end iterator, which must not be
    // dereferenced.
    if (holidays.definitions.empty()) co_return holidays;
    // One request covers all the holidays. They are sorted by holidayDate, not by start or end, so
    // both limits are searched for: Jan 1 to 2 and Dec 24 to 26 give Jan 1 to Dec 26.
    const auto first = std::ranges::min_element(holidays.definitions, {}, &HolidayDefinition::startDate);
    const auto last = std::ranges::max_element(holidays.definitions, {}, &HolidayDefinition::endDate);
    const auto planned = co_await api().list(
        {.fromDate = first->startDate, .toDate = last->endDate, .projectType = type, .sourceType = Source::holiday});
    holidays.promotions = planned.data;
    co_await galleryTitles->learn(galleryIds(planned.data));
    co_return holidays;
}

// The stepper has the same limits, yet the value is held to them here as well: 0 is sent as 1 and
// 400 as 365.
Task<Promotions> AdminPromotionsViewModel::fetchUpcoming() const {
    const auto found =
        co_await api().upcoming({.days = std::clamp(upcomingDays.get(), 1, 365), .projectType = projectType()});
    co_await galleryTitles->learn(galleryIds(found.data));
    co_return found.data;
}

// Runs a load and lets only the latest answer of its kind through. Calendar, holidays and upcoming
// each have their own counter and flag, so they do not overtake one another. An empty result means
// overtaken, failed or cancelled, and the callers then keep what they have.
template <class Answer>
Task<std::optional<Answer>> AdminPromotionsViewModel::newest(Published<bool>& isLoading, unsigned& asked,
                                                             Task<Answer> question) {
    const Ref alive(this);
    const unsigned number = ++asked;
    isLoading = true;
    std::optional<Answer> answer;
    std::optional<QString> message;
    try {
        answer = co_await std::move(question);
    } catch (const Error& error) {
        // A cancelled load ends without an answer and without a message.
        if (!isCancellation(error)) message = adminErrorMessage(error);
    }
    // With two loads under way as numbers 1 and 2, the first finds asked at 2 when it ends, so its
    // answer and its error are dropped. isLoading stays true, because it now belongs to number 2.
    if (number != asked) co_return std::nullopt;
    if (message) errorMessage = message;
    isLoading = false;
    co_return answer;
}

Task<> AdminPromotionsViewModel::loadCalendar(Date from, Date to) {
    const Ref alive(this);
    // Kept before the wait, so that change() can load the same range again.
    lastCalendarRange = orderedRange(from, to);
    if (const auto days = co_await newest(isLoadingCalendar, calendarsAsked, fetchCalendar(*lastCalendarRange)))
        calendarDays = *days;
}

Task<> AdminPromotionsViewModel::loadHolidays() {
    const Ref alive(this);
    const auto holidays = co_await newest(isLoadingHolidays, holidaysAsked, fetchHolidays());
    if (!holidays) co_return;
    // Both lists come from one answer and are replaced without a wait in between, so definitions
    // are not paired with the promotions of another load.
    holidayDefinitions = holidays->definitions;
    holidayPromotions = holidays->promotions;
}

// Unlike a plain reload this drops the rows first, so the old year's holidays do not stand under
// the new year. If the load fails, the list stays empty.
Task<> AdminPromotionsViewModel::holidayYearChanged() {
    holidayDefinitions = std::vector<HolidayDefinition>();
    return loadHolidays();
}

Task<> AdminPromotionsViewModel::loadUpcoming() {
    const Ref alive(this);
    if (const auto items = co_await newest(isLoadingUpcoming, upcomingAsked, fetchUpcoming())) upcomingItems = *items;
}

// A day without an entry in the loaded calendar gives an empty list.
Promotions AdminPromotionsViewModel::promotions(Date day) const {
    const auto found = std::ranges::find(calendarDays.get(), dayKey(day), &PromotionsAPI::CalendarDay::date);
    return found == calendarDays->end() ? Promotions() : found->promotions;
}

// First and last day both count. The day must be given as the start of a day: for a holiday that
// ends on Dec 26, midnight of that day is kept, but 10:00 lies behind the limit and is dropped.
std::vector<HolidayDefinition> AdminPromotionsViewModel::holidays(Date day) const {
    const Calendar calendar = Calendar::current();
    std::vector<HolidayDefinition> holidays = holidayDefinitions;
    std::erase_if(holidays, [&](const HolidayDefinition& holiday) {
        return day < calendar.startOfDay(holiday.startDate) || day > calendar.startOfDay(holiday.endDate);
    });
    return holidays;
}

// Counts the positions that are taken more than once, not the promotions: positions 1, 1, 1, 2
// give 1, and 1, 1, 2, 2 give 2.
int AdminPromotionsViewModel::conflictCount(Date day) const {
    std::map<qint64, int> places;
    for (const Promotion& promotion : promotions(day))
        ++places[promotion.position];
    return int(std::ranges::count_if(places, [](const auto& place) { return place.second > 1; }));
}

std::optional<Promotion> AdminPromotionsViewModel::holidayPromotion(const HolidayDefinition& holiday) const {
    for (const Promotion& promotion : holidayPromotions.get()) {
        // The key is compared here too, because matches() also accepts a mere overlap of dates,
        // which a promotion for a neighbouring holiday could pass. The first hit wins.
        if (promotion.holidayKey == holiday.key && matches(promotion, holiday)) return promotion;
    }
    return std::nullopt;
}

// Finds the loaded state of a promotion that a caller may have held for a while. The list is
// searched first, then upcoming, holidays and calendar. One that has left them all, such as one
// switched off while only active ones are listed, is taken from lastChanged if it was the last to
// change; failing that, the caller gets back what it passed in.
Promotion AdminPromotionsViewModel::current(const Promotion& promotion) const {
    std::vector<const Promotions*> lists{&items.get(), &upcomingItems.get(), &holidayPromotions.get()};
    for (const PromotionsAPI::CalendarDay& each : calendarDays.get())
        lists.push_back(&each.promotions);
    for (const Promotions* list : lists) {
        const auto found = std::ranges::find(*list, promotion.id, &Promotion::id);
        if (found != list->end()) return *found;
    }
    return lastChanged && lastChanged->id == promotion.id ? *lastChanged : promotion;
}

Task<Promotion> AdminPromotionsViewModel::remembered(Task<Promotion> change) {
    const Ref alive(this);
    // If the change throws, the assignment is not reached and the earlier value stays.
    lastChanged = co_await std::move(change);
    co_return *lastChanged;
}

// Works on its own copy and mends what it can: position is raised to at least 1, priority to at
// least 0, and reversed ranges are turned round. What cannot be mended sets errorMessage and gives
// no payload.
auto AdminPromotionsViewModel::checked(Payload payload) -> std::optional<Payload> {
    payload.galleryId = payload.galleryId.trimmed();
    payload.position = std::max<qint64>(payload.position, 1);
    payload.priority = std::max<qint64>(payload.priority, 0);
    for (PromotionsAPI::DateRange& range : payload.dateRanges)
        range = orderedRange(range.startDate, range.endDate);
    const bool isHoliday = payload.sourceType == Source::holiday;
    // A key left over from a holiday is dropped when the source is another one, so that it is not
    // sent along.
    payload.holidayKey = isHoliday ? trimmedNonEmpty(payload.holidayKey) : std::nullopt;

    const char* missing = nullptr;
    // A later check overwrites an earlier one, so a single message remains: with neither dates nor
    // a gallery it is the one about the gallery.
    if (isHoliday && !payload.holidayKey) missing = "admin.promotions.validation.holidayRequired";
    if (payload.dateRanges.empty()) missing = "admin.promotions.validation.dateRangeRequired";
    if (payload.galleryId.isEmpty()) missing = "admin.promotions.validation.galleryRequired";
    if (!missing) return payload;
    errorMessage = localized(QString::fromLatin1(missing));
    return std::nullopt;
}

// Reloads follow only if perform() reports success; otherwise the sections stay as they are and
// the caller gets false.
template <class Result>
Task<bool> AdminPromotionsViewModel::change(Task<Result> work, const char* success) {
    const Ref alive(this);
    if (!co_await perform(std::move(work), localized(QString::fromLatin1(success)))) co_return false;
    co_await loadHolidays();
    // Skipped as long as no calendar was asked for. loadCalendar() overwrites lastCalendarRange,
    // which does no harm since it takes its dates by value.
    if (lastCalendarRange) co_await loadCalendar(lastCalendarRange->startDate, lastCalendarRange->endDate);
    co_await loadUpcoming();
    co_return true;
}

Task<bool> AdminPromotionsViewModel::createPromotion(Payload payload) {
    const auto form = checked(payload);
    if (!form) co_return false;
    co_return co_await change(api().create(request<PromotionsAPI::CreateRequest>(*form)),
                              "admin.promotions.action.createSuccess");
}

Task<bool> AdminPromotionsViewModel::updatePromotion(Promotion promotion, Payload payload) {
    const auto form = checked(payload);
    if (!form) co_return false;
    using Request = PromotionsAPI::UpdateRequest;
    auto changes = request<Request>(*form);
    changes.id = promotion.id;
    // The promotion as it was takes the same way through request() as the form, so both sides are
    // built alike and can be compared field by field. remembered() keeps the answer for current().
    co_return co_await change(remembered(api().update(changes, request<Request>(Payload::of(promotion)))),
                              "admin.promotions.action.updateSuccess");
}

Task<bool> AdminPromotionsViewModel::delete_(QString id) {
    co_return co_await change(api().delete_(id), "admin.promotions.action.deleteSuccess");
}

// The new state is the opposite of the one in the promotion passed in, and the message goes by
// that same value.
Task<> AdminPromotionsViewModel::toggleActive(Promotion promotion) {
    co_await change(remembered(api().setActive(promotion.id, !promotion.isActive)),
                    promotion.isActive ? "admin.promotions.action.turnedOff" : "admin.promotions.action.turnedOn");
}
