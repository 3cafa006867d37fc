#pragma once

#include "Vantile/export/ExportResult.h"

#include <functional>
#include <optional>

// Where the result of an export can go.

// False when its file cannot be read.
bool copyToPasteboard(const ExportResult& result);

// Why it cannot be done, if so: the clipboard stays as it is then.
std::optional<QString> shareToStories(const ExportResult& result);

// All files or none. Hears what went wrong.
void saveToPhotos(const ExportResult& result, std::function<void(const std::optional<Error>&)> completion);

// For people.
QString saveFailureMessage(const std::optional<Error>& error);
