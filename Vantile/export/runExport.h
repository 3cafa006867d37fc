#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

class AVAssetExportSession;

// Returns when the session has ended, in whatever way. `progress` hears four times a second how much is done, 0…1.
Task<> runExport(Ref<AVAssetExportSession> session, std::function<void(double done)> progress);
