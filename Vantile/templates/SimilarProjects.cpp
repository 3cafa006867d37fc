#include "Vantile/templates/SimilarProjects.h"

#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/VectorSearchAPI.h"
#include "Vantile/templates/TemplateConversion.h"

SimilarProjects::SimilarProjects(QString sourceProjectID, Ref<TemplatesNetworkManager> networkManager)
    : sourceProjectID(std::move(sourceProjectID))
    , networkManager(std::move(networkManager)) {}

Task<TemplatesNetworkManager::Page> SimilarProjects::page(qint64 offset) {
    const Ref<SimilarProjects> self(this);
    // Kept only when the page has come.
    std::set<QString> seen = offset == 0 ? std::set{sourceProjectID} : seenProjectIDs;
    qint64 next = offset == 0 ? 0 : currentOffset;
    TemplatesNetworkManager::Page page;
    do {
        const auto found = co_await VectorSearchAPI{networkManager->currentClient()}.similar({
            .projectId = sourceProjectID,
            .limit = 20,
            .offset = next,
            .published = true,
            .projectType = networkManager->configStore->currentProjectType,
        });
        const auto& items = found.data.items;
        const std::size_t count = items.entries.size() + items.unreadable.size();
        page.projects = makeTemplateProjects(items.entries);
        // Without progress the backend would be asked the same for ever.
        page.hasMore = found.data.hasMore && count > 0;
        page.count += qint64(count);
        next += qint64(count);
        std::erase_if(page.projects, [&](const auto& each) { return !seen.insert(each.id).second; });
    } while (page.projects.empty() && page.hasMore);
    seenProjectIDs = std::move(seen);
    currentOffset = next;
    co_return page;
}
