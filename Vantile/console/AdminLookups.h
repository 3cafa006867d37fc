#pragma once

#include "Vantile/backend/V2Gallery.h"
#include "Vantile/backend/V2Tag.h"
#include "platform/foundation/Task.h"

// What several modules look up in the catalogue. Errors go to whoever asks.

// The first 50 that a text finds, or that there are.
Task<std::vector<V2Tag>> searchTags(QString query, V2ProjectType projectType, QString lang);
// Published ones of this type alone.
Task<std::vector<V2Gallery>> searchGalleries(QString query, V2ProjectType projectType, QString lang);
// By id, author and the names of files, among the 200 that were changed last; any project by its whole id.
Task<std::vector<V2Project>> searchProjects(QString query, V2ProjectType projectType);

Task<std::vector<V2Tag>> fetchTags(std::vector<qint64> identifiers, V2ProjectType projectType, QString lang);
