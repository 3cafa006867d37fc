#pragma once

#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

#include <map>

// Promotions know only the ids of their galleries.
class AdminGalleryTitles final : public ObservableObject {
public:
    // The id, as long as there is nothing better.
    QString operator[](const QString& galleryId) const;
    // Asks for those that are still missing. Failing that, the ids stay.
    Task<> learn(std::vector<QString> galleryIds);

private:
    Published<std::map<QString, QString>> titles;
};
