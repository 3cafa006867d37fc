#pragma once

#include "platform/foundation/Error.h"

// Why something could not be played or written. The numbers are shown, and some are looked for.
namespace AVError {

enum Code {
    unknown = -11800,
    diskFull = -11807,
    exportFailed = -11820,
    decodeFailed = -11821,
    fileAlreadyExists = -11823,
    fileFormatNotRecognized = -11828,
    noImageAtTime = -11832,
    operationCancelled = -11878,
};

// `reason` tells more than the code, for the log.
Error make(Code code, const QString& reason = {});

} // namespace AVError
