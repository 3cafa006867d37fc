#pragma once

#include "platform/vision/ExpectedColors.h"

// Tells how well a hole is filled. A small network has learned it from photos in which it was known what had been
// there. The hole is 255 or 0.
class FillJudge {
public:
    FillJudge(const cv::Mat& hole, const ExpectedColors& expected);

    // What the network sees of a picture without the hole: red, green and blue, where the hole is, how certain it is
    // what to expect there, and what that is.
    cv::Mat view(const cv::Mat& filled) const;

    // For each picture how much is wrong with it. Only the differences mean something.
    std::vector<double> flaws(const std::vector<cv::Mat>& filled) const;

private:
    cv::Mat seen(const cv::Mat& picture) const;

    const cv::Rect place;
    cv::Mat around;
};
