#pragma once

#include "platform/media/FFmpeg.h"

// Television stores two moments in one picture, one in every other row. What moved between them has combs at its edges.
namespace Interlacing {

bool isStoredIn(const AVFrame& frame);

// The same picture with its combs filled from the rows around them; everything else stays as sharp as it is. None for
// kinds of pixels that no interlaced film has.
ffmpeg::Frame withoutCombs(const AVFrame& frame);

} // namespace Interlacing
