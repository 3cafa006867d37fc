#pragma once

#include <functional>

class UIViewController;

// The large title of a sheet, and the cross that closes it.
void addSheetHeader(UIViewController& sheet, const char* title);
// For a screen that was pushed inside the sheet: a way back, the title and a line below it.
void addPushedSheetHeader(UIViewController& screen, const char* title, const char* subtitle,
                          std::function<void()> goBack);
