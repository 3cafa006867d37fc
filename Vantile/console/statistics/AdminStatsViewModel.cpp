/*
 * Keeps the settings of the statistics and loads two things with them: the dashboard's four
 * summaries and one report at a time. Settings are read from UserDefaults when the model is made,
 * and later changes write them back. Either kind of load draws a number from its own counter
 * before it waits, and drops its reply if a newer load of that kind has begun. reportKey() tells
 * which settings a report was asked with; openReport() and loadMore() use it to choose between
 * keeping, extending and starting over.
 */
#include "Vantile/console/statistics/AdminStatsViewModel.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"

#include <QSet>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// By what the dashboard counts projects that need care. Its reports list the same ones.
constexpr struct {
    qint64 minAgeDays, windowDays, maxDownloads, maxFavorites;
} rarelyUsed{30, 30, 5, 1};
// In days. The count on the dashboard and the tagless report both use it, so that the two agree.
constexpr qint64 taglessAge = 7;

// In seconds, as addingTimeInterval() takes them: 604800.
constexpr double week = 7 * 86400;
constexpr int mostRows = 200;

// Used both when the limit is stored and when rows are asked for, since the setting itself may
// hold anything: 0 becomes 1 and 500 becomes 200.
int rowsWithinReason(int limit) {
    return std::clamp(limit, 1, mostRows);
}

// How a setting is kept.
Value stored(Date date) {
    return date.timeIntervalSince1970();
}
Value stored(bool isOn) {
    return isOn;
}
Value stored(int limit) {
    return rowsWithinReason(limit);
}
Value stored(qint64 offset) {
    return offset;
}
Value stored(const QString& text) {
    return text;
}
template <TextEnumeration Option>
Value stored(Option option) {
    // The raw text is what is kept, so changing the raw value of an option makes a stored choice
    // unknown to restore().
    return rawValue(option);
}
template <class Option>
Value stored(const std::optional<Option>& option) {
    // No choice is kept as an empty Value. Reading that back changes nothing, so the setting then
    // has its initial value.
    return option ? stored(*option) : Value();
}

// What cannot be understood leaves the setting as it is.
void restore(Date& date, const Value& value) {
    if (const auto seconds = value.real()) date = Date::since1970(*seconds);
}
void restore(bool& isOn, const Value& value) {
    isOn = value.boolean().value_or(isOn);
}
void restore(int& limit, const Value& value) {
    // Bounded as a qint64 before it is narrowed: a stored 5000000000 becomes 200 instead of some
    // wrapped number.
    if (const auto number = value.integer()) limit = int(std::clamp<qint64>(*number, 1, mostRows));
}
void restore(qint64& offset, const Value& value) {
    // An offset below zero would ask for rows before the first, so -5 becomes 0.
    offset = std::max<qint64>(0, value.integer().value_or(offset));
}
void restore(QString& text, const Value& value) {
    text = value.text().value_or(text);
}
template <TextEnumeration Option>
void restore(Option& option, const Value& value) {
    // A text that names no known option falls back to the current one, for instance after an
    // option was removed.
    option = fromRawValue<Option>(value.text().value_or(QString())).value_or(option);
}
template <class Option>
void restore(std::optional<Option>& option, const Value& value) {
    if (const auto known = fromRawValue<Option>(value.text().value_or(QString()))) option = known;
}

std::optional<bool> isPaid(AdminStatsPaidFilter filter) {
    // No value means that payment does not matter. Otherwise the answer is true for paid and false
    // for the remaining choice.
    return filter == AdminStatsPaidFilter::all ? std::nullopt : std::optional(filter == AdminStatsPaidFilter::paid);
}

// Waits for a reply of one type and returns it as the variant AdminStatsReport. This lets answer()
// give back the same kind of task whichever report is asked for. The task is taken by value, so
// the coroutine owns it while it waits.
template <class Response>
Task<AdminStatsReport> asReport(Task<Response> reply) {
    co_return co_await std::move(reply);
}

QString idOf(const AdminStatsAPI::LowPerformersResponse::Item& item) {
    return item.projectId;
}
QString idOf(const V2Project& project) {
    return project.id;
}

