#include "Vantile/templates/TemplatesNetworkManager.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/FeedAPI.h"
#include "Vantile/backend/GalleriesAPI.h"
#include "Vantile/backend/RecommendationsAPI.h"
#include "Vantile/backend/SearchModel.h"
#include "Vantile/backend/TagsAPI.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/NetworkError.h"
#include "Vantile/templates/TemplateConversion.h"
#include "Vantile/templates/TemplateDownload.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

const QString publicUserIdKey = u"templates.publicUserId"_s;

bool hasMore(const std::optional<ApiMeta>& meta) {
    return meta && meta->hasMore.value_or(false);
}

TemplatesNetworkManager::Page pageOf(const DataAndMeta<ProjectsAPI::Projects>& found, bool hasMore) {
    return {makeTemplateProjects(found.data), hasMore, qint64(found.data.size() + found.leftOut)};
}

// Of a source without a word about what follows.
TemplatesNetworkManager::Page fullPageOf(const DataAndMeta<ProjectsAPI::Projects>& found, qint64 limit) {
    return pageOf(found, std::cmp_greater_equal(found.data.size() + found.leftOut, limit));
}

std::optional<ProjectsAPI::AspectRatioFilter> aspectRatio(const std::optional<FilterOptions>& options) {
    if (!options || !options->aspectRatio) return std::nullopt;
    const AspectRatioFilterOptions& ratio = *options->aspectRatio;
    return ProjectsAPI::AspectRatioFilter{ratio.target, ratio.tolerance, ratio.min, ratio.max};
}

} // namespace

const Ref<TemplatesNetworkManager>& TemplatesNetworkManager::shared() {
    static const auto& only = *new Ref<TemplatesNetworkManager>(
        make<TemplatesNetworkManager>(URLSession::shared(), TemplatesConfigStore::shared(), UserDefaults::standard()));
    return only;
}

TemplatesNetworkManager::TemplatesNetworkManager(Ref<URLSession> session, Ref<TemplatesConfigStore> configStore,
                                                 UserDefaults& defaults)
    : session(std::move(session))
    , configStore(std::move(configStore))
    , defaults(defaults) {}

Task<std::vector<TemplateSection>> TemplatesNetworkManager::fetchFeed() {
    const Audience audience = this->audience();
    const auto [items, meta, leftOut] = co_await FeedAPI{currentClient()}.get({
        .limit = 20,
        .offset = 0,
        .lang = audience.lang,
        .projectType = audience.projectType,
        .userId = audience.userId,
    });
    currentExperiment = meta ? meta->experiment : std::nullopt;
    if (currentExperiment) report(u"feed_ab_impression"_s, *currentExperiment, audience);

    std::vector<TemplateSection> sections;
    for (const V2FeedItem& item : items) {
        if (const auto* tag = std::get_if<V2Tag>(&item)) {
            sections.push_back({makeTagModel(*tag)});
        } else {
            sections.push_back({makeGalleryModel(std::get<V2Gallery>(item))});
        }
    }
    co_return sections;
}

auto TemplatesNetworkManager::searchProjects(SearchModel model) -> Task<Page> {
    const auto ratio = aspectRatio(model.filterOptions);
    if (model.query && !model.query->trimmed().isEmpty())
        co_return co_await semanticSearch(*model.query, model.limit, model.offset, ratio);

    const FilterOptions options = model.filterOptions.value_or(FilterOptions());
    const auto found = co_await ProjectsAPI{currentClient()}.search({
        .filter = ProjectsAPI::Filter{.tags = options.filterTags,
                                      .combineTags = options.combineTags,
                                      .aspectRatio = ratio,
                                      .published = model.published},
        .sort = fromRawValue<V2SortType>(model.sort.value_or(QString())),
        .projectType = configStore->currentProjectType,
        .limit = model.limit,
        .offset = model.offset,
        .lang = model.lang,
    });
    co_return fullPageOf(found, model.limit);
}

auto TemplatesNetworkManager::semanticSearch(QString query, qint64 limit, qint64 offset,
                                             std::optional<ProjectsAPI::AspectRatioFilter> aspectRatio) -> Task<Page> {
    const auto found = co_await VectorSearchAPI{currentClient()}.semantic({
        .query = query,
        .projectType = configStore->currentProjectType,
        .aspectRatio = aspectRatio,
        .limit = limit,
        .offset = offset,
    });
    const auto& items = found.data.items;
    co_return Page{makeTemplateProjects(items.entries), found.data.hasMore,
                   qint64(items.entries.size() + items.unreadable.size())};
}

auto TemplatesNetworkManager::searchByColor(ColorHSV color, qint64 limit, qint64 offset) -> Task<Page> {
    // Greys have no hue to speak of.
    const bool isGrey = color.s <= 10;
    const auto found = co_await ProjectsAPI{currentClient()}.searchByColor({
        .color = {.h = color.h, .s = color.s, .v = color.v},
        .tolerance = isGrey ? ProjectsAPI::ColorTolerance{.s = 22, .v = 30}
                            : ProjectsAPI::ColorTolerance{.h = 26, .s = 50, .v = 50},
        .minWeight = isGrey ? 0 : 0.01,
        .projectType = configStore->currentProjectType,
        .limit = limit,
        .offset = offset,
    });
    co_return pageOf(found, hasMore(found.meta));
}

