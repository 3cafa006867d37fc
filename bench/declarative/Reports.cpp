/*
 * Checks that a report of 1,000 rows opens and scrolls about as quickly as one of 20. Both are
 * built from made-up responses, shown through the same view and measured repeatedly, and the best
 * times are compared as ratios. A cost that grows with the number of rows would show there.
 */
#include "bench/declarative/Reports.h"

#include "Vantile/console/reports/AdminStatsReportResultView.h"
#include "bench/declarative/scrolled.h"
#include "bench/support/Bench.h"
#include "platform/declarative/List.h"
#include "platform/foundation/FileManager.h"

#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

// As it is once so many rows have come, page by page.
struct Report {
    std::shared_ptr<const AdminStatsReport> report;
    // Made anew for each Report, as reportOf gives only the first member; copies share them.
    Ref<AdminStatsViewModel> model = make<AdminStatsViewModel>();
    Ref<AdminStatsActionsViewModel> actions = make<AdminStatsActionsViewModel>([] { return Task<>::sleep(0); });

    View body() const { return List({Section(View(), {AdminStatsReportResultView({report}, *model, actions)})}); }
};

Report reportOf(int rows) {
    AdminStatsAPI::LowPerformersResponse response;
    // More than the rows in either report, so the response looks like one with further pages to
    // come.
    response.total = 2000;
    for (int i = 0; i < rows; ++i) {
        V2Project project;
        project.id = u"project-%1"_s.arg(i);
        project.projectType = V2ProjectType::template_;
        response.items.push_back({project.id, double(i % 10), double(i % 3), Date{700'000'000}, project});
    }
    return {std::make_shared<const AdminStatsReport>(std::move(response))};
}

// The quickest of several, which the rest of the machine has disturbed least.
Scrolled measured(int rows) {
    const Report report = reportOf(rows);
    Scrolled best = scrolled(report, 50);
    for (int i = 0; i < 8; ++i) {
        const Scrolled next = scrolled(report, 50);
        // Each time is the least of nine runs on its own, so the three may come from different
        // runs.
        best = {std::min(best.opening, next.opening), std::min(best.longestFrame, next.longestFrame),
                std::min(best.frame, next.frame)};
    }
    return best;
}

} // namespace

void reports() {
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    const Scrolled few = measured(20), many = measured(1000);
    std::printf("reports: 20 rows open in %.2f ms and scroll in %.2f ms, 1,000 rows in %.2f and %.2f ms\n", few.opening,
                few.frame, many.opening, many.frame);
    // Fifty times as many rows: work on every row would push the ratio far above 1.
    report("opening a report of 1,000 rows / of 20", many.opening / few.opening, 1.2, "x");
    report("a frame of it that scrolls", many.frame / few.frame, 1.2, "x");
}
