/*
 * Learns two mixtures of Lab colours, one from what stands out in the hole and one from a ring
 * around it. `in` then marks the points of a picture that fit the first much better than the
 * second.
 */
#include "platform/vision/LostColors.h"

namespace {

constexpr int clouds = 6;

// A brush covers some of the ground, too.
cv::Mat standingOut(const cv::Mat& picture, const cv::Mat& plain, const cv::Mat& hole) {
    constexpr double visible = 4;
    cv::Mat difference = inLab(picture) - inLab(plain);
    // Adds up the squares of the three channels, so that the root is the distance between the
    // colours.
    cv::transform(difference.mul(difference), difference, cv::Matx13f(1, 1, 1));
    cv::sqrt(difference, difference);
    // If the hole differs by 10 on average, only points above 10 count; in a faint one the bar
    // stays at 4.
    return (difference > std::max(visible, cv::mean(difference, hole)[0])) & hole;
}

// The rim has something of both.
cv::Mat around(const cv::Mat& hole) {
    // The ring grows with the hole: 6400 points give a width of 20.
    const int width = std::max(4, int(std::sqrt(cv::countNonZero(hole)) / 4));
    cv::Mat near, wide;
    cv::dilate(hole, near, cv::Mat::ones(3, 3, CV_8U));
    cv::dilate(hole, wide, cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * width + 1, 2 * width + 1}));
    return wide - near;
}

} // namespace

LostColors::LostColors(const cv::Mat& picture, const cv::Mat& plain, const cv::Mat& hole)
    : thing(oneRowEach(inLab(picture)), oneRowEach(standingOut(picture, plain, hole)), clouds)
    , ground(oneRowEach(inLab(picture)), oneRowEach(around(hole)), clouds) {}

cv::Mat LostColors::in(const cv::Mat& picture) const {
    constexpr double clearly = 4.5;
    const cv::Mat lab = inLab(picture);
    cv::Mat result = cv::Mat::zeros(lab.size(), CV_8U);
    // With one side unknown there is nothing to compare, so no point is marked.
    if (thing.isEmpty() || ground.isEmpty()) return result;
    for (int y = 0; y < lab.rows; ++y) {
        for (int x = 0; x < lab.cols; ++x) {
            const auto& color = lab.at<cv::Vec3f>(y, x);
            if (thing.likelihood(color) > clearly * ground.likelihood(color)) result.at<uchar>(y, x) = 255;
        }
    }
    return result;
}
