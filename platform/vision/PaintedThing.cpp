#include "platform/vision/PaintedThing.h"

#include "platform/vision/EdgeCut.h"
#include "platform/vision/PatchSources.h"

namespace {

constexpr int workingSide = 200;
// Of the size of what was painted: how far a thing may reach out of it. A long stroke is no larger than it is thick.
constexpr double mostMissed = .17, longest = 2.5;
// Edges are soft, and light goes around them. Of the longer side.
constexpr double softness = .004;
// Somebody can paint over what was missed, but not bring back what went far outside the paint. Of the longer side.
constexpr double nearPaint = .012;

double mostMissedOf(const cv::Mat& painted) {
    return std::max(2.5,
                    mostMissed * std::min(std::sqrt(double(cv::countNonZero(painted))), longest * deepest(painted)));
}

cv::Mat disc(int radius) {
    return cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * radius + 1, 2 * radius + 1});
}

// Around a thing that is out of focus, its colours run slowly into those of the ground.
class BlurredRim {
public:
    BlurredRim(const cv::Mat& lab, const cv::Mat& thing)
        : thing(thing)
        , inner(1, 1, lab.cols - 2, lab.rows - 2)
        , most(2 * deepest(thing)) {
        constexpr double noise = 1.5;
        cv::GaussianBlur(lab, colors, {}, noise);
        cv::Mat inside, outside;
        cv::distanceTransform(thing, inside, cv::DIST_L2, 5);
        cv::distanceTransform(~thing, outside, cv::DIST_L2, 5);
        cv::GaussianBlur(outside - inside, away, {}, 2 * noise);
    }

    // To where the ground is clear. What is out of focus is so along most of its outline.
    cv::Mat withThing() const {
        constexpr double mostly = .5;
        cv::Mat result = thing.clone();
        std::vector<std::vector<cv::Point>> outlines;
        cv::findContours(thing, outlines, cv::RETR_EXTERNAL, cv::CHAIN_APPROX_NONE);
        for (std::vector<cv::Point>& outline : outlines) {
            std::erase_if(outline, [&](cv::Point point) { return !inner.contains(point); });
            std::vector<int> widths;
            for (const cv::Point& point : outline)
                widths.push_back(widthAt(point));
            const auto count = std::ssize(widths), near = std::min<std::ptrdiff_t>(20, count / 4);
            if (double(count - std::ranges::count(widths, 0)) < mostly * double(count)) continue;
            for (std::ptrdiff_t i = 0; i < count; ++i) {
                // One place alone says little.
                std::vector<int> around;
                for (std::ptrdiff_t other = i - near; other <= i + near; ++other)
                    if (const int width = widths[std::size_t((other + count) % count)]; width > 0)
                        around.push_back(width);
                if (std::ssize(around) <= near / 2) continue;
                const auto middle = around.begin() + std::ssize(around) / 2;
                std::ranges::nth_element(around, middle);
                cv::circle(result, outline[std::size_t(i)], *middle, cv::Scalar(255), cv::FILLED);
            }
        }
        return result;
    }

private:
    // 0 where the edge is sharp, and where the ground goes on changing.
    int widthAt(cv::Point point) const {
        constexpr double visible = 12, slight = .5, faint = .15, steep = .13;
        cv::Point2d way(away.at<float>(point + cv::Point(1, 0)) - away.at<float>(point - cv::Point(1, 0)),
                        away.at<float>(point + cv::Point(0, 1)) - away.at<float>(point - cv::Point(0, 1)));
        way *= 1 / std::max(1e-6, cv::norm(way));
        const auto isThere = [&](int distance) {
            return cv::Rect({}, colors.size()).contains(cv::Point2d(point) + way * distance);
        };
        const auto at = [&](int distance) { return colors.at<cv::Vec3f>(cv::Point2d(point) + way * distance); };
        if (!isThere(-1) || !isThere(1)) return 0;
        const cv::Vec3f change = (at(1) - at(-1)) / 2;
        const double slope = cv::norm(change);
        if (slope < slight) return 0;
        double steepest = slope;
        // As far as the colours go on changing in about the same way.
        const auto end = [&](int side) {
            cv::Vec3f before = change * side;
            int distance = 0;
            for (; distance <= most && isThere(side * (distance + 1)); ++distance) {
                const cv::Vec3f step = at(side * (distance + 1)) - at(side * distance);
                if (step.dot(before) <= faint * slope * cv::norm(before)) break;
                steepest = std::max(steepest, cv::norm(step));
                before = step;
            }
            return distance;
        };
        const int out = end(1), in = end(-1);
        const double all = cv::norm(at(out) - at(-in));
        return out <= most && all > visible && steepest < steep * all ? out : 0;
    }

