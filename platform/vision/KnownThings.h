#pragma once

#include "platform/vision/OpenCV.h"

// Something of a kind that a network has learnt by name, such as a cup, a person or a boat.
struct KnownThing {
    // In the photo's points.
    cv::Rect place;
    // 0 is a person; the others follow in the order of the pictures that taught the network.
    int kind = 0;
    double surety = 0;
};

// Each of them that a photo shows, the surest first; never one within its like. Colours are blue, green and red. On any
// thread; takes a fifth of a second.
std::vector<KnownThing> knownThings(const cv::Mat& colors);
