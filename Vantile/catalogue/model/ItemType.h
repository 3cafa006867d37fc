#pragma once

#include <array>

// What the catalogue offers. Each kind has a list of its own.
enum class ItemType { staticImage, animatedImage, text, sticker, animatedSticker, background };
constexpr auto rawTexts(ItemType) {
    return std::array{"staticImage", "animatedImage", "text", "sticker", "animatedSticker", "background"};
}