    const cv::Mat thing;
    // All but the border of the picture.
    const cv::Rect inner;
    const double most;
    cv::Mat colors, away;
};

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
        // A rim ends soon. What goes on is the ground, or somebody else, whom the brush may only have touched.
        cv::distanceTransform(~alike | (away <= reach), wayOn, cv::DIST_L2, 5);
        rim |= found & (away + wayOn > 1.25 * reach + 1) & ~partsIn(~thing, alike, .5, 4);
    }

    // With the thing, and without what stands apart from it.
    cv::Mat together(const cv::Mat& found, cv::Size size) const {
        cv::Mat result = partsIn(thing, found | thing, 0, 4);
        cv::resize(result, result, size, 0, 0, cv::INTER_LINEAR);
        return result > 127;
    }

    const cv::Mat lab;
    cv::Mat thing, near, rim;

private:
    cv::Mat away;
};

cv::Rect surroundings(const cv::Mat& painted) {
    const cv::Rect box = cv::boundingRect(painted);
    const int margin = std::max(box.width, box.height) / 2;
    return cv::Rect(box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin) &
           cv::Rect({}, painted.size());
}

// Each thing is looked at from close by.
cv::Mat withBlurredRims(const cv::Mat& picture, const cv::Mat& painted) {
    cv::Mat result = painted.clone(), parts;
    const int count = cv::connectedComponents(painted, parts);
    for (int i = 1; i < count; ++i) {
        const cv::Mat part = parts == i;
        const cv::Rect place = surroundings(part);
        const Likeness likeness(picture(place), part(place));
        const cv::Mat whole = BlurredRim(likeness.lab, likeness.thing).withThing();
        if (cv::countNonZero(whole & ~likeness.thing) > 0) result(place) |= likeness.together(whole, place.size());
    }
    return result;
}

} // namespace

