#pragma once

#include "platform/foundation/Object.h"

#include <cstddef>

class CGImage;
class CIImage;
struct CGRect;

// Paints images, on all cores. Keeps nothing from one call to the next, so any number of threads may share one.
class CIContext : public Object {
public:
    // The pixels that the rectangle touches. Nothing when it is empty, endless or too large for memory.
    Ref<CGImage> createCGImage(const Ref<CIImage>& image, const CGRect& rect) const;

    // Into pixels of the caller, blue first and multiplied by alpha: so many as the rectangle touches. True when the
    // image is opaque there.
    bool render(const Ref<CIImage>& image, const CGRect& rect, void* pixels, std::ptrdiff_t bytesPerRow) const;
};
