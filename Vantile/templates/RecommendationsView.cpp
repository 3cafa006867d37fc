/*
 * Shows recommendations in a two-column PagedTemplatesView, whose source asks the shared manager
 * for twenty at a time, starting at the given offset.
 */
#include "Vantile/templates/RecommendationsView.h"

#include "Vantile/templates/PagedTemplatesView.h"

View RecommendationsView::body() const {
    const auto chosen = [](qint64 offset) {
        constexpr qint64 limit = 20;
        return TemplatesNetworkManager::shared()->fetchRecommendations(limit, offset);
    };
    return View(PagedTemplatesView{.source = chosen, .columns = 2, .spacing = 12, .insets = {10, 20, 12, 20}})
        .navigationTitle("tab.search.ai");
}
