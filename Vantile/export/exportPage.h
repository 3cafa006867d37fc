#pragma once

#include "Vantile/export/ExportResult.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/Geometry.h"

class AVAssetExportSession;
class EditorModel;

// Hears four times a second how far a film has come.
using ExportProgress = std::function<void(const Ref<AVAssetExportSession>& session)>;

// A page as a film, if there is one behind its elements, and as a picture otherwise. It begins a moment later, when the
// screen that shows its progress has arrived. After a failure, and when the task is cancelled, there is no file.
Task<ExportResult> exportPage(Ref<EditorModel> page, CGSize size, ExportProgress progress = {});
