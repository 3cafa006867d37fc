#pragma once

#include "platform/vision/OpenCV.h"

// A sharp outline for what was seen only roughly: the cheapest cut that runs along edges and agrees with the colours on
// both sides. `lab` has the picture's colours as floats, `seen` a chance for each of its points; the answer is 255 or
// 0.
cv::Mat cutAlongEdges(const cv::Mat& lab, const cv::Mat& seen);

// How much an outline looks like that of a thing, 0 to about 1: it follows edges all round, and the colours inside are
// others than those around it.
double worthOfOutline(const cv::Mat& lab, const cv::Mat& mask);

// Without crumbs and pinholes, unless they were seen.
cv::Mat tidied(const cv::Mat& mask, const cv::Mat& seen);
