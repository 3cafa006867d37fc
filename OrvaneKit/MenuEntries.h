#pragma once

#include "platform/ui/UIMenu.h"

// Entries of menus. A title may be the key of a text; the name of a symbol may be missing.
Ref<UIAction> menuEntry(const QString& title, const char* symbol, std::function<void()> handler);
// Red: it takes something away.
Ref<UIAction> destructiveEntry(const QString& title, const char* symbol, std::function<void()> handler);
// Set apart from the entries around it.
Ref<UIMenu> menuGroup(UIMenuElements entries);
