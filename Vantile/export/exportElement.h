#pragma once

#include "Vantile/export/ExportResult.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

class EditorPreviewModel;

// An element alone, on a clear ground and upright: letters that move as a GIF, everything else as a PNG file.
Task<ExportResult> exportElement(Ref<EditorPreviewModel> element);
