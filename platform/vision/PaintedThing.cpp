#include "platform/vision/PaintedThing.h"

#include "platform/vision/EdgeCut.h"
#include "platform/vision/PatchSources.h"

namespace {

constexpr int workingSide = 200;
// Of the size of what was painted: how far a thing may reach out of it. A long stroke is no larger than it is thick.
constexpr double mostMissed = .17, longest = 2.5;
// Edges are soft, and light goes around them. Of the longer side.
constexpr double softness = .004;

double mostMissedOf(const cv::Mat& painted) {
    cv::Mat depth;
    cv::distanceTransform(painted, depth, cv::DIST_L2, 5);
    double deepest = 0;
    cv::minMaxLoc(depth, nullptr, &deepest);
    return std::max(2.5, mostMissed * std::min(std::sqrt(double(cv::countNonZero(painted))), longest * deepest));
}

cv::Mat disc(int radius) {
    return cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * radius + 1, 2 * radius + 1});
}

// What looks like the painted thing, in a small picture of it.
class Likeness {
public:
    Likeness(const cv::Mat& picture, const cv::Mat& painted)
        : lab(inLab(fitted(picture, workingSide)))
        , near(cv::Mat::zeros(lab.size(), CV_8U))
        , rim(near.clone()) {
        cv::resize(painted, thing, lab.size(), 0, 0, cv::INTER_AREA);
        thing = thing > 127;
        cv::distanceTransform(~thing, away, cv::DIST_L2, 5);
    }

    // The brush has covered some of the ground, too: `certainty` says how much of what is painted is the thing.
    void look(double certainty, double reach) {
        // From likely to possible to out of the question.
        cv::Mat seen = .5 - cv::min(away, reach) * (.3 / reach), wayOn;
        seen.setTo(0, away > 2 * reach);
        seen.setTo(certainty, thing);
        const cv::Mat alike = cutAlongEdges(lab, seen), found = alike & (away <= reach);
        near |= found;
        // A rim ends soon. What goes on is the ground, or somebody else.
        cv::distanceTransform(~alike | (away <= reach), wayOn, cv::DIST_L2, 5);
        rim |= found & (away + wayOn > 1.25 * reach + 1) & ~mostlyOutside(alike);
    }

    // With the thing, and without what stands apart from it.
    cv::Mat together(const cv::Mat& found, cv::Size size) const {
        cv::Mat result = found | thing, parts;
        const int count = cv::connectedComponents(result, parts, 4);
        for (int i = 1; i < count; ++i) {
            const cv::Mat part = parts == i;
            if (cv::countNonZero(part & thing) == 0) result.setTo(0, part);
        }
        cv::resize(result, result, size, 0, 0, cv::INTER_LINEAR);
        return result > 127;
    }

    const cv::Mat lab;
    cv::Mat thing, near, rim;

private:
    // Things that the brush has only touched.
    cv::Mat mostlyOutside(const cv::Mat& alike) const {
        cv::Mat result = cv::Mat::zeros(alike.size(), CV_8U), parts;
        const int count = cv::connectedComponents(alike, parts, 4);
        for (int i = 1; i < count; ++i) {
            const cv::Mat part = parts == i;
            if (cv::countNonZero(part & thing) < cv::countNonZero(part & ~thing)) result |= part;
        }
        return result;
    }

    cv::Mat away;
};

} // namespace

PaintedThing::PaintedThing(const cv::Mat& picture, const cv::Mat& painted)
    : hole(painted.clone())
    , alike(painted.clone()) {
    const cv::Rect box = cv::boundingRect(painted);
    const int margin = std::max(box.width, box.height) / 2;
    const cv::Rect around = cv::Rect(box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin) &
                            cv::Rect({}, painted.size());
    if (!around.empty()) {
        Likeness likeness(picture(around), painted(around));
        const double most = mostMissedOf(likeness.thing);
        // Each sees rims that the other overlooks.
        likeness.look(1, .7 * most);
        likeness.look(.65, most);
        hole(around) |= likeness.together(likeness.rim, around.size());
        alike(around) |= likeness.together(likeness.near, around.size());
    }
    const int softRim = int(std::lround(softness * std::max(picture.cols, picture.rows)));
    for (cv::Mat& mask : {std::ref(hole), std::ref(alike)})
        cv::dilate(mask, mask, disc(std::max(1, softRim)));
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
