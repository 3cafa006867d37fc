#pragma once

#include <functional>

// Before an export that is under way is given up, or the program ends with it.
enum class ExportEnd { alone, withProgram };
void askToStopExport(ExportEnd end, std::function<void()> stop, std::function<void()> goOn = {});
