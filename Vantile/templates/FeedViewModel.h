#pragma once

#include "Vantile/templates/TemplatesList.h"

#include <set>

// Templates in no order, for as long as the backend has some that were not shown yet.
class FeedViewModel final : public TemplatesList {
public:
    explicit FeedViewModel(Ref<TemplatesNetworkManager> networkManager = TemplatesNetworkManager::shared());

    Task<> loadMore() override;
    Task<> refresh();
    Task<> reload() override { return refresh(); }

private:
    const Ref<TemplatesNetworkManager> networkManager;
    std::set<QString> seenProjectIDs;
    int consecutiveNoNewBatches = 0;
    bool isEndReached = false;
    bool isMoreWanted = false;
};
