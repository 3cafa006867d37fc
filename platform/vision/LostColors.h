#pragma once

#include "platform/vision/ColorMixture.h"

// The colours of what stood in a hole, as far as the ground around it lacks them. Where they come back, a copy of the
// thing has moved in.
class LostColors {
public:
    // The picture still has what goes, `plain` only what runs into the hole from its rim: blue, green and red. The hole
    // is 255 or 0.
    LostColors(const cv::Mat& picture, const cv::Mat& plain, const cv::Mat& hole);

    // 255 where a picture has them, or 0.
    cv::Mat in(const cv::Mat& picture) const;

private:
    ColorMixture thing, ground;
};