// Joins two pages and drops rows whose id came earlier. Projects can move between pages while
// someone reads, so the next page may repeat some: a, b followed by b, c gives a, b, c. The order
// stays, and the row already shown is the one that is kept.
template <class Item>
std::vector<Item> mergedUnique(std::vector<Item> shown, std::vector<Item> next) {
    shown.insert(shown.end(), std::make_move_iterator(next.begin()), std::make_move_iterator(next.end()));
    QSet<QString> known;
    // The set is captured by reference, so copies of the predicate that the algorithm may make
    // still share one record of ids.
    std::erase_if(shown, [&](const Item& item) {
        const QString id = idOf(item);
        if (known.contains(id)) return true;
        known.insert(id);
        return false;
    });
    return shown;
}

// A response counts as paged if it has a total. Such a type also needs an idOf() for its items and
// an offset in offsetOf(), because loadRows() uses both.
template <class Response>
concept Paged = requires(const Response& response) { response.total; };

} // namespace

QString title(AdminStatsPaidFilter filter) {
    // The key is made from the raw value, so a new choice needs a translation under that name. The
    // choice of all shares the general word of the filters.
    return localized(filter == AdminStatsPaidFilter::all ? u"filters.all"_s : u"admin.projects."_s + rawValue(filter));
}

QString title(AdminStatsAPI::TimeRange range) {
    return localized(u"admin.stats.time."_s + rawValue(range));
}

QString title(AdminStatsAPI::Metric metric) {
    return localized(u"admin.stats.metric."_s + rawValue(metric));
}

QString title(AdminStatsAPI::TopQueriesMode mode) {
    return localized(u"admin.stats.mode."_s + rawValue(mode));
}

// The names are those of the keys.
template <class Visit>
void AdminStatsViewModel::eachSetting(const Visit& visit) {
    // Reading and writing both go through this list, so a setting added here is kept and restored
    // without further code. Changing a name loses what was stored under the old one.
    visit("metric", metric);
    visit("timeRange", timeRange);
    visit("dateFrom", dateFrom);
    visit("dateTo", dateTo);
    visit("includeTest", includeTest);
    visit("platformFilter", platformFilter);
    visit("paidFilter", paidFilter);
    visit("limit", limit);
    visit("topQueriesMode", topQueriesMode);
    visit("similarQueryText", similarQueryText);
    visit("lowPerformersOffset", lowPerformersOffset);
    visit("taglessOffset", taglessOffset);
    visit("lastReportKind", lastReportKind);
}

AdminStatsViewModel::AdminStatsViewModel()
    : AdminStatsViewModel(UserDefaults::standard()) {}

AdminStatsViewModel::AdminStatsViewModel(UserDefaults& defaults)
    : defaults(defaults) {
    // These are the initial values, set before the stored ones are read: a range of seven days
    // that ends now.
    dateTo = Clock::current().now();
    dateFrom = dateTo->addingTimeInterval(-week);
    eachSetting([&](const char* name, auto& setting) {
        // Restored before didSet is attached, and the order matters. persistState() writes all the
        // settings, so a change reported in the middle of this loop would overwrite stored values
        // that have not been read yet.
        setting.modify([&](auto& value) { restore(value, defaults.object(u"templates.adminStats."_s + name)); });
        setting.didSet([this] { persistState(); });
    });
}

void AdminStatsViewModel::persistState() {
    // Writes the whole list whichever setting changed. The limit is stored within its bounds even
    // if the setting is outside them.
    eachSetting([&](const char* name, const auto& setting) {
        defaults.set(stored(setting.get()), u"templates.adminStats."_s + name);
    });
}

