#pragma once

#include "platform/vision/OpenCV.h"

// A mask without the blue sky that is seen through it, between the sails of a mill or below an arch. `lab` has the
// colours of the photo, `people` the chances that somebody is there: blue shirts stay.
cv::Mat withoutSky(const cv::Mat& lab, const cv::Mat& mask, const cv::Mat& people);
