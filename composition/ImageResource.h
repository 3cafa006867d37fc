/*
 * Answers each request for a frame with the same stored image, whatever time or size is asked.
 */
#pragma once

#include "composition/Resource.h"

// A picture that stands still.
class ImageResource : public Resource {
public:
    ImageResource() = default;
    ImageResource(const Ref<CIImage>& image, CMTime duration);

    Ref<CIImage> image;

    // The copy shares the image, but its status starts as unavaliable, because Resource's copy
    // constructor leaves status out.
    Ref<Resource> copy() const override { return make<ImageResource>(*this); }
    Ref<CIImage> frameImage(CMTime, CGSize) override { return image; }
};
