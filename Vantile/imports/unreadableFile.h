#pragma once

#include "platform/foundation/Error.h"

// What a person hears of a photo or a film that cannot be shown.
Error unreadableFile(bool isVideo);
