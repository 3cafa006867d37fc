#pragma once

#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "platform/declarative/View.h"

// The same entries at every project: its screen, its tags, and what the backend can do to it.
Views projectActionsMenuItems(const Ref<AdminStatsActionsViewModel>& actions, const V2Project& project);
// Where a way to its screen stands beside the menu.
Views projectChangesMenuItems(const Ref<AdminStatsActionsViewModel>& actions, const V2Project& project);
// Behind a round sign at the end of a row.
View projectActionsMenu(const Ref<AdminStatsActionsViewModel>& actions, const V2Project& project);
// For the right button: what needs no answer from the backend.
Views projectRowContextMenu(const Ref<AdminStatsActionsViewModel>& actions, const V2Project& project);

// An entry that puts the text on the clipboard.
View copyButton(const char* title, const QString& text);

// Around the screen that has the menus: what they open, and what became of it.
View projectActionScreens(const View& screen, const Ref<AdminStatsActionsViewModel>& actions);
