#pragma once

#include "platform/filters/CIImage.h"

// Filters that compare each pixel with its surroundings. Beyond the edges the image goes on, so no rim shows.
namespace filters {

// For a picture with so many times more pixels a side than it is usually seen with.
Ref<CIImage> sharpenLuminance(const Ref<CIImage>& image, double sharpness, double fineness = 1);
Ref<CIImage> unsharpMask(const Ref<CIImage>& image, double radius, double intensity);
// Like that for brightness alone. It ends softly before black and white, so that hair keeps its threads.
Ref<CIImage> localContrast(const Ref<CIImage>& image, double radius, double intensity);
// Evens out differences up to the noise level; of larger ones so much stays as the sharpness says.
Ref<CIImage> noiseReduction(const Ref<CIImage>& image, double noiseLevel, double sharpness);

// Bright parts glow; dark parts spread.
Ref<CIImage> bloom(const Ref<CIImage>& image, double radius, double intensity);
Ref<CIImage> gloom(const Ref<CIImage>& image, double radius, double intensity);

// Bright where the colours change, black elsewhere.
Ref<CIImage> edges(const Ref<CIImage>& image, double intensity);

} // namespace filters
