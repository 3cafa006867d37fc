#include "platform/vision/PaintedThing.h"

#include "platform/vision/EdgeCut.h"
#include "platform/vision/FloatNetwork.h"
#include "platform/vision/PatchSources.h"
#include "platform/vision/WaysOut.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int workingSide = 200;
// Of the size of what was painted: how far a thing may reach out of it. A long stroke is no larger than it is thick.
constexpr double mostMissed = .17, longest = 2.5;
// Edges are soft, and light goes around them. Of the longer side.
constexpr double softness = .004;

double mostMissedOf(const cv::Mat& painted) {
    return std::max(2.5,
                    mostMissed * std::min(std::sqrt(double(cv::countNonZero(painted))), longest * deepest(painted)));
}

cv::Mat grown(const cv::Mat& mask, double by) {
    cv::Mat away;
    cv::distanceTransform(~mask, away, cv::DIST_L2, 5);
    return away <= std::max(1., by);
}

// Around a thing that is out of focus, its colours run slowly into those of the ground.
class BlurredRim {
public:
    BlurredRim(const cv::Mat& lab, const cv::Mat& thing)
        : thing(thing)
        , ways(thing)
        , most(2 * deepest(thing)) {
        constexpr double noise = 1.5;
        cv::GaussianBlur(lab, colors, {}, noise);
    }

    // To where the ground is clear. What is out of focus is so along most of its outline.
    cv::Mat withThing() const {
        constexpr double mostly = .5, some = .25;
        cv::Mat result = thing.clone();
        for (const std::vector<cv::Point>& outline : ways.outlines()) {
            std::vector<int> widths;
            for (const cv::Point& point : outline)
                widths.push_back(widthAt(point));
            const auto count = std::ssize(widths);
            if (double(count - std::ranges::count(widths, 0)) < mostly * double(count)) continue;
            addRim(result, outline, widths, std::min<std::ptrdiff_t>(20, count / 4), some);
        }
        return result;
    }

private:
    // 0 where the edge is sharp, and where the ground goes on changing.
    int widthAt(cv::Point point) const {
        constexpr double visible = 12, slight = .5, faint = .15, steep = .13;
        const cv::Point2d way = ways.from(point);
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
    const WaysOut ways;
    const double most;
    cv::Mat colors;
};

// What looks like the painted thing, in a small picture of it.
class Likeness {
public:
    Likeness(const cv::Mat& picture, const cv::Mat& painted)
        : lab(inLab(fitted(picture, workingSide))) {
        cv::resize(painted, thing, lab.size(), 0, 0, cv::INTER_AREA);
        thing = thing > 127;
        cv::distanceTransform(~thing, away, cv::DIST_L2, 5);
    }

    // `certainty` says how much of what goes is the thing: its shadow and its rim look like the ground.
    cv::Mat near(double certainty, double reach) const {
        // From likely to possible to out of the question.
        cv::Mat seen = .5 - cv::min(away, reach) * (.3 / reach);
        seen.setTo(0, away > 2 * reach);
        seen.setTo(certainty, thing);
        return cutAlongEdges(lab, seen) & (away <= reach);
    }

    // With the thing, and without what stands apart from it.
    cv::Mat together(const cv::Mat& found, cv::Size size) const {
        cv::Mat result = partsIn(thing, found | thing, 0, 4);
        cv::resize(result, result, size, 0, 0, cv::INTER_LINEAR);
        return result > 127;
    }

    const cv::Mat lab;
    cv::Mat thing;

private:
    cv::Mat away;
};

cv::Rect surroundings(const cv::Mat& painted, int leastMargin = 0) {
    const cv::Rect box = cv::boundingRect(painted);
    if (box.empty()) return {};
    const int margin = std::max({box.width / 2, box.height / 2, leastMargin});
    return cv::Rect(box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin) &
           cv::Rect({}, painted.size());
}

// Knows how surely each point of a view goes together with what was painted in it. It has learned that with things that
// were laid onto photos.
class Meaning {
public:
    Meaning(const cv::dnn::Net& network, const cv::Mat& view, const cv::Mat& painted)
        : network(network)
        , view(view)
        , painted(painted)
        , deepestPaint(deepest(painted)) {}

