#pragma once

#include "Vantile/export/ExportResult.h"
#include "platform/foundation/Object.h"

#include <optional>

class EditorModel;
class EditorPreviewModel;

// As what a page leaves the program. What moves on it goes on moving: with clips or on a ground it is a film, and
// letters that are all that there is are a GIF. An element alone is a sticker, unless it is turned in space or owes its
// look to its folder.
ExportType exportType(const EditorModel& page);

// All that there is on the page. Nothing when there is more than one, or something behind it.
Ref<EditorPreviewModel> loneElement(const EditorModel& page);

// What people are told when a clip of the page cannot be opened. A project of several pages says which one it is.
std::optional<Error> missingClip(const EditorModel& page, std::optional<int> number);
// For a clip that can be opened, but not be read as far as the page shows it.
Error damagedClip(std::optional<int> number);
