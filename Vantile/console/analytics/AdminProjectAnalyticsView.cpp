#include "Vantile/console/analytics/AdminProjectAnalyticsView.h"

#include "Vantile/console/analytics/AnalyticsHeader.h"
#include "Vantile/console/analytics/AnalyticsSections.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/numbers/AdminStatsPeriod.h"
#include "Vantile/console/numbers/ProjectActions.h"
#include "Vantile/console/projects/AdminProjectDetailView.h"

using namespace Qt::StringLiterals;

View AdminProjectAnalyticsView::body(const Ref<State>& s) const {
    const auto model = s->model;
    const auto reload = [model, request = request] { return model->load(request); };
    const auto& payload = model->payload.get();

    Views cards{AnalyticsHeader{payload ? payload->project : initialProject,
                                payload ? std::optional(payload->appliedFilters) : std::nullopt, s->actions}};
    const auto addCard = [&cards](Views contents) {
        cards.push_back(statsCard(std::move(contents), {.padding = 14, .radius = 18}));
    };
    if (payload) {
        addCard(performanceSection(payload->summary));
        addCard(timelineSection(payload->series.daily));
        addCard(qualitySection(payload->quality, payload->breakdowns.tags));
        addCard(languagesSection(payload->breakdowns.languages));
        addCard(surfacesSection(payload->relations));
        addCard(operationsSection(payload->operations, s->actions));
    } else if (model->isLoading || !model->hasFailed) {
        addCard({ProgressView("admin.projectAnalytics.loading").fillWidth()});
    } else {
        addCard({statsSectionHeader("admin.projectAnalytics.emptyTitle", "admin.projectAnalytics.emptySubtitle"),
                 statsButton("button.refresh", reload)});
    }
    const View refresh = Button("button.refresh", u"arrow.clockwise"_s, reload).tint(UIColor::white());
    return adminScreenChrome(projectActionScreens(statsCards(std::move(cards)), s->actions),
                             localized("admin.projectAnalytics.title"))
        .toolbar(Trailing, {refresh.disabled(model->isLoading)})
        .refreshable(reload)
        .task(request, reload)
        .alert("error.title", model->errorMessage)
        // The project's own screen doesn't lead back here.
        .environment([](Environment& around) { around.remove(projectNumbers); });
}

View projectNumbersOfMonth(const V2Project& project) {
    const AdminStatsPeriod month{.timeRange = AdminStatsAPI::TimeRange::month};
    return AdminProjectAnalyticsView{project, projectDetailRequest(project.id, month.requested(), tzOffsetMinutes(),
                                                                   AdminPlatformFilter::all, month.days())};
}
