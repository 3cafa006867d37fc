#pragma once

#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"

enum class ButtonRole { none, cancel, destructive };

// A tap on the label does something. `.buttonStyle(…)` tells how it looks, also for all buttons within a view.
View Button(const View& label, const Action& action, ButtonRole role = ButtonRole::none);
View Button(const char* title, const Action& action, ButtonRole role = ButtonRole::none);
// With a symbol of the system beside the title.
View Button(const char* title, const QString& symbol, const Action& action, ButtonRole role = ButtonRole::none);

// A tap on the label opens a menu, whose contents are built at that moment: buttons, switches, a Picker, parted by
// dividers and sections.
View Menu(const View& label, std::function<Views()> contents);
View Menu(const char* title, std::function<Views()> contents);

// The menu of a picture, which comes forward while it is open; that of other views is `.contextMenu(…)`.
View ContextMenu(const View& picture, std::function<Views()> contents);

// A line between the views of a column and between the entries of a menu.
View Divider();

// A symbol and a text beside it.
View Label(const Words& title, const QString& symbol);
