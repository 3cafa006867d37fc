#include "Vantile/catalogue/model/FavoritesManager.h"

#include "platform/foundation/KeychainWrapper.h"
#include "platform/foundation/UserDefaults.h"

namespace {

struct Keys {
    const char* current;
    const char* former; // still written, and read as long as the current one has nothing
};
constexpr Keys items{"fennor.favoritesNames", "favoriteFontsKey"};
constexpr Keys projects{"fennor.favoriteProjectsNames", "favoriteProjectsKey"};

using Names = std::vector<QString>;

Names read(const Keys& keys) {
    const Names names = KeychainWrapper::standard().codable<Names>(keys.current).value_or(Names());
    return names.empty() ? UserDefaults::standard().value<Names>(keys.former).value_or(Names()) : names;
}

void write(const Names& names, const Keys& keys) {
    KeychainWrapper::standard().setCodable(names, keys.current);
    UserDefaults::standard().set(names, keys.former);
}

} // namespace

std::vector<QString> FavoritesManager::favoriteFontNames() {
    return read(items);
}

void FavoritesManager::setFavoriteFontNames(const std::vector<QString>& names) {
    write(names, items);
}

std::vector<QString> FavoritesManager::favoriteProjectNames() {
    return read(projects);
}

void FavoritesManager::setFavoriteProjectNames(const std::vector<QString>& names) {
    write(names, projects);
}
