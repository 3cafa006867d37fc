#pragma once

#include "platform/vision/OpenCV.h"

// Of things that were seen as one, the one that lies at a point and turns out to stand for itself when one comes
// closer: one of two dogs, or a bird on its tree. Both masks are as large as the photo; nothing when all is one thing.
cv::Mat thingAlone(const cv::Mat& photo, const cv::Mat& things, cv::Point point);
