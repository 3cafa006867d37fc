#pragma once

#include <QString>

#include <vector>

// What the person has marked as a favourite, the oldest first.
namespace FavoritesManager {

std::vector<QString> favoriteFontNames(); // the keys of catalogue items, whatever kind they are of
void setFavoriteFontNames(const std::vector<QString>& names);
std::vector<QString> favoriteProjectNames(); // their ids
void setFavoriteProjectNames(const std::vector<QString>& names);

} // namespace FavoritesManager
