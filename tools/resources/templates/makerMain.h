#pragma once

#include "platform/foundation/Task.h"

#include <QStringList>

// The main function of a program that makes pictures of pages: without a window, with a home of its own. Ends with 1
// when there are fewer than `least` arguments, the program's name included, and after an error, which it prints.
int makerMain(int argc, char** argv, int least, Task<> (*make)(QStringList arguments));
