#pragma once

#include "Vantile/admin/AdminStatsOperations.h"
#include "Vantile/admin/AdminStatsSummaries.h"
#include "Vantile/console/numbers/AdminStatsPeriod.h"
#include "Vantile/console/reports/AdminStatsReport.h"
#include "platform/foundation/ObservableObject.h"

class UserDefaults;

enum class AdminStatsPaidFilter { all, paid, free };
constexpr auto rawTexts(AdminStatsPaidFilter) {
    return std::array{"all", "paid", "free"};
}
QString title(AdminStatsPaidFilter filter);
QString title(AdminStatsAPI::TimeRange range);
QString title(AdminStatsAPI::Metric metric);
QString title(AdminStatsAPI::TopQueriesMode mode);

// What the statistics show, and what they are asked for. Of several loads only the newest counts: a filter that is
// changed never waits for what is under way.
class AdminStatsViewModel final : public ObservableObject {
public:
    explicit AdminStatsViewModel(UserDefaults& defaults);
    AdminStatsViewModel();

    // What is counted, beside the type of project that the whole console works on. All that can be chosen is kept for
    // the next start.
    Published<AdminStatsAPI::TimeRange> timeRange = AdminStatsAPI::TimeRange::week;
    Published<Date> dateFrom, dateTo; // for TimeRange::custom, in any order
    Published<AdminPlatformFilter> platformFilter = AdminPlatformFilter::all;
    Published<AdminStatsPaidFilter> paidFilter = AdminStatsPaidFilter::all;
    Published<bool> includeTest = false;
    // What reports are asked for as well.
    Published<AdminStatsAPI::Metric> metric = AdminStatsAPI::Metric::downloads;
    Published<int> limit = 20;
    Published<AdminStatsAPI::TopQueriesMode> topQueriesMode = AdminStatsAPI::TopQueriesMode::popular;
    Published<QString> similarQueryText;
    Published<std::optional<AdminStatsReportKind>> lastReportKind;

    // Another text whenever the dashboard would show something else.
    QString dashboardReloadKey() const;
    // The console's type of project stays.
    void resetDashboardFilters();
    AdminStatsPeriod period() const { return {timeRange, dateFrom, dateTo}; }

    // The dashboard, whose parts come together or not at all.
    Published<std::optional<AdminStatsAPI::ContentSummaryResponse>> contentSummary;
    Published<std::optional<AdminStatsAPI::SearchSummaryResponse>> searchSummary;
    Published<std::optional<AdminStatsAPI::QualitySummaryResponse>> qualitySummary;
    Published<std::optional<AdminStatsAPI::OpsSummaryResponse>> opsSummary;
    Published<bool> isDashboardLoading = false;
    Task<> loadDashboard();

    // The last report that came, of whatever kind.
    Published<std::shared_ptr<const AdminStatsReport>> report;
    Published<bool> isLoading = false; // its first rows
    Published<bool> isLoadingMore = false;
    Task<> loadReport(AdminStatsReportKind kind);
    // Unless it is there, as it would be answered now.
    Task<> openReport(AdminStatsReportKind kind);
    // Unless somebody has gone on to another one.
    Task<> reloadReport(AdminStatsReportKind kind);

    // Some reports come page by page.
    struct PagingState {
        qint64 loaded = 0;
        qint64 total = 0;
        bool operator==(const PagingState&) const = default;
    };
    std::optional<PagingState> pagingState(AdminStatsReportKind kind) const;
    bool canLoadMore(AdminStatsReportKind kind) const;
    Task<> loadMore(AdminStatsReportKind kind);

    // Shown by an alert, which clears it.
    Published<std::optional<QString>> errorMessage;

private:
    template <class Visit>
    void eachSetting(const Visit& visit);
    void persistState();

    AdminStatsAPI::Filter filter() const;
    QString reportKey() const;
    Task<AdminStatsReport> answer(AdminStatsReportKind kind, qint64 offset) const;
    Task<> loadRows(AdminStatsReportKind kind, bool reset);
    Published<qint64>* offsetOf(AdminStatsReportKind kind);

    UserDefaults& defaults;
    // Where the next page begins.
    Published<qint64> lowPerformersOffset = 0, taglessOffset = 0;
    // What the rows in sight were asked for. Another page of something else takes their place.
    QString shownReportKey;
    // Tell late answers from those that are still wanted.
    unsigned dashboardLoads = 0, reportLoads = 0;
};