// Two equal keys mean that the dashboard would be asked with the same choices. The view starts a
// load by it, and reportKey() builds on it.
QString AdminStatsViewModel::dashboardReloadKey() const {
    // Whole seconds are enough to tell two dates apart here, and fractions would make needless new
    // keys.
    const auto seconds = [](Date date) { return QString::number(qint64(date.timeIntervalSince1970())); };
    return QStringList{rawValue(AdminContextStore::shared()->selectedProjectType.get()),
                       rawValue(timeRange.get()),
                       rawValue(platformFilter.get()),
                       includeTest ? u"1"_s : u"0"_s,
                       rawValue(paidFilter.get()),
                       seconds(std::min(dateFrom.get(), dateTo.get())),
                       seconds(std::max(dateFrom.get(), dateTo.get()))}
        .join(u'|');
}

// Sets the filters that the dashboard uses and leaves metric, limit and the other report settings
// alone. The dates are taken anew from the clock, so the reload key can change even if the filters
// already had their defaults. Each assignment also stores the settings.
void AdminStatsViewModel::resetDashboardFilters() {
    const Date now = Clock::current().now();
    timeRange = AdminStatsAPI::TimeRange::week;
    dateFrom = now.addingTimeInterval(-week);
    dateTo = now;
    includeTest = false;
    platformFilter = AdminPlatformFilter::all;
    paidFilter = AdminStatsPaidFilter::all;
}

// Shared by the dashboard and the reports, so that both count the same projects. The period is not
// part of it, as some requests take none.
AdminStatsAPI::Filter AdminStatsViewModel::filter() const {
    return {.tzOffsetMinutes = tzOffsetMinutes(),
            .projectType = AdminContextStore::shared()->selectedProjectType,
            .platform = platformOf(platformFilter),
            .includeTest = includeTest,
            .paid = isPaid(paidFilter)};
}

Task<> AdminStatsViewModel::loadDashboard() {
    // Holds the model until the coroutine ends, even if the screen lets go of it while the replies
    // are on their way.
    const Ref alive(this);
    // Drawn before the first wait. If load 1 is still waiting when load 2 starts, the counter
    // stands at 2, and load 1 finds below that it has been overtaken.
    const unsigned number = ++dashboardLoads;
    isDashboardLoading = true;
    errorMessage = std::nullopt;
    const AdminStatsAPI stats{AdminAPIProvider::shared().makeClient()};
    // Filter and period are read once, before waiting, so the four requests agree even if a
    // setting changes meanwhile.
    const AdminStatsAPI::Filter filter = this->filter();
    const AdminStatsPeriod period = this->period();
    const qint64 days = period.days();
    std::optional<QString> message;
    try {
        // The four are waited for together and assigned only after that. If the wait throws, none
        // is replaced, and the summaries from before stay as they were.
        auto [content, search, quality, ops] = co_await all(
            stats.contentSummary({.period = period.requested(),
                                  .filter = filter,
                                  .topLimit = 8,
                                  .trendingLimit = 6,
                                  .tagLimit = 6,
                                  .recentDays = days}),
            stats.searchSummary({.popularLimit = 8, .recentLimit = 8, .modelLimit = 5, .recentDays = days}),
            stats.qualitySummary({.filter = filter,
                                  .sampleLimit = 5,
                                  .qualityRules = {{.lowPerformers = {{.minAgeDays = rarelyUsed.minAgeDays,
                                                                       .windowDays = rarelyUsed.windowDays,
                                                                       .maxDownloads = rarelyUsed.maxDownloads,
                                                                       .maxFavorites = rarelyUsed.maxFavorites}},
                                                    .tagless = {{.minAgeDays = taglessAge}}}}}),
            stats.opsSummary(
                {.projectType = filter.projectType, .platform = filter.platform, .recentDays = days, .limit = 6}));
        if (number != dashboardLoads) co_return;
        contentSummary = std::move(content);
        searchSummary = std::move(search);
        qualitySummary = std::move(quality);
        opsSummary = std::move(ops);
    } catch (const Error& error) {
        // Who has gone on to another screen is told nothing.
        if (!isCancellation(error)) message = adminErrorMessage(error);
    }
    // Tested again because an error also arrives here. An overtaken load must neither show its
    // message nor end the loading state, which now belongs to the newer one. A cancelled load that
    // is still the latest does end it, without a message.
    if (number != dashboardLoads) co_return;
    if (message) errorMessage = message;
    isDashboardLoading = false;
}

