#pragma once

#include "platform/vision/OpenCV.h"

// Mends the mask of what a photo is about by what that is: a sofa has a back, the wall behind friends is none of them,
// and above a pot there is a plant. `seen` are the chances that the subject is there. Says whether the mask had only a
// pot, and has its plant now.
bool mendByName(cv::Mat& mask, const cv::Mat& colors, const cv::Mat& seen);
