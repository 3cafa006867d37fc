/*
 * Shows the endless feed inside a navigation stack of its own. The state owns the FeedViewModel,
 * and the view's task starts the first load. Until that brings something, grey tiles and a spinner
 * stand in; then the grid takes over and works on the same model.
 */
#include "Vantile/templates/FeedView.h"

#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FeedViewModel.h"
#include "Vantile/templates/TemplatesGrid.h"
#include "platform/declarative/Lazy.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/ScrollView.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/ui/columnsFor.h"

#include <vector>

namespace {

// Where the first templates will be.
View skeletons() {
    // The true ratios are not known yet, so each tile is a portrait of three to four.
    constexpr double ratio = 0.75;
    const Shape outline = RoundedRectangle(14);
    const View tile =
        outline.fill(UIColor::gray(1, 0.06)).overlay(outline.stroke(UIColor::gray(1, 0.08))).scaledToFit(ratio);
    return GeometryReader([tile](CGSize size) {
        // Three rows of tiles, whatever the width: 2 columns make 6 tiles, 5 make 15.
        const auto columns = std::size_t(columnsFor(size.width, 3, usualTemplateWidth));
        return ScrollView(
            LazyVGrid(std::vector<GridItem>(columns), 10, Views(3 * columns, tile)).padding({12, 12, 0, 12}));
    });
}

struct Feed {
    struct State : ObservableObject {
        Task<> begin() {
            // The task can run again when the screen comes back, and what was loaded then stays.
            // For an empty list loadMore goes on to refresh, which sets isLoading.
            if (viewModel->projects->empty()) co_await viewModel->loadMore();
        }
        const Ref<FeedViewModel> viewModel = make<FeedViewModel>();
    };
    View body(const Ref<State>& s) const {
        const Ref<FeedViewModel> list = s->viewModel;
        // Both are needed: a refresh of a filled feed keeps its templates in sight instead of
        // falling back to the tiles.
        const bool isWaiting = list->isLoading && list->projects->empty();
        const View shown =
            isWaiting ? skeletons().overlay(CatalogueSpinner()) : View(TemplatesGrid{.list = list, .ahead = 6});
        return onBlack(shown)
            .refreshable([list] { return list->refresh(); })
            .task([s] { return s->begin(); })
            .navigationTitle("nav.feed");
    }
};

} // namespace

View FeedView::body() const {
    return NavigationStack(Feed());
}