QString AdminStatsViewModel::reportKey() const {
    // The free text comes last, so a separator typed into it cannot shift the other parts. The key
    // is the same for each kind of report: a new metric makes even a tagless report count as
    // outdated.
    return dashboardReloadKey() + u'|' + rawValue(metric.get()) + u'|' + QString::number(limit) + u'|' +
           rawValue(topQueriesMode.get()) + u'|' + similarQueryText;
}

// Chooses the request for a kind of report. The offset matters for rarely used and tagless
// projects alone, as the other reports come in one piece.
Task<AdminStatsReport> AdminStatsViewModel::answer(AdminStatsReportKind kind, qint64 offset) const {
    const AdminStatsAPI stats{AdminAPIProvider::shared().makeClient()};
    const qint64 rows = rowsWithinReason(limit);
    const AdminStatsAPI::Filter filter = this->filter();
    switch (kind) {
    case AdminStatsReportKind::topProjects:
        return asReport(
            stats.topProjects({.metric = metric, .period = period().requested(), .filter = filter, .limit = rows}));
    case AdminStatsReportKind::trendingProjects:
        // Trending projects are asked for without a period, unlike the other two rankings.
        return asReport(stats.trendingProjects({.metric = metric, .filter = filter, .limit = rows}));
    case AdminStatsReportKind::topTags:
        return asReport(
            stats.topTags({.metric = metric, .period = period().requested(), .filter = filter, .limit = rows}));
    case AdminStatsReportKind::topQueries:
        return asReport(stats.topQueries({.mode = topQueriesMode, .limit = rows}));
    case AdminStatsReportKind::similarQueries:
        return asReport(stats.similarQueries({.query = similarQueryText->trimmed(), .limit = rows}));
    case AdminStatsReportKind::lowPerformers:
        // The same limits as in loadDashboard(), so the report lists the projects that the
        // dashboard counted.
        return asReport(stats.lowPerformers({.filter = filter,
                                             .minAgeDays = rarelyUsed.minAgeDays,
                                             .windowDays = rarelyUsed.windowDays,
                                             .maxDownloads = rarelyUsed.maxDownloads,
                                             .maxFavorites = rarelyUsed.maxFavorites,
                                             .limit = rows,
                                             .offset = offset}));
    case AdminStatsReportKind::tagless:
        // Handled below the switch, so that each way through the function ends in a return.
        break;
    }
    return asReport(stats.tagless({.projectType = filter.projectType,
                                   .platform = filter.platform,
                                   .includeTest = filter.includeTest,
                                   .paid = filter.paid,
                                   .minAgeDays = taglessAge,
                                   .limit = rows,
                                   .offset = offset}));
}

Task<> AdminStatsViewModel::loadReport(AdminStatsReportKind kind) {
    lastReportKind = kind;
    // Asking for similar queries needs some words. Returning here, before loadRows(), leaves the
    // report on screen as it is and shows the message instead.
    if (kind == AdminStatsReportKind::similarQueries && !trimmedNonEmpty(similarQueryText.get())) {
        errorMessage = localized("admin.stats.validation.similarQueryRequired");
        co_return;
    }
    co_await loadRows(kind, true);
}

Task<> AdminStatsViewModel::openReport(AdminStatsReportKind kind) {
    // Another one that is still on its way would take its place.
    const bool isOvertaken = isLoading && lastReportKind != kind;
    // A report is kept if it has this kind, was asked with the present settings and is not about
    // to be replaced. Going from tags to tagless and quickly back finds the tags still there, but
    // the tagless reply is due; loading again gives it an outdated number, and it is dropped.
    const bool isThere = report.get() && kindOf(*report.get()) == kind && shownReportKey == reportKey() && !isOvertaken;
    // Whoever has yet to write the words to compare has done nothing wrong.
    const bool lacksWords = kind == AdminStatsReportKind::similarQueries && !trimmedNonEmpty(similarQueryText.get());
    lastReportKind = kind;
    if (!isThere && !lacksWords) co_await loadReport(kind);
}

