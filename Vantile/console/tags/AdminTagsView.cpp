/*
 * The list of tags with its filters, selection and paging. The state owns the model, and the rows,
 * the detail screens and the editor sheets share it, so they all work on the same tags and
 * messages. Appearing, searching, pulling to refresh and changing a filter lead to load(true),
 * while the bar at the bottom asks for further pages. Alert and toast are attached here for the
 * model's messages.
 */
#include "Vantile/console/tags/AdminTagsView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/tags/AdminTagDetailView.h"
#include "Vantile/console/tags/AdminTagEditorSheet.h"

namespace {

using State = AdminTagsView::State;

AdminRow rowOf(const V2Tag& tag) {
    // A tag that doesn't say whether it is hidden counts as visible, as in visibilityText, so the
    // chip's colour and text agree.
    const bool isHidden = tag.hidden.value_or(false);
    AdminRow row{.title = withEmoji(tag.emoji, adminName(tag, localized("admin.tags.row.noName"))),
                 .subtitle = format(localized("admin.tags.row.identifier"), {QString::number(tag.identifier)}),
                 .chips = {StatusChip(visibilityText(tag), isHidden ? AdminColor::orange() : AdminColor::green())}};
    if (tag.projectType) row.chips.push_back(StatusChip(title(*tag.projectType), AdminColor::purple()));
    return row;
}

View list(const Ref<State>& s) {
    const Ref<AdminTagsViewModel> model = s->model;
    const View filters = AdminFiltersSection(
        "admin.tags.filtersSection", {projectTypeTile(AdminContextStore::shared()->selectedProjectType),
                                      filterTile("admin.tags.filter.hidden", model->hiddenFilter,
                                                 adminOptions<AdminTagHiddenFilter>(), AdminTagHiddenFilter::all)});
    const View batch = when(model->isSelecting, [&] {
        return AdminBatchSection("admin.tags.batch.section", "admin.tags.batch.selectedCount",
                                 model->selectedIds->size(),
                                 {Button("admin.tags.batch.retranslate", [s] { s->showRetranslateConfirm = true; })});
    });
    const auto row = [model](const V2Tag& tag) {
        return AdminSelectableLink<V2Tag>(model, tag, rowOf(tag),
                                          [tag, model] { return AdminTagDetailView{tag, model}; });
    };
    // Only typed text counts as a search here. An empty list under the hidden filter alone gets
    // the general text, and so does a query of nothing but spaces.
    const bool isSearching = !model->query->trimmed().isEmpty();
    const char* const emptyText = isSearching ? "admin.projects.search.empty" : "admin.tags.empty";
    const View tags = Section("admin.tags.listSection", {PagedRows(model->items.get(), model->paging(emptyText), row)});
    // The bar is built inside the condition because front() needs at least one item.
    const View bar = when(!model->items->empty(), [&] {
        const auto toTop = [s, first = model->items->front().id] { s->scroll.scrollTo(first, Top, true); };
        // An empty action stands for the last page having come.
        const Action more = model->hasMore ? Action([model] { return model->loadMore(); }) : Action();
        return AdminFeedQuickActionsBar(toTop, more, model->isLoadingMore);
    });
    return List({filters, batch, tags}).scrollProxy(s->scroll).safeAreaInset(Bottom, bar);
}

} // namespace

Task<> State::appear() {
    // Keeps the state, and with it the model, alive until the load is done, even if the screen
    // goes away meanwhile.
    const Ref alive(this);
    // The state's constructor has already put the initial query into the model, so the first load
    // asks for it. Rows that are there stay untouched; a list that came back empty is asked for
    // again.
    if (model->items->empty()) co_await model->load(true);
}

View AdminTagsView::body(const Ref<State>& s) const {
    const Ref<AdminTagsViewModel> model = s->model;
    const auto reload = [model] { return model->load(true); };
    // Overwriting is off for the batch; for a single tag, a switch on the detail screen decides.
    const auto retranslate = [model] {
        return Views{Button(
            "admin.tags.batch.retranslate", [model] { return model->retranslate(false); }, ButtonRole::destructive)};
    };
    // Project type and hidden filter are watched because fetch reads both, and rows loaded under
    // the old values would no longer match. The query has no such watcher: its reload is handed to
    // the search field.
    return adminListChrome(list(s), localized("admin.modules.tags"), model->isPerforming)
        .searchable(model->query, "admin.tags.filter.queryPlaceholder", reload)
        .toolbar(Trailing,
                 {AdminSelectionToggleToolbarButton(model->isSelecting, "admin.tags.batch.select",
                                                    "admin.tags.batch.done", [model] { model->toggleSelectionMode(); }),
                  AdminCreateToolbarButton("admin.tags.createButton", [s] { s->showCreateTagSheet = true; })})
        .sheet(s->showCreateTagSheet, [model] { return AdminTagEditorSheet{{}, model}; })
        .refreshable(reload)
        .task([s] { return s->appear(); })
        .onChange(AdminContextStore::shared()->selectedProjectType, reload)
        .onChange(model->hiddenFilter, reload)
        .confirmationDialog(localized("admin.tags.batch.retranslateConfirm"), s->showRetranslateConfirm, retranslate)
        .alert("error.title", model->errorMessage)
        .modifier(adminToast(model->statusMessage));
}
