/*
 * Puts the statistics screen together: a header card, a pinned filter bar and, below it, the cards
 * for whichever of the four summaries the model holds. body() makes a key from the filters and the
 * environment and hands it to task() along with the load; the toolbar button, the pull to refresh
 * and the empty state start the same load. The summaries of an earlier load stay in view while a
 * new one runs. The measured width decides between one column and two.
 */
#include "Vantile/console/statistics/AdminStatsView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/AdminEnvironmentModeStore.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/numbers/ProjectActions.h"
#include "Vantile/console/statistics/AdminStatsFilterBar.h"
#include "Vantile/console/statistics/AdminStatsSections.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Model = Ref<AdminStatsViewModel>;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// Gives the newest time among the summaries that are there, or nothing if there are none. An empty
// optional compares as less than any date, so the first summary found wins over the empty start
// without a special case.
std::optional<Date> lastUpdatedAt(const Model& model) {
    std::optional<Date> latest;
    const auto consider = [&](const auto& summary) {
        if (summary.get()) latest = std::max(latest, std::optional(summary->generatedAt));
    };
    consider(model->contentSummary);
    consider(model->searchSummary);
    consider(model->qualitySummary);
    consider(model->opsSummary);
    return latest;
}

View headerCard(const Model& model) {
    const auto updated = lastUpdatedAt(model);
    return statsCard({VStack(Leading, 4,
                             {Text("admin.stats.workspace.title").font(UIFont::system(17, UIFontWeight::semibold)),
                              Text(title(AdminContextStore::shared()->selectedProjectType.get()))
                                  .font(Subheadline)
                                  .foreground(quiet())}),
                      Text(filterSummary(*model)).font(Caption).foreground(quiet()), when(updated.has_value(), [&] {
                          // The date is dereferenced inside the builder, behind the test for a
                          // value. Before the first summary arrives the line is left out.
                          return Text(format(localized("admin.stats.dashboard.updated"),
                                             {dateTimeText(*updated, DateStyle::Medium)}))
                              .font(Caption2)
                              .foreground(quiet());
                      })});
}

View refreshingState() {
    return statsCard(
        {HStack(8, {ProgressView(), Text("admin.stats.dashboard.refreshing").font(Caption).foreground(quiet())})});
}

View emptyState(const Model& model) {
    return statsCard({Text("admin.stats.dashboard.emptyTitle").font(Headline),
                      Text("admin.stats.dashboard.emptySubtitle").font(Caption).foreground(quiet()),
                      statsButton("button.refresh", [model] { return model->loadDashboard(); })});
}

// Turns the model into what stands below the filters. A missing summary leaves out its own cards
// and no others.
Views dashboardSections(const Ref<AdminStatsView::State>& s) {
    const Model& model = s->model;
    const auto& content = model->contentSummary.get();
    const auto& search = model->searchSummary.get();
    const auto& quality = model->qualitySummary.get();
    const auto& ops = model->opsSummary.get();
    const bool isEmpty = !content && !search && !quality && !ops;
    // The split matters with two columns: the short figures go to the left, the long cards to the
    // right. In one column they follow each other in the same order.
    const Views figures{
        when(content.has_value(), [&] { return overviewCard(*content); }),
        when(content && !content->series.daily.empty(), [&] { return trendCard(content->series.daily); })};
    const Views rest{when(content.has_value(), [&] { return contentCard(s, *content); }),
                     when(search.has_value(), [&] { return searchCard(s, *search); }),
                     when(quality.has_value(), [&] { return qualityCard(s, *quality); }),
                     when(ops.has_value(), [&] { return opsCard(s, *ops); })};
    // With no summary at all, both columns would be bare, so the plain group is used whatever the
    // width.
    const View cards = s->hasTwoColumns && !isEmpty
                           ? HStack(Top, 14, {VStack(14, figures).fillWidth(), VStack(14, rest).fillWidth()})
                           : Group({Group(figures), Group(rest)});
    // The first load shows just the refreshing card, since the empty state waits until loading has
    // ended. If that load fails, the empty state appears and offers another try.
    return {cards, when(model->isDashboardLoading, refreshingState),
            when(isEmpty && !model->isDashboardLoading, [&] { return emptyState(model); })};
}

} // namespace

View AdminStatsView::body(const Ref<State>& s) const {
    const Model model = s->model;
    // Holds the model itself, so the button, the refresh gesture and the task can call it after
    // this body has returned. Two loads may overlap; loadDashboard() then keeps the later one.
    const auto load = [model] { return model->loadDashboard(); };
    // The bar has its own background because the cards pass beneath it while it is pinned.
    const View filters =
        View(AdminStatsFilterBar{model}).padding({0, 0, 2, 0}).background(UIColor::named(u"systemGroupedBackground"_s));
    // The line below the bar goes with the contents, so that none stands above the filters while they are pinned.
    const View line = View(UIColor::gray(1, 0.08)).frame({}, 0.5);
    // The header card stands outside the section, so it scrolls away while the filters stay.
    const View cards =
        LazyVStackWithPinnedHeaders(14, {headerCard(model), Section(filters, dashboardSections(s))}).padding(16, 12);
    // The environment is added here because the model's own key lacks it. Without it, the figures
    // of one environment would stay on screen after a change to another.
    const QString key = model->dashboardReloadKey() + u'|' + rawValue(AdminEnvironmentModeStore::shared()->mode.get());
    // A width of 1200 is enough for two columns, 1199 is not. The state is written only when the
    // answer changes: going from 1300 to 1280 publishes nothing, so a layout pass does not set off
    // another for no reason.
    const auto measure = [s](const CGRect& frame) {
        constexpr double enough = 1200;
        if (const bool hasRoom = frame.width() >= enough; hasRoom != s->hasTwoColumns) s->hasTwoColumns = hasRoom;
    };
    // These are the same actions that the project rows in the cards are given, so what a row
    // starts is presented from here.
    return projectActionScreens(ScrollView(cards.overlay(line, Top).onFrameChange(measure)), s->actions)
        .navigationTitle("admin.modules.stats")
        .toolbarBackground(BarBackground::visible)
        .toolbar(Trailing, {Button("button.refresh", u"arrow.clockwise"_s, load)
                                .tint(UIColor::white())
                                .disabled(model->isDashboardLoading)})
        .refreshable(load)
        .task(key, load)
        .alert("error.title", model->errorMessage);
}
