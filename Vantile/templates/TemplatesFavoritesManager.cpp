#include "Vantile/templates/TemplatesFavoritesManager.h"

#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

const QString favoritesKey = u"favoriteProjects"_s;
const QString favoriteIdsKey = u"favoriteProjectIds"_s;

} // namespace

const Ref<TemplatesFavoritesManager>& TemplatesFavoritesManager::shared() {
    static const auto& only = *new Ref<TemplatesFavoritesManager>(
        make<TemplatesFavoritesManager>(UserDefaults::standard(), TemplatesNetworkManager::shared()));
    return only;
}

TemplatesFavoritesManager::TemplatesFavoritesManager(UserDefaults& defaults,
                                                     Ref<TemplatesNetworkManager> networkManager)
    : defaults(defaults)
    , networkManager(std::move(networkManager)) {
    loadFavorites();
}

void TemplatesFavoritesManager::toggleFavorite(const TemplateProject& project) {
    const bool isNew = !favoriteProjectIds->contains(project.id);
    if (isNew) {
        favoriteProjectIds.modify([&](auto& ids) { ids.insert(project.id); });
        favoriteProjects.modify([&](auto& projects) { projects.push_back(project); });
    } else {
        // A copy, since the record may be one of those that go.
        const QString id = project.id;
        favoriteProjectIds.modify([&](auto& ids) { ids.erase(id); });
        favoriteProjects.modify(
            [&](auto& projects) { std::erase_if(projects, [&](const auto& each) { return each.id == id; }); });
    }
    saveFavorites();
    if (isNew)
        Task<>::start(
            [manager = networkManager, id = project.id]() -> Task<> { return manager->updateRank(id, true); });
}

void TemplatesFavoritesManager::loadFavorites() {
    if (auto ids = defaults.codable<std::set<QString>>(favoriteIdsKey)) favoriteProjectIds = *std::move(ids);
    if (auto projects = defaults.codable<std::vector<TemplateProject>>(favoritesKey))
        favoriteProjects = *std::move(projects);
}

void TemplatesFavoritesManager::saveFavorites() {
    defaults.setCodable(favoriteProjectIds.get(), favoriteIdsKey);
    defaults.setCodable(favoriteProjects.get(), favoritesKey);
}
