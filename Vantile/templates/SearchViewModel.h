#pragma once

#include "Vantile/templates/TemplatesList.h"

// A tag that is proposed to those who have not searched yet.
struct PopularTagItem {
    QString id;
    std::optional<qint64> tagIdentifier;
    QString title;
    QString query;
    std::optional<QString> backgroundHex;

    bool operator==(const PopularTagItem&) const = default;
};

// A gallery that is proposed to them.
struct PopularCollectionItem {
    QString id;
    std::optional<QString> galleryId;
    QString title;
    QString query;
    qint64 itemCount = 0;
    std::vector<TemplateProject> previewProjects; // four at most
};

// What the search finds: by words, in a gallery, with a tag or of a format. And what it proposes before.
class SearchViewModel final : public TemplatePages {
public:
    explicit SearchViewModel(Ref<TemplatesNetworkManager> networkManager = TemplatesNetworkManager::shared());

    Published<std::vector<PopularCollectionItem>> popularCollections;
    Published<std::vector<PopularTagItem>> popularTags;
    Published<bool> isLoadingDiscover = false;

    // The proposals, once. Who can change the catalogue gets them anew each time.
    Task<> loadDiscover();
    Task<> refreshDiscover();

    // Waits for a pause in typing. Blank text ends the search.
    Task<> search(QString query);
    Task<> searchGallery(QString galleryId);
    Task<> searchTag(qint64 tagIdentifier);
    // By the first of these formats.
    Task<> searchFormats(std::vector<int> ids);

private:
    Task<> searchSource(std::optional<QString> galleryId, std::optional<qint64> tagIdentifier);
    Task<std::vector<PopularCollectionItem>> refreshCollectionCounts(std::vector<PopularCollectionItem> items);

    const Ref<TemplatesNetworkManager> networkManager;
    bool didLoadDiscover = false;
};
