#pragma once

#include <array>

class QString;

// The lists in which people browse the catalogue, in the order in which they are numbered.
enum class ItemsListType { colorFont, textFont, sticker, background, favorites };

constexpr std::array allItemsListTypes{ItemsListType::colorFont, ItemsListType::textFont, ItemsListType::sticker,
                                       ItemsListType::background, ItemsListType::favorites};

QString title(ItemsListType type);
