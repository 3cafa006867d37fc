#pragma once

#include "Vantile/export/ExportResult.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/Geometry.h"

class EditorModel;
class Project;

// Hears how much is done, 0…1: four times a second of a film, and after each of several pages.
using ExportProgress = std::function<void(double done, ExportType type)>;

// Until the screen that shows the export has arrived, nothing else uses the cores.
inline constexpr double exportDelay = 0.3;

// A whole page as a film where something moves, and as a picture otherwise. It begins a moment later, when the screen
// that shows its progress has arrived. After a failure, and when the task is cancelled, there is no file.
Task<ExportResult> exportPage(Ref<EditorModel> page, CGSize size, ExportProgress progress = {});

// All pages: films of those where something moves, pictures of the others.
Task<ExportResult> exportPages(Ref<Project> project, ExportProgress progress = {});
