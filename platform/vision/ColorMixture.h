#pragma once

#include "platform/vision/OpenCV.h"

#include <vector>

// Which colours a part of a picture has: a few clouds of them.
class ColorMixture {
public:
    // `colors` has a row for each point, `part` tells which ones count. Too few points make no mixture.
    ColorMixture(const cv::Mat& colors, const cv::Mat& part, int clouds);

    bool isEmpty() const { return clouds.empty(); }
    double likelihood(const cv::Vec3f& color) const;

private:
    struct Cloud {
        cv::Vec3f middle;
        // Of the inverse covariance, which mirrors itself: the diagonal, then what lies beside it.
        float xx, yy, zz, xy, xz, yz;
        float weight;
    };
    std::vector<Cloud> clouds;
};
