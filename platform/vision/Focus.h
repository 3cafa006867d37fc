#pragma once

#include "platform/vision/OpenCV.h"

// Where the edges of a photo are, and how sharp.
class Focus {
public:
    explicit Focus(const cv::Mat& photo);

    struct Edge {
        float strength = 0;
        float blur = 0;
    };
    // The strongest one near a point of a smaller picture, which is so wide.
    Edge at(cv::Point point, int width) const;

    // How blurred the edges around each point of a smaller picture are. It is not certain where there are hardly any.
    struct Blur {
        cv::Mat amount;
        cv::Mat certainty;
    };
    Blur blurAround(cv::Size size) const;

private:
    cv::Mat strengths, blurs;
};

// `mask` without what stands far behind the rest of it: blurred, and where that begins, the rest has a clear edge.
// `lab` has the colours of the photo.
cv::Mat partInFront(const Focus& focus, const cv::Mat& lab, const cv::Mat& mask);

// The longest part of the outline that runs where the photo has no edge, 0 to 1.
double longestGap(const Focus& focus, const cv::Mat& mask);
