#pragma once

// What the catalogue offers. Each kind has a list of its own.
enum class ItemType { staticImage, animatedImage, text, sticker, animatedSticker, background };
