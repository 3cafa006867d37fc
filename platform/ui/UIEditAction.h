#pragma once

// What keys and menus do to a text.
enum class UIEditAction { cut, copy, paste, selectAll, undo, redo };
