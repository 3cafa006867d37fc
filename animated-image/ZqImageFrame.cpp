#include "animated-image/ZqImageFrame.h"

#include "platform/graphics/CGImage.h"

#include <algorithm>

bool ZqImageFrames::isPlayable() const {
    return !frames.empty() && isBearable(canvas.width(), canvas.height()) &&
           std::all_of(frames.begin(), frames.end(), [&](const ZqImageFrame& frame) {
               return !frame.area.isEmpty() && QRect({}, canvas).contains(frame.area);
           });
}
