#include "platform/vision/MissedRim.h"

#include "platform/vision/EdgeCut.h"
#include "platform/vision/PatchSources.h"

namespace {

constexpr int workingSide = 200;
// Of the size of what was painted: how far a thing may reach out of it. A long stroke is no larger than it is thick.
constexpr double mostMissed = .12, longest = 2.5;
// Edges are soft, and light goes around them. Of the longer side.
constexpr double softness = .004;

double mostMissedOf(const cv::Mat& painted) {
    cv::Mat depth;
    cv::distanceTransform(painted, depth, cv::DIST_L2, 5);
    double deepest = 0;
    cv::minMaxLoc(depth, nullptr, &deepest);
    return std::max(2., mostMissed * std::min(std::sqrt(double(cv::countNonZero(painted))), longest * deepest));
}

cv::Mat disc(int radius) {
    return cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * radius + 1, 2 * radius + 1});
}

// The thing and its rim, in a small picture of it: `painted` and what belongs to that.
cv::Mat grown(const cv::Mat& picture, const cv::Mat& painted) {
    cv::Mat lab, small;
    fitted(picture, workingSide).convertTo(lab, CV_32F, 1 / 255.);
    cv::cvtColor(lab, lab, cv::COLOR_BGR2Lab);
    cv::resize(painted, small, lab.size(), 0, 0, cv::INTER_AREA);
    small = small > 127;
    const double most = mostMissedOf(small);

    // From certain to possible to out of the question.
    cv::Mat far, seen;
    cv::distanceTransform(~small, far, cv::DIST_L2, 5);
    seen = .5 - far * (.3 / most);
    seen.setTo(0, far > most);
    seen.setTo(1, small);
    cv::Mat result = small | (cutAlongEdges(lab, seen) & (far <= most)), parts;
    const int count = cv::connectedComponents(result, parts, 4);
    for (int i = 1; i < count; ++i) {
        const cv::Mat part = parts == i;
        if (cv::countNonZero(part & small) == 0) result.setTo(0, part);
    }
    cv::resize(result, result, painted.size(), 0, 0, cv::INTER_LINEAR);
    return result > 127;
}

} // namespace

cv::Mat withMissedRim(const cv::Mat& picture, const cv::Mat& painted) {
    cv::Mat result = painted.clone();
    const cv::Rect box = cv::boundingRect(painted);
    const int margin = std::max(box.width, box.height) / 2;
    const cv::Rect near = cv::Rect(box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin) &
                          cv::Rect({}, painted.size());
    if (!near.empty()) result(near) |= grown(picture(near), painted(near));
    const int softRim = int(std::lround(softness * std::max(picture.cols, picture.rows)));
    cv::dilate(result, result, disc(std::max(1, softRim)));
    return result;
}

cv::Mat withSoftEdge(const cv::Mat& hole, const cv::Mat& opacity) {
    if (opacity.empty()) return hole;
    cv::Mat result = hole.clone();
    std::vector<cv::Point> rim;
    cv::findNonZero(hole, rim);
    for (int steps = int(mostMissedOf(hole)); steps > 0 && !rim.empty(); --steps) {
        std::vector<cv::Point> next;
        for (const cv::Point& point : rim) {
            for (const cv::Point& side : neighbours) {
                const cv::Point beside = point + side;
                if (!cv::Rect({}, hole.size()).contains(beside) || result.at<uchar>(beside)) continue;
                const uchar there = opacity.at<uchar>(beside);
                if (there == 0 || there >= opacity.at<uchar>(point)) continue;
                result.at<uchar>(beside) = 255;
                next.push_back(beside);
            }
        }
        rim = std::move(next);
    }
    return result;
}
