/*
 * Shows the reviews as a paged list with filters, and in selection mode adds a section for work on
 * the chosen ones. The state holds what belongs to the screen, such as the mode and the batch
 * options, while the list, the selection and the orders live in the view model. Filter changes and
 * submitted searches load the list anew. Replies go out straight from the batch section, or
 * through the bulk sheet, which works on a model of its own made from the selection. Messages of
 * both models are shown here.
 */
#include "Vantile/console/reviews/AdminReviewsView.h"

#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/reviews/AdminReviewDetailView.h"
#include "Vantile/console/reviews/AdminReviewRowView.h"
#include "Vantile/console/reviews/AdminReviewsBulkSendSheet.h"
#include "Vantile/console/reviews/AdminReviewsConfigSheet.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Model = AdminReviewsViewModel;
using State = AdminReviewsView::State;

// The fields of the model are bound directly, so a tile changes the filter itself, and the loading
// is left to the onChange handlers in body. The app key is typed letter by letter and therefore
// loads only on submit.
View filters(const Ref<Model>& model) {
    // Works for each filter type that has an "all" value, which stands for no restriction.
    const auto tile = []<class Filter>(const char* name, Published<Filter>& filter) {
        return filterTile(name, filter, adminOptions<Filter>(), Filter::all);
    };
    const std::vector reviews{tile("admin.reviews.filter.store", model->storeFilter),
                              tile("admin.reviews.filter.answered", model->answeredFilter),
                              tile("admin.reviews.filter.hasAi", model->hasAiFilter),
                              tile("admin.reviews.filter.rating", model->ratingFilter)};
    const std::vector replies{tile("admin.reviews.filter.responseOutdated", model->outdatedFilter),
                              tile("admin.reviews.filter.responseState", model->responseStateGroupFilter)};
    // The title gets the tiles of both bars in one vector, while the bars keep their own.
    std::vector<FilterTile> all = reviews;
    all.insert(all.end(), replies.begin(), replies.end());
    return Section(AdminFiltersTitle("admin.reviews.filtersSection", all),
                   {TextField("admin.reviews.filter.appKeyPlaceholder", model->appKeyFilter)
                        .onSubmit([model] { return model->load(true); })
                        .listRowLine({}),
                    VStack(-4, {FilterBar(reviews), FilterBar(replies)}).listRowInsets({})});
}

// The options here are read when a button is tapped, not when the section is built, because the
// actions capture the state and not its values.
View batch(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const std::size_t count = model->selectedReviewKeys->size();
    const auto numbered = [](const char* key, qint64 number) {
        return format(localized(QString::fromLatin1(key)), {QString::number(number)});
    };
    // The stepper runs from 0 to 4 and its label adds one. With fixedVariantIndex at 2 the label
    // says 3, and 2 is what goes to sendSelected.
    Views rows{
        Text(numbered("admin.reviews.batch.selectedCount", qint64(count)))
            .foreground(UIColor::named(u"secondaryLabel"_s)),
        Toggle("admin.reviews.batch.includeAnswered", s->includeAnsweredBatch),
        Toggle("admin.reviews.batch.forceRegenerate", s->forceRegenerateBatch),
        Stepper(numbered("admin.reviews.batch.variantIndex", s->fixedVariantIndex + 1), s->fixedVariantIndex, 0, 4)};
    // Gives the batch buttons one common condition: something is chosen, and no order is under
    // way. It holds rows by reference and is used only before rows is moved into the section.
    const auto add = [&](const char* title, const Action& action) {
        rows.push_back(Button(title, action).disabled(count == 0 || model->isOrdering));
    };
    add("admin.reviews.action.enrichSelected",
        [s, model] { return model->enrichSelected(s->includeAnsweredBatch, s->forceRegenerateBatch); });
    add("admin.reviews.action.openBulkReview", [s] { s->openBulkReview(); });
    add("admin.reviews.action.sendSelectedVariants", [model] { return model->sendSelected(u"ai_selected"_s); });
    // The one source that goes with a number. The others leave variantIndex empty.
    add("admin.reviews.action.sendFixedVariant",
        [s, model] { return model->sendSelected(u"ai_variant"_s, s->fixedVariantIndex.get()); });
    add("admin.reviews.action.sendDrafts", [model] { return model->sendSelected(u"draft"_s); });
    return Section("admin.reviews.batch.section", std::move(rows));
}

