/*
 * Makes a given picture available at once, with its whole duration selected and no loading.
 */
#include "composition/ImageResource.h"

#include "platform/filters/CIImage.h"

ImageResource::ImageResource(const Ref<CIImage>& image, CMTime duration)
    : image(image) {
    status = ResourceStatus::avaliable;
    this->duration = duration;
    selectedTimeRange = {CMTime::zero, duration};
}
