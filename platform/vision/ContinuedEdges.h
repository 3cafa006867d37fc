#pragma once

#include "platform/vision/OpenCV.h"

// The edges that come into a hole on one side and leave it on another, such as those of a stalk, a table or a lamp.
// The picture has blue, green and red, the hole is 255 or 0.
class ContinuedEdges {
public:
    ContinuedEdges(const cv::Mat& picture, const cv::Mat& hole);

    // From 0 to 1: how much of the edges is seen in a picture without the hole.
    double partSeen(const cv::Mat& filled) const;

    // The picture with its hole in plain colours, which run in from the rim as far as the edges.
    cv::Mat colors;

private:
    // Two places across an edge, and how their colours should differ.
    struct Step {
        cv::Point one, other;
        cv::Vec3f difference;
    };
    struct Arrival;
    void connect(const Arrival& one, const Arrival& other, cv::Mat& lines);

    std::vector<Step> steps;
};
