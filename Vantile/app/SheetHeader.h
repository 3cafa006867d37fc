#pragma once

class UIViewController;

// The large title of a sheet, and the cross that closes it.
void addSheetHeader(UIViewController& sheet, const char* title);
