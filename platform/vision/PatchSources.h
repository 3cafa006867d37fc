#pragma once

#include "platform/vision/ExpectedColors.h"

// What lies around a hole. On the ground, colours of what went are those of a neighbour, which nobody wants twice; the
// letters on a shirt may have those of the shirt.
enum class Around { ground, sameThing };

// For each point of a hole the point of the picture that could stand there: x and y, or -1 outside the hole. What is
// borrowed continues the surroundings and fits together. Nothing comes from where `avoided` is set; without anything
// to borrow from, the answer is empty. The picture has blue, green and red, the masks are 255 or 0.
cv::Mat patchSources(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& avoided,
                     const ExpectedColors& expected, Around around);

// The hole filled in every way that is known, in a picture that is small already: for who learns to choose among them.
std::vector<cv::Mat> allFills(const cv::Mat& picture, const cv::Mat& hole, const ExpectedColors& expected);
