#pragma once

#include "Vantile/backend/TemplateSection.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

class TemplatesNetworkManager;

// The sections of the templates home, in the order of the feed.
class TemplatesViewModel final : public ObservableObject {
public:
    explicit TemplatesViewModel(Ref<TemplatesNetworkManager> networkManager);
    TemplatesViewModel();

    Published<std::vector<TemplateSection>> sections;
    Published<bool> isLoading = false;
    // Only while there is nothing to show.
    Published<std::optional<QString>> errorMessage;

    Task<> load();
    // Further projects of a section. What fails changes nothing.
    Task<> loadMore(TagModel tag);
    Task<> loadMore(GalleryModel gallery);

private:
    template <class Model>
    Task<> loadMore(QString id, std::optional<QString> galleryId, std::optional<qint64> tagIdentifier,
                    std::size_t offset);

    const Ref<TemplatesNetworkManager> networkManager;
};
