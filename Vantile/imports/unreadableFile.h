#pragma once

#include "platform/foundation/Error.h"

// What a person hears of a photo or a film that cannot be shown, by its name if it has one.
Error unreadableFile(bool isVideo, const QString& name = {});
