#pragma once

#include "platform/vision/OpenCV.h"

// What somebody wants to take away who painted over it. The picture has blue, green and red, the masks are 255 or 0.
struct PaintedThing {
    // It takes as long to read as to ask. Throws an Error when the file is missing or damaged.
    static cv::dnn::Net network();

    PaintedThing(const cv::dnn::Net& network, const cv::Mat& picture, const cv::Mat& painted);

    // The thing with its shadow, also where the brush has missed a little of them. A brush is wide: what it has covered
    // of the ground and of other things stays.
    cv::Mat hole;
    // And with all around it that looks the same, but goes on: another thing, or the ground. That stays, and nothing
    // that fills the hole begins there.
    cv::Mat alike;
};

// With the soft edge by which a thing ends in clear ground. The opacity is that of each point, or empty where all of
// the picture is opaque.
cv::Mat withSoftEdge(const cv::Mat& hole, const cv::Mat& opacity);
