#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

#include <set>

class TemplatesNetworkManager;
class UserDefaults;

// The person's favourite templates: whole records, so that they can be shown without the network.
class TemplatesFavoritesManager final : public ObservableObject {
public:
    static const Ref<TemplatesFavoritesManager>& shared();

    TemplatesFavoritesManager(UserDefaults& defaults, Ref<TemplatesNetworkManager> networkManager);

    Published<std::vector<TemplateProject>> favoriteProjects; // in the order in which they were added
    Published<std::set<QString>> favoriteProjectIds;

    // A new favourite is also reported to the backend.
    void toggleFavorite(const TemplateProject& project);

    // Reads what is stored. What is missing or damaged there changes nothing.
    void loadFavorites();

private:
    void saveFavorites();

    UserDefaults& defaults;
    const Ref<TemplatesNetworkManager> networkManager;
};
