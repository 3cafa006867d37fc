#pragma once

#include "platform/vision/OpenCV.h"

// What somebody painted over a thing to take it away. The picture has blue, green and red, the masks are 255 or 0.
struct PaintedThing {
    PaintedThing(const cv::Mat& picture, const cv::Mat& painted);

    // With what the brush has missed of its rim.
    cv::Mat hole;
    // And with all around it that looks the same, but goes on: another thing, or the ground. That stays, and nothing
    // that fills the hole begins there.
    cv::Mat alike;
};

// With the soft edge by which a thing ends in clear ground. The opacity is that of each point, or empty where all of
// the picture is opaque.
cv::Mat withSoftEdge(const cv::Mat& hole, const cv::Mat& opacity);
