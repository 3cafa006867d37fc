#include "Vantile/catalogue/placeHeart.h"

#include "OrvaneKit/BigAreaButton.h"

#include <algorithm>

void placeHeart(BigAreaButton& heart, CGSize tile, double fromEdges, double side) {
    constexpr double easyToHit = 44, mostOfTile = 0.4;
    const double toEdge = fromEdges - side / 2;
    const auto inwards = [&](double length) {
        return std::max(std::min(easyToHit, length * mostOfTile) - toEdge - side, 0.0);
    };
    heart.setFrame({tile.width - toEdge - side, tile.height - toEdge - side, side, side});
    heart.hitInsets = {-inwards(tile.height), -inwards(tile.width), -toEdge, -toEdge};
}
