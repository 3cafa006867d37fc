#pragma once

#include "platform/vision/OpenCV.h"

#include <vector>

// The ways that lead out of a thing, from the points of its outline.
class WaysOut {
public:
    // The thing is 255, all else is 0.
    explicit WaysOut(const cv::Mat& thing);

    // Without what lies at the border of the picture.
    std::vector<std::vector<cv::Point>> outlines() const;

    // One point long.
    cv::Point2d from(cv::Point point) const;

private:
    const cv::Mat thing;
    cv::Mat away;
};

// Adds to a mask what lies beside an outline, as wide as the points near each say; 0 says nothing, and where too few of
// them say anything, nothing is there.
void addRim(cv::Mat& mask, const std::vector<cv::Point>& outline, const std::vector<int>& widths, std::ptrdiff_t near,
            double share);
