#pragma once

#include "platform/vision/OpenCV.h"

// A network that has learnt from clicks which points belong to the thing under them. Not for several threads at once.
class ClickNetwork {
public:
    ClickNetwork();

    // What it sees in a part of a photo, smaller than that: a chance for each point to belong to the thing at `point`.
    // `box` is where the thing lies, if that is known.
    cv::Mat look(const cv::Mat& photo, const cv::Rect& place, cv::Point point, const cv::Rect& box = {});
    // The same in all of a photo, asked at the innermost point of a mask, and as large as that.
    cv::Mat lookAt(const cv::Mat& photo, const cv::Mat& mask);

private:
    cv::dnn::Net network;
};
