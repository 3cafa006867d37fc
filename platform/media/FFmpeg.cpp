#include "platform/media/FFmpeg.h"

#include <cerrno>

namespace {

// Broken files are told by errors, not on the console.
[[maybe_unused]] const bool isQuiet = (av_log_set_level(AV_LOG_QUIET), true);

} // namespace

int ffmpeg::check(int result, AVError::Code code) {
    if (result >= 0) return result;
    // A quota and the greatest size of a file are full disks to whoever waits for a film.
    const bool isFull = result == AVERROR(ENOSPC) || result == AVERROR(EDQUOT) || result == AVERROR(EFBIG);
    char reason[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(result, reason, sizeof reason);
    throw AVError::make(isFull ? AVError::diskFull : code, QString::fromUtf8(reason));
}
