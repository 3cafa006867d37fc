/*
 * Lays out the screen of one ranked report: refresh, local search and sorting, backend filters and
 * the output. Search and sort order live in `State` and rearrange the rows already loaded, while
 * the filters change the model and need another load. Appearing calls `openReport`, and the button
 * and pulling down call `loadReport`. The model holds one report at a time, possibly of another
 * kind, so `output` compares kinds before it shows anything.
 */
#include "Vantile/console/reports/AdminStatsReportDetailView.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/numbers/ProjectActions.h"
#include "Vantile/console/reports/AdminStatsReportResultView.h"
#include "platform/foundation/Format.h"

using namespace Qt::StringLiterals;

namespace {

using Kind = AdminStatsReportKind;
using Model = Ref<AdminStatsViewModel>;

View quietText(const View& text) {
    return text.font(Caption).foreground(UIColor::named(u"secondaryLabel"_s));
}

// What the backend is asked for. It counts from the next refresh on.
View reportFilters(Kind kind, const Model& model) {
    // These two kinds offer no filters, so the whole section is left out instead of standing there
    // empty.
    if (kind == Kind::lowPerformers || kind == Kind::tagless) return {};
    Views rows;
    if (kind == Kind::topProjects || kind == Kind::trendingProjects || kind == Kind::topTags)
        rows.push_back(Picker("admin.stats.filter.metric", model->metric, adminOptions<AdminStatsAPI::Metric>()));
    // The label is made from the current limit each time the view is built. The stepper moves it
    // between 5 and 200 in steps of 5.
    const QString limit = format(localized("admin.stats.filter.limit"), {QString::number(model->limit)});
    rows.push_back(Stepper(limit, model->limit, 5, 200, 5));
    if (kind == Kind::topQueries) rows.push_back(Note("admin.stats.workspace.search.subtitle"));
    if (kind == Kind::topQueries)
        rows.push_back(Picker("admin.stats.filter.topQueriesMode", model->topQueriesMode,
                              adminOptions<AdminStatsAPI::TopQueriesMode>()));
    if (kind == Kind::similarQueries)
        rows.push_back(TextField("admin.stats.filter.similarQuery", model->similarQueryText));
    return Section("admin.stats.section.reportFilters", std::move(rows));
}

// Gives nothing for a kind without a paging state. Otherwise "all loaded" is the starting point,
// which a running load replaces first and a possible next page second. The button is therefore
// gone while a page is loading, so it can't ask for another.
View pagingFooter(Kind kind, const Model& model) {
    const auto state = model->pagingState(kind);
    if (!state) return {};
    View next = quietText(Text("admin.stats.pagination.allRowsLoaded"));
    if (model->isLoadingMore) {
        next = HStack(8, {ProgressView(), quietText(Text("admin.stats.pagination.loadingNext"))});
    } else if (model->canLoadMore(kind)) {
        next = Button("admin.stats.pagination.loadMore", u"arrow.down.circle"_s,
                      [model, kind] { return model->loadMore(kind); });
    }
    const QString loaded = format(localized("admin.stats.pagination.loaded"), {state->loaded, state->total});
    return VStack(Leading, 8, {quietText(Text(loaded)), next});
}

View output(const AdminStatsReportDetailView& view, const Ref<AdminStatsReportDetailView::State>& s) {
    const Model& model = view.model;
    const auto& report = model->report.get();
    // A fitting report comes before loading and errors, so rows that are there stay in sight
    // during a refresh or after a failed one.
    if (report && kindOf(*report) == view.kind) {
        return Group({AdminStatsReportResultView({report, s->localSearchText, s->localSortMode, s->showRawDebug},
                                                 *model, s->actions),
                      pagingFooter(view.kind, model)});
    }
    // Loading is tested before the message, so an older error doesn't cover a new attempt.
    if (model->isLoading) return ProgressView("loading.title");
    if (const auto& message = model->errorMessage.get())
        return VStack(Leading, 8, {quietText(Text(*message)), Button("button.refresh", [model, kind = view.kind] {
                                       return model->loadReport(kind);
                                   })});
    // Blanks count as no words: "  " asks for a query instead of saying that the output is empty.
    const bool lacksWords = view.kind == Kind::similarQueries && model->similarQueryText->trimmed().isEmpty();
    return Note(lacksWords ? "admin.stats.validation.similarQueryRequired" : "admin.stats.outputEmpty");
}

} // namespace

View AdminStatsReportDetailView::body(const Ref<State>& s) const {
    // Holds copies of model and kind, so the button and the pull gesture can call it after this
    // view value is gone.
    const auto load = [model = model, kind = kind] { return model->loadReport(kind); };
    const View list =
        List({Section(View(), {Button("button.refresh", load)}),
              Section("admin.stats.report.viewSection",
                      {TextField("admin.stats.report.filterRows", s->localSearchText),
                       Picker("admin.stats.report.sort", s->localSortMode, adminOptions<AdminStatsLocalSortMode>())}),
              reportFilters(kind, model), Section("admin.stats.outputSection", {output(*this, s)})});
    const bool isRaw = s->showRawDebug;
    return projectActionScreens(adminScreenChrome(list, title(kind)), s->actions)
        .toolbar(Trailing,
                 {Button(isRaw ? "admin.stats.debug.hide" : "admin.stats.debug.show",
                         isRaw ? u"ladybug.fill"_s : u"ladybug"_s, [s] { s->showRawDebug = !s->showRawDebug; })
                      .tint(UIColor::white())})
        .refreshable(load)
        .onAppear([model = model, kind = kind] { return model->openReport(kind); });
}
