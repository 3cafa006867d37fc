#pragma once

#include "Vantile/backend/ProjectsAPI.h"
#include "Vantile/backend/TemplateSection.h"

class TemplatesConfigStore;
class UserDefaults;
struct SearchModel;

// The catalogue as the template screens ask for it. Every request is about the project type that the configuration
// store shows, and goes to the store's current environment. What fails is a TemplatesAPIError.
class TemplatesNetworkManager final : public Object {
public:
    using Projects = std::vector<TemplateProject>;
    struct Page {
        Projects projects;
        bool hasMore;
        // With those that cannot be shown: the next page begins behind them.
        qint64 count = qint64(projects.size());
    };

    static const Ref<TemplatesNetworkManager>& shared();

    TemplatesNetworkManager(Ref<URLSession> session, Ref<TemplatesConfigStore> configStore, UserDefaults& defaults);

    Task<std::vector<TemplateSection>> fetchFeed();

    // By meaning when the model has a query, else by its filters. Then a full page promises another one.
    Task<Page> searchProjects(SearchModel model);
    Task<Page> semanticSearch(QString query, qint64 limit, qint64 offset,
                              std::optional<ProjectsAPI::AspectRatioFilter> aspectRatio = {});
    // The hue is in degrees, the others are in percent.
    Task<Page> searchByColor(ColorHSV color, qint64 limit, qint64 offset);

    // A full page promises another one.
    Task<Page> fetchProjects(std::optional<QString> galleryId, std::optional<qint64> tagIdentifier, qint64 offset,
                             qint64 limit);
    Task<std::vector<TagModel>> fetchTags(qint64 limit, QString lang);
    Task<std::vector<GalleryModel>> fetchGalleries(qint64 limit, QString lang);
    Task<Projects> fetchRandomProjects(qint64 limit, std::optional<bool> published);
    Task<Page> fetchRecommendations(qint64 limit, qint64 offset, std::optional<double> minScore = {});

    // Tries the addresses in turn and returns the file on this computer. `progress` begins anew with each address.
    Task<QUrl> downloadProject(std::vector<QUrl> addresses, std::function<void(double)> progress);

    // Tells the backend that the person has downloaded a template or made it a favourite. Never fails.
    Task<> updateRank(QString projectId, bool favorite);

    // For calls that have no function here.
    APIClient currentClient() const;

    // Names this installation, and nobody.
    QString publicUserId() const;

    const Ref<URLSession> session;
    const Ref<TemplatesConfigStore> configStore;

private:
    // For whom a request asks.
    struct Audience {
        QString userId;
        QString lang;
        V2ProjectType projectType;
    };
    Audience audience() const;
    static void report(const QString& event, const ExperimentMeta& experiment, const Audience& audience,
                       const std::optional<QString>& projectId = {});

    UserDefaults& defaults;
    std::optional<ExperimentMeta> currentExperiment; // of the last feed
};
