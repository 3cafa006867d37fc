#include "platform/vision/MissedRim.h"

#include "platform/vision/EdgeCut.h"

namespace {

constexpr int workingSide = 256;
// Of the size of what was painted: how far a thing may reach out of it.
constexpr double mostMissed = .12;
// Edges are soft, and light goes around them. Of the longer side.
constexpr double softness = .004;

cv::Mat disc(int radius) {
    return cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * radius + 1, 2 * radius + 1});
}

} // namespace

cv::Mat withMissedRim(const cv::Mat& picture, const cv::Mat& painted) {
    cv::Mat lab, small;
    fitted(picture, workingSide).convertTo(lab, CV_32F, 1 / 255.);
    cv::cvtColor(lab, lab, cv::COLOR_BGR2Lab);
    cv::resize(painted, small, lab.size(), 0, 0, cv::INTER_AREA);
    small = small > 127;

    cv::Mat result = painted.clone();
    const double size = std::sqrt(double(cv::countNonZero(small)));
    const double most = std::max(2., mostMissed * size);
    if (size > 0) {
        // From certain to possible to out of the question.
        cv::Mat far, seen;
        cv::distanceTransform(~small, far, cv::DIST_L2, 5);
        seen = .5 - far * (.3 / most);
        seen.setTo(0, far > most);
        seen.setTo(1, small);
        const cv::Mat thing = cutAlongEdges(lab, seen) & (far <= most);
        cv::Mat parts, grown = small | thing;
        const int count = cv::connectedComponents(grown, parts, 4);
        for (int i = 1; i < count; ++i) {
            const cv::Mat part = parts == i;
            if (cv::countNonZero(part & small) == 0) grown.setTo(0, part);
        }
        cv::resize(grown, grown, painted.size(), 0, 0, cv::INTER_LINEAR);
        result |= grown > 127;
    }
    cv::dilate(result, result, disc(std::max(1, int(std::lround(softness * std::max(picture.cols, picture.rows))))));
    return result;
}