auto TemplatesNetworkManager::fetchProjects(std::optional<QString> galleryId, std::optional<qint64> tagIdentifier,
                                            qint64 offset, qint64 limit) -> Task<Page> {
    const auto found = co_await ProjectsAPI{currentClient()}.searchBySource({
        .galleryId = galleryId,
        .tagIdentifier = tagIdentifier,
        .projectType = configStore->currentProjectType,
        .limit = limit,
        .offset = offset,
    });
    co_return fullPageOf(found, limit);
}

Task<std::vector<TagModel>> TemplatesNetworkManager::fetchTags(qint64 limit, QString lang) {
    const auto found = co_await TagsAPI{currentClient()}.search({
        .hidden = false,
        .projectType = configStore->currentProjectType,
        .limit = limit,
        .offset = 0,
        .lang = lang,
    });
    std::vector<TagModel> tags;
    std::ranges::transform(found.data, std::back_inserter(tags), makeTagModel);
    co_return tags;
}

Task<std::vector<GalleryModel>> TemplatesNetworkManager::fetchGalleries(qint64 limit, QString lang) {
    const auto found = co_await GalleriesAPI{currentClient()}.search({
        .lang = lang,
        .projectType = configStore->currentProjectType,
        .published = true,
        .limit = limit,
        .offset = 0,
    });
    std::vector<GalleryModel> galleries;
    std::ranges::transform(found.data, std::back_inserter(galleries), makeGalleryModel);
    co_return galleries;
}

auto TemplatesNetworkManager::fetchRandomProjects(qint64 limit, std::optional<bool> published) -> Task<Projects> {
    const ProjectsAPI::Filter filter{.published = published};
    co_return makeTemplateProjects(
        co_await ProjectsAPI{currentClient()}.random(limit, filter, configStore->currentProjectType.get()));
}

auto TemplatesNetworkManager::fetchRecommendations(qint64 limit, qint64 offset, std::optional<double> minScore)
    -> Task<Page> {
    const auto found = co_await RecommendationsAPI{currentClient()}.feed({
        .userId = publicUserId(),
        .projectType = configStore->currentProjectType,
        .minScore = minScore,
        .limit = limit,
        .offset = offset,
    });
    co_return pageOf(found, hasMore(found.meta));
}

Task<QUrl> TemplatesNetworkManager::downloadProject(std::vector<QUrl> addresses, std::function<void(double)> progress) {
    auto reason = std::make_exception_ptr(NetworkError(NetworkError::invalidResponse));
    for (const QUrl& address : addresses) {
        try {
            co_return co_await downloadTemplate(address, progress);
        } catch (const Error&) {
            reason = std::current_exception();
        }
        if (Task<>::isCancelled()) break;
    }
    std::rethrow_exception(reason);
}

Task<> TemplatesNetworkManager::updateRank(QString projectId, bool favorite) {
    const QString id = projectId.trimmed();
    if (id.isEmpty()) co_return;
    const Audience audience = this->audience();
    try {
        co_await ProjectsAPI{currentClient()}.updateRank({id, audience.userId, favorite, audience.lang});
    } catch (const Error&) {
        // The person has what they wanted; the count is not theirs to worry about.
    }
    if (currentExperiment)
        report(favorite ? u"feed_ab_favorite"_s : u"feed_ab_download"_s, *currentExperiment, audience, id);
}

APIClient TemplatesNetworkManager::currentClient() const {
    const auto apiKey = [store = configStore] { return store->currentEnvironment().apiKey; };
    return {clientConfiguration(configStore->currentEnvironment().apiBaseURL, apiKey), session};
}

QString TemplatesNetworkManager::publicUserId() const {
    const QString stored = defaults.object(publicUserIdKey).text().value_or(QString());
    if (!stored.trimmed().isEmpty()) return stored;
    const QString made = uuidString();
    defaults.set(Value(made), publicUserIdKey);
    return made;
}

auto TemplatesNetworkManager::audience() const -> Audience {
    return {publicUserId(), Locale::current().languageCodeOrDefault(), configStore->currentProjectType};
}

void TemplatesNetworkManager::report(const QString& event, const ExperimentMeta& experiment, const Audience& audience,
                                     const std::optional<QString>& projectId) {
    std::vector<Value::Member> parameters{
        {"experimentKey", experiment.key}, {"variant", experiment.variant},
        {"configId", experiment.configId}, {"userId", audience.userId},
        {"lang", audience.lang},           {"projectType", rawValue(audience.projectType)},
    };
    if (projectId) parameters.push_back({"projectId", *projectId});
    reportEvent(event, std::move(parameters));
}
