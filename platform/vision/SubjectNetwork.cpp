/*
 * Asks a network about a picture and about its mirror image and averages both answers into one map
 * of chances as large as the picture. `agreement` then measures how well such a map fits a mask.
 */
#include "platform/vision/SubjectNetwork.h"

#include "platform/vision/FloatNetwork.h"

namespace {

constexpr int side = 256;

} // namespace

SubjectNetwork::SubjectNetwork(const QString& name)
    : network(shippedNetwork(name, side)) {}

cv::Mat SubjectNetwork::look(const cv::Mat& picture) {
    // The picture and its mirror image: what both show is there.
    cv::Mat mirrored;
    cv::flip(picture, mirrored, 1);
    cv::Mat chances(picture.size(), CV_32F, cv::Scalar(0));
    for (const bool isMirrored : {false, true}) {
        network.setInput(cv::dnn::blobFromImage(isMirrored ? mirrored : picture, 1 / 255., {side, side}, {}, true));
        cv::Mat answer = network.forward();
        cv::Mat seen(side, side, CV_32F, answer.ptr<float>()), full;
        // Turned back before adding, or the left side would be averaged with the right.
        if (isMirrored) cv::flip(seen, seen, 1);
        cv::resize(seen, full, picture.size(), 0, 0, cv::INTER_LINEAR);
        chances += full / 2;
    }
    return chances;
}

double agreement(const cv::Mat& mask, const cv::Mat& chances) {
    if (mask.empty()) return 0;
    const cv::Scalar there = cv::sum(chances), common = cv::mean(chances, mask) * cv::countNonZero(mask);
    // What both share, divided by what either has. With .5 on all 100 points of a mask and 0
    // elsewhere that is 50 / (100 + 50 - 50) = .5.
    return common[0] / std::max(1., cv::countNonZero(mask) + there[0] - common[0]);
}