PaintedThing::PaintedThing(const cv::Mat& picture, const cv::Mat& painted)
    : hole(withBlurredRims(picture, painted))
    , alike(painted.clone()) {
    const cv::Rect around = surroundings(painted);
    if (!around.empty()) {
        Likeness likeness(picture(around), painted(around));
        const double most = mostMissedOf(likeness.thing);
        // Each sees rims that the other overlooks.
        likeness.look(1, .7 * most);
        likeness.look(.65, most);
        cv::Mat away;
        cv::distanceTransform(~painted(around), away, cv::DIST_L2, 5);
        hole(around) |=
            likeness.together(likeness.rim, around.size()) & (away <= nearPaint * std::max(picture.cols, picture.rows));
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

namespace {

// The radius of the largest disc over each point that fits into what was painted.
cv::Mat reachOfBrush(const cv::Mat& depth) {
    // The brush is no perfect disc in a small picture.
    constexpr float edge = 1.15f;
    cv::Mat highest, result = cv::max(depth, 1);
    cv::dilate(depth, highest, cv::Mat::ones(3, 3, CV_8U));
    std::vector<cv::Point> middles;
    cv::findNonZero((depth >= highest) & (depth > 0), middles);
    std::ranges::sort(middles, {}, [&](cv::Point point) { return depth.at<float>(point); });
    for (const cv::Point& point : middles) {
        const float radius = depth.at<float>(point);
        cv::circle(result, point, int(edge * radius + 1), cv::Scalar(radius), cv::FILLED);
    }
    return result;
}

// Parts that nobody aimed at, and that go on outside the paint.
cv::Mat grazed(const cv::Mat& lab, const cv::Mat& thing, const cv::Mat& aim, const cv::Mat& paint) {
    constexpr double alike = 14;
    cv::Mat result = cv::Mat::zeros(thing.size(), CV_8U), parts, away;
    const int count = cv::connectedComponents(thing, parts);
    for (int i = 1; i < count; ++i) {
        const cv::Mat part = parts == i;
        if (cv::countNonZero(part & aim) > 0) continue;
        cv::absdiff(lab, cv::mean(lab, part), away);
        cv::transform(away.mul(away), away, cv::Matx13f(1, 1, 1));
        const cv::Mat whole = partsIn(part, part | (away < alike * alike), 0);
        if (cv::countNonZero(whole & ~paint) > cv::countNonZero(part)) result |= part;
    }
    return result;
}

} // namespace

ThingUnderPaint thingUnderPaint(const cv::Mat& picture, const cv::Mat& painted, const ExpectedColors& expected) {
    // Who paints aims at the thing: along the middle of each stroke there is some of it.
    constexpr double atRim = .5, inMiddle = .98, middle = .8;
    constexpr int margin = workingSide / 50;
    const cv::Mat small = fitted(picture, workingSide);
    cv::Mat paint, depth;
    cv::resize(painted, paint, small.size(), 0, 0, cv::INTER_AREA);
    paint = paint > 0;
    if (cv::countNonZero(~paint) == 0) return {painted, painted};
    cv::distanceTransform(paint, depth, cv::DIST_L2, 5);
    depth /= reachOfBrush(depth);
    cv::Mat seen = expected.otherThings(small, atRim + (inMiddle - atRim) * depth);
    seen.setTo(0, ~paint);
    const cv::Mat lab = inLab(small), aim = depth > middle;
    cv::Mat thing = (cutAlongEdges(lab, seen) | aim) & paint;
    thing &= ~grazed(lab, thing, aim, paint);
    cv::dilate(thing, paint, disc(margin));
    for (cv::Mat& mask : {std::ref(thing), std::ref(paint)}) {
        cv::resize(mask, mask, picture.size(), 0, 0, cv::INTER_LINEAR);
        mask = painted & (mask > 127);
    }
    // Who painted that closely meant all of it.
    constexpr double mostly = .95;
    return {thing, cv::countNonZero(paint) > mostly * cv::countNonZero(painted) ? painted : paint};
}

cv::Mat neighboursOf(const ThingUnderPaint& thing, const cv::Mat& things) {
    // What touches much of the thing is what it lies on.
    constexpr double mostContact = .4, far = 1.5;
    constexpr int softEdge = 2, thin = 2;
    const cv::Mat small = fitted(things, workingSide) > 127;
    cv::Mat own, whole, rim, away, solid, parts, near;
    cv::resize(thing.itself, own, small.size(), 0, 0, cv::INTER_AREA);
    cv::resize(thing.withEdge, whole, small.size(), 0, 0, cv::INTER_AREA);
    whole = whole > 127;
    cv::dilate(own > 127, own, disc(softEdge));
    cv::dilate(own, rim, cv::Mat::ones(3, 3, CV_8U));
    rim -= own;
    // What the brush has missed of the thing is thin, and ends soon.
    const cv::Mat beside = small & ~own;
    cv::morphologyEx(beside, solid, cv::MORPH_OPEN, disc(thin));
    cv::distanceTransform(~whole, away, cv::DIST_L2, 5);
    const cv::Mat farAway = away > far * mostMissedOf(whole);
    cv::Mat result = cv::Mat::zeros(small.size(), CV_8U);
    const int count = cv::connectedComponents(solid, parts, 4);
    for (int i = 1; i < count; ++i) {
        const cv::Mat part = parts == i;
        cv::dilate(part, near, disc(2 * thin));
        if (cv::countNonZero(part & farAway) > 0 && cv::countNonZero(near & rim) < mostContact * cv::countNonZero(rim))
            result |= near & beside;
    }
    cv::resize(result, result, things.size(), 0, 0, cv::INTER_LINEAR);
    return result > 127;
}
