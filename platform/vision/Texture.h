#pragma once

#include "platform/vision/OpenCV.h"

// How much a picture changes around each point, across and down, without what is in the hole.
cv::Mat textureOf(const cv::Mat& picture, const cv::Mat& hole);

// What changes much more than all that lies around the hole: bark has no place in a ground that is out of focus.
cv::Mat muchSharper(const cv::Mat& picture, const cv::Mat& hole);

// Along a side of the picture little says how things go on behind a hole. Where there are only colours that run into
// each other, as in a ground that is out of focus, they run on straight to that side, without any grain. Nothing
// elsewhere.
cv::Mat plainGround(const cv::Mat& picture, const cv::Mat& hole);
