/*
 * Makes errors in one domain from a code, with a sentence for the user and, where given, a reason
 * in brackets after it.
 */
#include "platform/media/AVError.h"

namespace {

QString text(AVError::Code code) {
    switch (code) {
    case AVError::diskFull:
        return "There is not enough room on the disk.";
    case AVError::exportFailed:
        return "The film could not be written.";
    case AVError::decodeFailed:
        return "The film could not be read.";
    case AVError::fileAlreadyExists:
        return "A file of this name is already there.";
    case AVError::fileFormatNotRecognized:
        return "This is not a film or a sound that can be played.";
    case AVError::noImageAtTime:
        return "There is no picture at this time.";
    case AVError::operationCancelled:
        return "The operation was cancelled.";
    case AVError::unknown:
        // Shares the sentence below with numbers that are not in the enumeration.
        break;
    }
    return "Something went wrong with a film.";
}

} // namespace

Error AVError::make(Code code, const QString& reason) {
    // exportFailed with the reason "out of memory" reads "The film could not be written. (out of
    // memory)".
    return Error("AVFoundationErrorDomain", code, reason.isEmpty() ? text(code) : text(code) + " (" + reason + ")");
}