    // With strokes as deep as `brush` points.
    cv::Mat chances(double brush, int least, bool isMirrored) {
        constexpr int most = 448, step = 32;
        const double side = std::max(view.cols, view.rows),
                     scale = std::clamp(brush / deepestPaint, least / side, most / side);
        const auto fitting = [&](int length) { return std::max(step, step * int(std::lround(length * scale / step))); };
        const cv::Size size(fitting(view.cols), fitting(view.rows));
        cv::Mat colors, paint, both, result;
        cv::resize(view, colors, size, 0, 0, cv::INTER_AREA);
        cv::cvtColor(colors, colors, cv::COLOR_BGR2RGB);
        cv::resize(painted, paint, size, 0, 0, cv::INTER_AREA);
        cv::merge(std::array{colors, cv::Mat(paint > 127)}, both);
        if (isMirrored) cv::flip(both, both, 1);
        network.setInput(cv::dnn::blobFromImage(both, 1 / 255.));
        // It answers with half as many points a side.
        cv::Mat answer = network.forward();
        answer = cv::Mat(size / 2, CV_32F, answer.ptr<float>());
        if (isMirrored) cv::flip(answer, answer, 1);
        cv::resize(answer, result, view.size(), 0, 0, cv::INTER_LINEAR);
        return result;
    }

private:
    cv::dnn::Net network;
    const cv::Mat view, painted;
    const double deepestPaint;
};

// What no stroke has covered between two that nearly touch, where both sides of it go.
cv::Mat sliversIn(const cv::Mat& hole, const cv::Mat& strokes) {
    constexpr double narrow = .5;
    cv::Mat parts, closed;
    const int reach = int(narrow / 2 * deepest(strokes));
    if (reach == 0 || cv::connectedComponents(strokes, parts) <= 2) return cv::Mat::zeros(hole.size(), CV_8U);
    cv::morphologyEx(hole, closed, cv::MORPH_CLOSE,
                     cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * reach + 1, 2 * reach + 1}));
    return closed & ~strokes;
}

struct Meant {
    // With its shadow.
    cv::Mat thing;
    // Of something larger, such as a print on a shirt. The rest of that is what is to be seen there.
    bool isPart = false;
};

// What somebody meant who painted there.
Meant thingMeant(const cv::dnn::Net& network, const cv::Mat& picture, const cv::Mat& painted) {
    constexpr int leastMargin = 24;
    const cv::Rect place = surroundings(painted, leastMargin);
    if (place.empty() || cv::countNonZero(~painted) == 0) return {painted};
    const cv::Mat paint = painted(place);
    // From far away a thing is known as a whole, from close by its outline and what is thin.
    Meaning meaning(network, picture(place), paint);
    const cv::Mat far = meaning.chances(11, 192, false), close = meaning.chances(20, 256, true);

    // What is painted goes unless it surely stays. Who painted closely meant all of it.
    constexpr double doubtful = .07, sure = .4, mostly = .9;
    const cv::Mat likely = far.mul(close) > doubtful * doubtful;
    cv::Mat goes = paint & likely;
    const int count = cv::countNonZero(goes);
    const bool isClose = count == 0 || count > mostly * cv::countNonZero(paint);
    if (isClose) goes = paint;

    // Somebody can paint over what was missed, but not bring back what went far outside the paint. Who filled in a
    // thing closely has missed a rim at most, who swept over it may have missed more.
    constexpr double beyondWide = .5, beyondClose = .128, most = .7, off = .1;
    const double brush = deepest(paint), dabs = cv::countNonZero(paint) / (CV_PI * brush * brush),
                 reach = brush * (isClose ? std::min(beyondClose * dabs, most) : beyondWide);
    cv::Mat near = grown(paint, reach), whole = partsIn(goes, goes | (far + close > 2 * sure), 0);
    // It goes on far beyond what was filled in closely. But who has left only a rim of a thing wants all of it gone.
    constexpr double little = .02, much = .1;
    const double missed = double(cv::countNonZero(whole & ~near)) / cv::countNonZero(paint);
    if (isClose && missed > much) return {painted, true};
    if (isClose) {
        // A sliver ends soon, an ear of somebody else doesn't.
        constexpr double soon = 1.6;
        cv::Mat beyond = whole & ~near;
        if (missed < little) beyond -= partsIn(~grown(paint, soon * reach), beyond, 0);
        near |= grown(beyond, off * brush);
    }
    goes = grown(whole & near, off * brush) & (paint | likely);
    // They would stand there alone.
    goes |= sliversIn(goes, paint);
    cv::Mat result = cv::Mat::zeros(painted.size(), CV_8U);
    grown(goes, softness * std::max(picture.cols, picture.rows)).copyTo(result(place), near);
    return {result};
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

cv::dnn::Net PaintedThing::network() {
    constexpr int taughtSide = 256;
    return shippedNetwork(u"strokes"_s, taughtSide);
}

PaintedThing::PaintedThing(const cv::dnn::Net& network, const cv::Mat& picture, const cv::Mat& painted) {
    const Meant meant = thingMeant(network, picture, painted);
    hole = alike = meant.thing;
    if (meant.isPart) return;
    hole = withBlurredRims(picture, hole);
    alike = hole.clone();
    const cv::Rect around = surroundings(hole);
    if (around.empty()) return;
    const Likeness likeness(picture(around), hole(around));
    const double most = mostMissedOf(likeness.thing);
    // Each sees what the other overlooks.
    const std::array<std::pair<double, double>, 2> looks{{{1, .7 * most}, {.65, most}}};
    std::array<cv::Mat, looks.size()> near;
    cv::parallel_for_({0, int(looks.size())}, [&](const cv::Range& range) {
        for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i)
            near[i] = likeness.near(looks[i].first, looks[i].second);
    });
    alike(around) |= likeness.together(near[0] | near[1], around.size());
    alike = grown(alike, softness * std::max(picture.cols, picture.rows));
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
