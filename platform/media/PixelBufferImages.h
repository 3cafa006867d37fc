#pragma once

#include "platform/foundation/Object.h"

#include <memory>

class CIImage;
class CVPixelBuffer;
class VideoFrame;

// For those who compose films with filters. One unit of an image is one of the buffer's size, however many pixels it
// has.

Ref<CIImage> imageOf(const Ref<CVPixelBuffer>& buffer);
// Of a picture as its file stores it, for whoever shows it smaller by `scale`.
Ref<CIImage> imageOf(const std::shared_ptr<const VideoFrame>& frame, double scale);

// From (0, 0) to the buffer's size, in place of what was there.
void render(const Ref<CIImage>& image, CVPixelBuffer& target);
// The same for an image that was composed in the pixels of the buffer, so that filters work on no more of them.
void renderPixels(const Ref<CIImage>& image, CVPixelBuffer& target);
