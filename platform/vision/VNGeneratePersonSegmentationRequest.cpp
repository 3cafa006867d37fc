/*
 * Wraps the mask of the people in a photo into one observation with a pixel buffer; without a mask
 * the results stay empty.
 */
#include "platform/vision/VNGeneratePersonSegmentationRequest.h"

#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/SubjectMask.h"

void VNGeneratePersonSegmentationRequest::perform(const Ref<CGImage>& photo) {
    results_.clear();
    if (const auto mask = personMask(photo))
        results_.push_back(make<VNPixelBufferObservation>(make<CVPixelBuffer>(mask->pixels())));
}
