#pragma once

#include "Vantile/backend/V2Gallery.h"
#include "Vantile/backend/V2Tag.h"
#include "platform/foundation/Task.h"

// What several modules look up in the catalogue. Errors go to whoever asks.

// The first 50 that a text finds, or that there are.
Task<std::vector<V2Tag>> searchTags(QString query, V2ProjectType projectType, QString lang);
// Published ones of this type alone.
Task<std::vector<V2Gallery>> searchGalleries(QString query, V2ProjectType projectType, QString lang);
// Finds projects by id, author and the names of files, those that were changed last first. The server only lists them,
// so each page is asked for when a search gets there, and kept.
class ProjectSearch final : public Object {
public:
    explicit ProjectSearch(V2ProjectType projectType)
        : projectType(projectType) {}
    Task<std::vector<V2Project>> find(QString query);

private:
    const V2ProjectType projectType;
    std::vector<V2Project> known;
    bool isComplete = false;
};
// Those that there are.
Task<std::vector<V2Project>> fetchProjects(std::vector<QString> ids);

Task<std::vector<V2Tag>> fetchTags(std::vector<qint64> identifiers, V2ProjectType projectType, QString lang);
