#pragma once

#include "platform/vision/OpenCV.h"

// How much of each point of the photo is subject. Near the rim of the mask it follows from the colours: hair and fur
// come along. The mask may be smaller than the photo.
cv::Mat softEdges(const cv::Mat& photo, const cv::Mat& mask);

// The subject alone, as blue, green, red and alpha, multiplied by alpha. Where it is half transparent the photo shows
// what was behind it, too; this has the subject's own colours. `result` is as large as the photo.
void paintSubject(const cv::Mat& photo, const cv::Mat& alpha, cv::Mat& result);
