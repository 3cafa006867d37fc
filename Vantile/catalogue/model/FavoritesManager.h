#pragma once

#include <QString>

#include <vector>

// What the person has marked as a favourite, the oldest first.
namespace FavoritesManager {

std::vector<QString> favoriteProjectNames(); // their ids
void setFavoriteProjectNames(const std::vector<QString>& names);

} // namespace FavoritesManager
