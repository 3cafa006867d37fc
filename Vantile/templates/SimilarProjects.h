#pragma once

#include "Vantile/templates/TemplatesNetworkManager.h"

#include <set>

// The templates that the backend finds like one of them, page by page: each once, and never that one itself.
class SimilarProjects final : public Object {
public:
    explicit SimilarProjects(QString sourceProjectID,
                             Ref<TemplatesNetworkManager> networkManager = TemplatesNetworkManager::shared());

    // The first one when `offset` is 0, else the one that follows the last.
    Task<TemplatesNetworkManager::Page> page(qint64 offset);

private:
    const QString sourceProjectID;
    const Ref<TemplatesNetworkManager> networkManager;
    std::set<QString> seenProjectIDs;
    // Counts those that were left out, too.
    qint64 currentOffset = 0;
};
