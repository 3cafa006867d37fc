#pragma once

#include "Vantile/export/ExportResult.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/Geometry.h"

class EditorModel;
class Project;

// A page at its beginning, as a PNG file. One that is small is enlarged.
Task<ExportResult> renderSceneImage(Ref<EditorModel> page, CGSize size);

// All pages, each as such a file.
Task<ExportResult> exportPages(Ref<Project> project);
