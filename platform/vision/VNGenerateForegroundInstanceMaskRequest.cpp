/*
 * Turns the subject mask of a photo into a single observation; without a mask the results stay
 * empty.
 */
#include "platform/vision/VNGenerateForegroundInstanceMaskRequest.h"

#include "platform/vision/SubjectMask.h"

void VNGenerateForegroundInstanceMaskRequest::perform(const Ref<CGImage>& photo) {
    results_.clear();
    if (const auto mask = subjectMask(photo)) results_.push_back(make<VNInstanceMaskObservation>(mask));
}
