#pragma once

#include "platform/vision/ExpectedColors.h"

// The picture with its hole filled by what `sources` borrows. Only the steps from point to point are taken over, not
// the colours themselves: so light and tone run on from the surroundings, and no patch shows its rim. Far from the rim
// they are what is expected there, as far as that is certain.
cv::Mat joinedPatches(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& sources,
                      const ExpectedColors& expected);
