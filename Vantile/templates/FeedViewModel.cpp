#include "Vantile/templates/FeedViewModel.h"

#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/templates/templatesErrorMessage.h"

namespace {

constexpr qint64 limit = 20;
// The backend draws lots, so one batch without anything new says little.
constexpr int batchesUntilEnd = 3;

} // namespace

FeedViewModel::FeedViewModel(Ref<TemplatesNetworkManager> networkManager)
    : networkManager(std::move(networkManager)) {}

Task<> FeedViewModel::loadMore() {
    if (isEndReached) co_return;
    if (isLoading || isLoadingMore) {
        // Whoever is at the end by then would wait for ever: no more cards come into sight that could ask again.
        isMoreWanted = true;
        co_return;
    }
    if (projects->empty()) co_return co_await refresh();
    isLoadingMore = true;
    try {
        auto batch = co_await networkManager->fetchRandomProjects(limit, true);
        std::erase_if(batch, [this](const auto& project) { return !seenProjectIDs.insert(project.id).second; });
        consecutiveNoNewBatches = batch.empty() ? consecutiveNoNewBatches + 1 : 0;
        isEndReached = consecutiveNoNewBatches == batchesUntilEnd;
        isMoreWanted = isMoreWanted || batch.empty();
        if (!batch.empty()) projects.modify([&](auto& all) { std::ranges::move(batch, std::back_inserter(all)); });
    } catch (const Error&) {
        // The next card that comes into view asks again.
    }
    isLoadingMore = false;
    if (std::exchange(isMoreWanted, false) && !isEndReached) co_await loadMore();
}

Task<> FeedViewModel::refresh() {
    if (isLoading) co_return;
    isLoading = true;
    errorMessage = std::nullopt;
    foundNothing = false;
    try {
        auto batch = co_await networkManager->fetchRandomProjects(limit, true);
        if (!batch.empty()) {
            seenProjectIDs.clear();
            std::erase_if(batch, [this](const auto& project) { return !seenProjectIDs.insert(project.id).second; });
            projects = std::move(batch);
            consecutiveNoNewBatches = 0;
            isEndReached = false;
        }
        foundNothing = projects->empty();
    } catch (const Error& error) {
        if (projects->empty() && !isCancellation(error)) errorMessage = templatesErrorMessage(error);
    }
    isLoading = false;
}
