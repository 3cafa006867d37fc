#pragma once

#include "platform/vision/ExpectedColors.h"

// For each point of a hole the point of the picture that could stand there: x and y, or -1 outside the hole. What is
// borrowed continues the surroundings and fits together. Nothing comes from where `avoided` is set; without anything
// to borrow from, the answer is empty. The picture has blue, green and red, the masks are 255 or 0.
// The answer may be twice as wide as the picture: then it borrows from its mirror image, too, which lies to the right.
cv::Mat patchSources(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& avoided,
                     const ExpectedColors& expected);

cv::Mat besideMirrorImage(const cv::Mat& picture);
