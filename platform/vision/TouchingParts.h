#pragma once

#include "platform/vision/OpenCV.h"

// Two dogs side by side touch each other. They are two things all the same if the place where they do is much narrower
// than each of them, and both are about as large; a head or a tail is smaller than its body. Each point gets the number
// of its part, from 1 on; nothing when all is one thing. `narrowing` is how much wider each has to be than that place.
cv::Mat partsThatTouch(const cv::Mat& thing, double narrowing);
