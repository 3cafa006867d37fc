#pragma once

// Asks the desktop not to darken the screen or to sleep, until it is told otherwise or the program ends.
void keepDesktopAwake(bool isNeeded);
