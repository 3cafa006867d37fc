#pragma once

#include "Vantile/export/ExportResult.h"

#include <functional>
#include <optional>

// Where the result of an export can go.

// False when its file cannot be read.
bool copyToPasteboard(const ExportResult& result);

// False when the app for them is not there. The clipboard stays as it is then.
bool shareToStories(const ExportResult& result);

// All files or none. Hears what went wrong.
void saveToPhotos(const ExportResult& result, std::function<void(const std::optional<Error>&)> completion);

// For people.
QString saveFailureMessage(const std::optional<Error>& error);