Task<> AdminStatsViewModel::reloadReport(AdminStatsReportKind kind) {
    // A change of settings may reach a report that is no longer the one chosen last. Loading for
    // it would push the chosen one aside.
    if (lastReportKind == kind) co_await loadReport(kind);
}

Task<> AdminStatsViewModel::loadMore(AdminStatsReportKind kind) {
    // If the settings have changed since the shown rows were asked for, the next page would not
    // fit them. The report then starts again from the first row.
    if (canLoadMore(kind)) co_await loadRows(kind, shownReportKey != reportKey());
}

// Loads the first page if reset is true, or else the page after the rows shown. Without reset, a
// report of this kind must be there already, which loadMore() ensures through canLoadMore().
Task<> AdminStatsViewModel::loadRows(AdminStatsReportKind kind, bool reset) {
    const Ref alive(this);
    const unsigned number = ++reportLoads;
    isLoading = reset;
    isLoadingMore = !reset;
    errorMessage = std::nullopt;
    // Taken before waiting, so that the key describes the question that was asked. If a setting
    // changes meanwhile, the key differs from the present one and the report counts as outdated.
    const QString key = reportKey();
    Published<qint64>* const nextOffset = offsetOf(kind);
    const qint64 offset = reset || !nextOffset ? 0 : nextOffset->get();
    std::optional<AdminStatsReport> next;
    std::optional<QString> message;
    try {
        next = co_await answer(kind, offset);
    } catch (const Error& error) {
        if (!isCancellation(error)) message = adminErrorMessage(error);
    }
    if (number != reportLoads) co_return;
    if (next) {
        // One report is held at a time, so the offset of the other has lost its meaning. The one
        // in use is set again just below.
        lowPerformersOffset = taglessOffset = 0;
        std::visit(
            [&]<class Response>(Response& response) {
                if constexpr (Paged<Response>) {
                    // The page as it came, whatever of it is shown already.
                    *nextOffset = offset + qint64(response.items.size());
                    if (reset) return;
                    // The shown report is of the same type here: extending is allowed for the
                    // matching kind alone, and a newer load would have ended this one above. The
                    // old rows are copied, as the shown report is const.
                    response.items = mergedUnique(std::get<Response>(*report.get()).items, std::move(response.items));
                }
            },
            *next);
        // Set before the report, so whoever reacts to the new report finds the key that belongs to
        // it.
        shownReportKey = key;
        report = std::make_shared<const AdminStatsReport>(*std::move(next));
    }
    if (message) errorMessage = message;
    isLoading = false;
    isLoadingMore = false;
}

// Names the offset that belongs to a kind. Null means that the report has no pages, and loadRows()
// then starts at 0.
Published<qint64>* AdminStatsViewModel::offsetOf(AdminStatsReportKind kind) {
    if (kind == AdminStatsReportKind::lowPerformers) return &lowPerformersOffset;
    if (kind == AdminStatsReportKind::tagless) return &taglessOffset;
    return nullptr;
}

auto AdminStatsViewModel::pagingState(AdminStatsReportKind kind) const -> std::optional<PagingState> {
    const auto& shown = report.get();
    // The report held may be of another kind than the one asked about, in which case its numbers
    // say nothing here.
    if (!shown || kindOf(*shown) != kind) return std::nullopt;
    return std::visit(
        []<class Response>(const Response& response) -> std::optional<PagingState> {
            if constexpr (Paged<Response>) {
                const auto loaded = qint64(response.items.size());
                // The total is never below the rows loaded. If 45 are shown and the latest reply
                // speaks of 40, both numbers are 45, and no further page is offered.
                return PagingState{loaded, std::max(loaded, response.total)};
            } else {
                return std::nullopt;
            }
        },
        *shown);
}

bool AdminStatsViewModel::canLoadMore(AdminStatsReportKind kind) const {
    const auto state = pagingState(kind);
    // No page is offered while any report load runs. Otherwise scrolling on could start the same
    // page twice, and each start would make the one before it void.
    return state && state->loaded < state->total && !isLoading && !isLoadingMore;
}
