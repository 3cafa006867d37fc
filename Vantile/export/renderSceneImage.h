#pragma once

#include "Vantile/export/exportPage.h"

class Project;

// A page at its beginning, as a PNG file. One that is small is enlarged.
Task<ExportResult> renderSceneImage(Ref<EditorModel> page, CGSize size);

// All pages, each as such a file.
Task<ExportResult> exportPages(Ref<Project> project, ExportProgress progress = {});
