/*
 * Gives the actions of a strip of tools their places and the places their width. Known actions go
 * to fixed places, so that they do not wander from one selection to the next; the rest fill the
 * gaps in the order they come in.
 */
#include "Vantile/toolbars/stripPlaces.h"

#include "Vantile/toolbars/SmallToolbarCell.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace {

using enum SmallToolbarType::Kind;

// "Copy" and "Add" come before them.
constexpr int firstPlace = 2, firstBetween = 8;

// Those below 0 count from the right end.
constexpr auto ownPlaces = std::to_array<std::pair<SmallToolbarType::Kind, int>>({
    {keyboard, 2}, {sticker, 2},  {photoSticker, 2}, {asset, 2},   {symbolSticker, 2},
    {calendar, 2}, {drawing, 2},  {font, 3},         {crop, 3},    {color, 4},
    {corners, 5},  {mask, 6},     {effect, 7},       {shadow, -9}, {opacity, -8},
    {outline, -7}, {blur, -6},    {noise, -5},       {filter, -4}, {compositionFilter, -3},
    {rotate, -2},  {delete_, -1},
});

} // namespace

double stripPlaceWidth(double room) {
    constexpr double narrowest = 46;
    // Rounded down so that the places fit into the room, unless they reach the lower bound: then
    // they are wider together than the room.
    return std::clamp(std::floor(room / stripPlaceCount), narrowest, SmallToolbarCell::side);
}

std::vector<int> stripPlaces(const std::vector<SmallToolbarType::Kind>& actions, bool isForSelection) {
    constexpr int none = -1;
    std::vector<int> places;
    for (const SmallToolbarType::Kind action : actions) {
        const auto* own = std::ranges::find(ownPlaces, action, &std::pair<SmallToolbarType::Kind, int>::first);
        const bool hasOwn = own != ownPlaces.end() && (isForSelection || action == delete_);
        // A place of -1 becomes `stripPlaceCount - 1`, the last one.
        places.push_back(!hasOwn ? none : own->second < 0 ? stripPlaceCount + own->second : own->second);
    }
    // This needs a second pass, since all fixed places must be known before gaps can be filled.
    // Places just given are found in the list too, so none is handed out twice here.
    int next = isForSelection ? firstBetween : firstPlace;
    for (int& place : places) {
        if (place != none) continue;
        while (std::ranges::find(places, next) != places.end())
            ++next;
        place = next;
    }
    return places;
}
