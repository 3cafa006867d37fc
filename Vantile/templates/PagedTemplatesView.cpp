/*
 * Shows one source of templates as a grid on black. The state holds the pages: the task starts the
 * first load, and pulling down reloads them.
 */
#include "Vantile/templates/PagedTemplatesView.h"

#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/TemplatesGrid.h"

namespace {

struct Pages {
    PagedTemplatesView view;

    struct State : ObservableObject {
        // The source is copied once, when the state is made.
        explicit State(const Pages& pages)
            : source(pages.view.source) {}

        Task<> begin() {
            // A list that already has projects is kept if begin() runs again.
            if (pages->projects->empty()) co_await pages->load(source);
        }

        const TemplatePages::Source source;
        const Ref<TemplatePages> pages = make<TemplatePages>();
    };

    View body(const Ref<State>& s) const {
        const EmptyStateView nothing{"empty.noData", "empty.tryRefresh"};
        return View(TemplatesGrid{s->pages, view.columns, view.spacing, view.insets, 1, nothing})
            .refreshable([s] { return s->pages->reload(); })
            .task([s] { return s->begin(); });
    }
};

} // namespace

View PagedTemplatesView::body() const {
    return onBlack(Pages{*this});
}
