#pragma once

#include "platform/vision/OpenCV.h"

// What somebody painted over a thing to take it away, and what the brush has missed of its rim. The picture has blue,
// green and red, the mask is 255 or 0.
cv::Mat withMissedRim(const cv::Mat& picture, const cv::Mat& painted);

// With the soft edge by which a thing ends in clear ground. The opacity is that of each point, or empty where all of
// the picture is opaque.
cv::Mat withSoftEdge(const cv::Mat& hole, const cv::Mat& opacity);