// In selection mode a tap chooses the review, otherwise it opens the details. The closures take
// copies of the key or the review, because the reference is only good while the rows are built.
View row(const Ref<State>& s, const AdminReviewListItem& review) {
    const View label = AdminReviewRowView(review, s->selectionMode);
    if (!s->selectionMode) return NavigationLink(label, [key = review.key()] { return AdminReviewDetailView{key}; });
    return AdminSelectableRow(s->model->selectedReviewKeys->contains(review.key()), label,
                              [model = s->model, review] { model->toggleSelection(review); });
}

View list(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const View quickActions =
        Section("admin.reviews.quickActionsSection", {Button("admin.reviews.action.enrichMissing", [model] {
                                                          return model->enrichMissing();
                                                      }).disabled(model->isOrdering)});
    const View reviews =
        Section("admin.reviews.listSection", {PagedRows(model->items.get(), model->paging("admin.reviews.empty"),
                                                        [s](const auto& review) { return row(s, review); })});
    // The bar needs a first row to scroll to, and front() may not be called on an empty list.
    const View bar = when(!model->items->empty(), [&] {
        const auto toTop = [s, first = model->items->front().id] { s->scroll.scrollTo(first, Top, true); };
        // An empty action when there are no further pages, so that the bar has nothing to load.
        const Action more = model->hasMore ? Action([model] { return model->loadMore(); }) : Action();
        return AdminFeedQuickActionsBar(toTop, more, model->isLoadingMore);
    });
    return List({filters(model), quickActions, when(s->selectionMode, [&] { return batch(s); }), reviews})
        .scrollProxy(s->scroll)
        .safeAreaInset(Bottom, bar);
}

} // namespace

void State::toggleSelectionMode() {
    selectionMode = !selectionMode;
    // Leaving the mode drops the selection, so the next round starts with nothing chosen.
    if (!selectionMode) model->selectedReviewKeys = std::set<AdminReviewKey>();
}

void State::openBulkReview() {
    // selection() returns a copy, so the sheet keeps working on these reviews even if the
    // selection changes behind it. The model is put in place before the flag is set, since the
    // sheet is built from bulkReview.
    bulkReview = make<AdminReviewBulkSendViewModel>(model->selection());
    showBulkReviewSheet = true;
}

// Two ways of loading are used: load(true) for a changed filter, a submitted search, a pull to
// refresh and replies sent from the sheet, and reload() when the screen appears or a record has
// changed.
View AdminReviewsView::body(const Ref<State>& s) const {
    const Ref<Model> model = s->model;
    const auto reload = [model] { return model->load(true); };
    // Taken once, so that the sheet and the three message handlers at the end work with the same
    // model. Until the first bulk round this is the one made with no keys, so it is there to be
    // bound to from the start.
    const Ref<AdminReviewBulkSendViewModel> bulkReview = s->bulkReview;
    const auto bulkSheet = [s, bulkReview, reload] {
        return AdminReviewsBulkSendSheet{bulkReview, reload, [s] { s->selectionMode = false; }};
    };
    // Views in the list find this action in the environment under recordChanged, and through it
    // can have the list reloaded without knowing its model.
    return adminListChrome(list(s).environment(recordChanged, SharedAction([model] { return model->reload(); })),
                           localized("admin.modules.reviews"))
        .searchable(model->query, "admin.reviews.filter.queryPlaceholder", reload)
        .toolbar(Trailing,
                 {AdminSelectionToggleToolbarButton(s->selectionMode, "admin.reviews.batch.select",
                                                    "admin.reviews.batch.done", [s] { s->toggleSelectionMode(); }),
                  AdminToolbarButton("admin.reviews.settingsButton", u"gearshape.circle"_s,
                                     [s] { s->showConfigSheet = true; })})
        .sheet(s->showConfigSheet, [] { return AdminReviewsConfigSheet(); })
        .sheet(s->showBulkReviewSheet, bulkSheet)
        .refreshable(reload)
        .task([model] { return model->reload(); })
        .onChange(model->storeFilter, reload)
        .onChange(model->answeredFilter, reload)
        .onChange(model->hasAiFilter, reload)
        .onChange(model->ratingFilter, reload)
        .onChange(model->outdatedFilter, reload)
        .onChange(model->responseStateGroupFilter, reload)
        .alert("error.title", model->errorMessage)
        .modifier(adminToast(model->statusMessage))
        .alert("admin.warning.title", model->warningMessage)
        .alert("admin.warning.title", bulkReview->warningMessage)
        .alert("error.title", bulkReview->errorMessage)
        .modifier(adminToast(bulkReview->statusMessage));
}
