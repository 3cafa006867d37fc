#pragma once

#include "platform/vision/OpenCV.h"

// How much of each point of the photo is subject. Near the rim of the mask it follows from the colours: hair and fur
// come along. The mask may be smaller than the photo.
cv::Mat softEdges(const cv::Mat& photo, const cv::Mat& mask);

// Where the subject is half transparent the photo shows what was behind it, too. This has the subject alone.
cv::Mat subjectColors(const cv::Mat& photo, const cv::Mat& alpha);
