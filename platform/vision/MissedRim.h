#pragma once

#include "platform/vision/OpenCV.h"

// What somebody painted over a thing to take it away, and what the brush has missed of its rim. The picture has blue,
// green and red, the mask is 255 or 0.
cv::Mat withMissedRim(const cv::Mat& picture, const cv::Mat& painted);
