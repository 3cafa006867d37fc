#pragma once

#include "Vantile/catalogue/FilterItem.h"

class UIMenu;

// A menu of what a list can be narrowed to. Tags are written in the fonts that belong to them.
Ref<UIMenu> filterMenu(const FilterItems& filters, const FilterItem& current,
                       std::function<void(const FilterItem&)> select);
