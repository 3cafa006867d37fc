#pragma once

#include <array>

// What an element of a page shows.
enum class EditorItemType { none, image, video, drawing, sticker, font, background };

constexpr auto rawTexts(EditorItemType) {
    return std::array{"none", "image", "video", "drawing", "sticker", "font", "background"};
}
