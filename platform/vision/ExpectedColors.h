#pragma once

#include "platform/vision/OpenCV.h"

// What a small network expects in a hole: it has learned from many photos how they go on. The picture has blue, green
// and red, the hole is 255 or 0.
class ExpectedColors {
public:
    // It takes longer to read than to ask. Throws an Error when the file is missing or damaged.
    static cv::dnn::Net network();

    ExpectedColors(const cv::dnn::Net& network, const cv::Mat& picture, const cv::Mat& hole);

    // How far a picture without the hole is from what is expected there, on average, in parts of its contrast.
    double distance(const cv::Mat& filled) const;

    // What to add to the colours of a picture without the hole so that they are as expected: on average, and as far as
    // that is certain.
    cv::Mat correction(const cv::Mat& filled) const;

    // The picture with what is expected in its hole, without fine texture.
    cv::Mat colors;
    // How sure that is: from 0 to 1, and 0 outside the hole.
    cv::Mat certainty;

private:
    double contrast;
    // 1 where colours are off by no more than that.
    cv::Mat certaintyWithin(double spread) const;

    // How far colours may be off, one by one and on average over larger and larger squares; and how much of each square
    // lies in the hole.
    struct Scale {
        int side;
        cv::Mat expected, spread, share;
    };
    std::vector<Scale> scales;
};
