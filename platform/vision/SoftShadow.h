#pragma once

#include "platform/vision/OpenCV.h"

// Where the ground around a thing lies in its shadow: it is the same ground, and grows slowly lighter with the
// distance. The picture has blue, green and red, the thing is 255, all else is 0, and so is the answer.
cv::Mat softShadow(const cv::Mat& picture, const cv::Mat& thing);
