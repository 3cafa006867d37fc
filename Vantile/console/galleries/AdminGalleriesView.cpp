/*
 * Lists galleries with filters, search, paging and a mode for selecting several at once. Filters,
 * query and selection live in the model, and State holds the flags that open the sheet and the two
 * confirmation dialogs. The filters take part in loading, so a change to one of them, or to the
 * project type, loads the list anew. Batch work takes two steps: a button in the list raises a
 * flag, and the dialog's button in body() starts the model's task.
 */
#include "Vantile/console/galleries/AdminGalleriesView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/galleries/AdminGalleryDetailView.h"
#include "Vantile/console/galleries/AdminGalleryEditorSheet.h"
#include "platform/foundation/DateTexts.h"

namespace {

using State = AdminGalleriesView::State;

AdminRow rowOf(const V2Gallery& gallery) {
    // Always gives a chip, one for yes and another for no, so that both states can be read off the
    // row.
    const auto chip = [](bool isSo, const char* text, const UIColor& color, const char* otherText,
                         const UIColor& otherColor) {
        return StatusChip(localized(QString::fromLatin1(isSo ? text : otherText)), isSo ? color : otherColor);
    };
    const V2GalleryFilterMode mode = effectiveFilterMode(gallery);
    // A gallery that doesn't say whether it is a test counts as live. Likewise a missing pin below
    // means not pinned, but that adds no chip at all.
    AdminRow row{.title = withEmoji(gallery.emoji, adminName(gallery, localized("admin.galleries.row.noName"))),
                 .chips = {chip(gallery.published, "admin.galleries.row.published", AdminColor::green(),
                                "admin.galleries.row.unpublished", AdminColor::gray()),
                           chip(gallery.test.value_or(false), "admin.galleries.row.test", AdminColor::orange(),
                                "admin.galleries.row.live", AdminColor::blue()),
                           StatusChip(title(mode), mode == V2GalleryFilterMode::vector ? AdminColor::purple()
                                                                                       : AdminColor::teal())}};
    if (gallery.pin.value_or(false))
        row.chips.push_back(StatusChip(localized("admin.galleries.row.pin"), AdminColor::pink()));
    if (gallery.updatedAt)
        row.captions << format(localized("admin.galleries.row.updatedAt"),
                               {dateTimeText(*gallery.updatedAt, DateStyle::Medium)});
    return row;
}

View filters(const Ref<AdminGalleriesViewModel>& model) {
    const auto option = [](bool value, const char* title, const char* symbol) {
        return TaggedOption<bool>{value, localized(QString::fromLatin1(title)), QString::fromLatin1(symbol)};
    };
    // The tiles change the published values and start nothing themselves; the onChange handlers in
    // body() do the loading. A filter added here needs such a handler there, or the list stays as
    // it was.
    return AdminFiltersSection("admin.galleries.filtersSection",
                               {projectTypeTile(AdminContextStore::shared()->selectedProjectType),
                                filterTile("admin.galleries.filter.publishedOnly", model->publishedOnly,
                                           {option(true, "admin.galleries.filter.publishedOnly", "checkmark.seal"),
                                            option(false, "admin.projects.unpublished", "eye.slash")},
                                           true),
                                filterTile("admin.galleries.filter.testOnly", model->testOnly,
                                           {option(true, "admin.galleries.row.test", "testtube.2"),
                                            option(false, "admin.galleries.row.live", "bolt.horizontal.circle")},
                                           false)});
}

View list(const Ref<State>& s) {
    const Ref<AdminGalleriesViewModel> model = s->model;
    // The section exists just while galleries are being selected. Its buttons merely ask for
    // confirmation, so a slip of the finger starts no work on the selected galleries.
    const View batch = when(model->isSelecting, [&] {
        return AdminBatchSection(
            "admin.galleries.batch.section", "admin.galleries.batch.selectedCount", model->selectedIds->size(),
            {Button("admin.galleries.batch.reembed", [s] { s->showReembedConfirm = true; }),
             Button("admin.galleries.batch.retranslate", [s] { s->showRetranslateConfirm = true; })});
    });
    // Keeps its own Ref to the model, because rows and the detail views behind them are made after
    // this function has chosen its parts.
    const auto row = [model](const V2Gallery& gallery) {
        return AdminSelectableLink<V2Gallery>(model, gallery, rowOf(gallery),
                                              [gallery, model] { return AdminGalleryDetailView{gallery, model}; });
    };
    // Blanks alone are no search. With " " in the field an empty list says that there are no
    // galleries, and not that the search found none.
    const bool isSearching = !model->query->trimmed().isEmpty();
    const char* const emptyText = isSearching ? "admin.projects.search.empty" : "admin.galleries.empty";
    return List(
        {filters(model), batch,
         Section("admin.galleries.listSection", {PagedRows(model->items.get(), model->paging(emptyText), row)})});
}

} // namespace

View AdminGalleriesView::body(const Ref<State>& s) const {
    const Ref<AdminGalleriesViewModel> model = s->model;
    // Shared by search, pull and the filters, which all need the list from its beginning. The
    // first appearance goes through the model's own reload() instead.
    const auto reload = [model] { return model->load(true); };
    const auto answer = [](const char* title, const Action& action) {
        // Copies title and action, because the dialog calls this after answer() has returned and
        // references to its parameters would dangle.
        return [=] { return Views{Button(title, action, ButtonRole::destructive)}; };
    };
    // Reads the project type when the sheet is built and not when the body is, so a new gallery
    // starts with the type selected at that moment.
    const auto create = [model] {
        return AdminGalleryEditorSheet{{}, model, AdminContextStore::shared()->selectedProjectType};
    };
    return adminListChrome(list(s), localized("admin.modules.galleries"), model->isPerforming)
        .searchable(model->query, "admin.galleries.filter.queryPlaceholder", reload)
        .toolbar(
            Trailing,
            {AdminSelectionToggleToolbarButton(model->isSelecting, "admin.galleries.batch.select",
                                               "admin.galleries.batch.done", [model] { model->toggleSelectionMode(); }),
             AdminCreateToolbarButton("admin.galleries.createButton", [s] { s->showCreateSheet = true; })})
        .sheet(s->showCreateSheet, create)
        .refreshable(reload)
        .task([model] { return model->reload(); })
        .onChange(AdminContextStore::shared()->selectedProjectType, reload)
        .onChange(model->publishedOnly, reload)
        .onChange(model->testOnly, reload)
        .confirmationDialog(localized("admin.galleries.batch.reembedConfirm"), s->showReembedConfirm,
                            answer("admin.galleries.batch.reembed", [model] { return model->reembedSelected(); }))
        .confirmationDialog(
            localized("admin.galleries.batch.retranslateConfirm"), s->showRetranslateConfirm,
            answer("admin.galleries.batch.retranslate", [model] { return model->retranslateSelected(false); }))
        .alert("error.title", model->errorMessage)
        .modifier(adminToast(model->statusMessage));
}
