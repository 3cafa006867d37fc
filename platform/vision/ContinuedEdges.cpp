/*
 * Guesses how edges that a hole cuts off go on inside it, paints the hole accordingly, and can
 * then measure how much of those edges a filling shows. The constructor walks the outer rims of
 * the widened hole, looks for edges that lead inwards, and joins them in pairs by curves. Colours
 * then spread inwards between the curves. `connect` also leaves steps, points on both sides of a
 * curve with the colour difference expected there, which `partSeen` reads afterwards.
 */
#include "platform/vision/ContinuedEdges.h"

#include "platform/vision/PatchSources.h"

#include <numbers>
#include <optional>

// Where an edge comes into the hole: its way there, and the colours beside it, in the order of the rim.
struct ContinuedEdges::Arrival {
    // `way` has length one and points into the hole. `placeBefore` lies on the side of `before`,
    // from which `connect` tells on which side of the curve that colour belongs.
    cv::Point2d place, way, placeBefore;
    cv::Vec3f before, after;
};

namespace {

// The rim of a hole is not quite clean, and edges are soft. So colours are read a little beside both.
constexpr int away = 3;
constexpr double softness = 1.2;

cv::Mat disc(int radius) {
    return cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * radius + 1, 2 * radius + 1});
}

double turn(const cv::Point2d& from, const cv::Point2d& to) {
    return std::atan2(from.cross(to), from.dot(to));
}

// A closed row of places around the hole.
class Rim {
public:
    Rim(const cv::Mat& colors, const cv::Mat& hole, std::vector<cv::Point> places)
        : colors(colors)
        , hole(hole)
        , places(std::move(places)) {}

    int length() const { return int(places.size()); }
    cv::Point at(int i) const { return places[std::size_t((i + length()) % length())]; }
    cv::Vec3f color(int i) const { return colors.at<cv::Vec3f>(at(i)); }

    // The contrast must be the strongest within three places either way. Of equal ones the first
    // wins, as the two comparisons differ: in a row of 5, 9, 9, 5 only the first 9 is an edge.
    bool hasEdge(int i) const {
        constexpr double least = 6;
        const double here = contrast(i);
        if (here < least) return false;
        for (int side = 1; side <= away; ++side)
            if (contrast(i - side) >= here || contrast(i + side) > here) return false;
        return true;
    }

    // Along the edge, into the hole. A corner or a pattern leads nowhere.
    std::optional<cv::Point2d> wayIn(int i) const {
        constexpr int reach = 7;
        constexpr double clear = .5, steep = .2;
        double across = 0, mixed = 0, down = 0;
        cv::Point2d inwards;
        for (int y = -reach; y <= reach; ++y) {
            for (int x = -reach; x <= reach; ++x) {
                const cv::Point point = at(i) + cv::Point(x, y);
                if (x * x + y * y > reach * reach || !cv::Rect({}, hole.size()).contains(point)) continue;
                if (hole.at<uchar>(point)) {
                    inwards += cv::Point2d(x, y);
                } else if (std::ranges::all_of(neighbours, [&](cv::Point side) { return isKnown(point + side); })) {
                    const cv::Vec3f toSide = change(point, {1, 0}), below = change(point, {0, 1});
                    across += toSide.dot(toSide);
                    mixed += toSide.dot(below);
                    down += below.dot(below);
                }
            }
        }
        // This compares the main direction of change with all change: the ratio is 1 for a
        // straight edge, and 0 where changes are equally strong in every direction, as at an even
        // corner.
        if (std::hypot(across - down, 2 * mixed) < clear * (across + down)) return std::nullopt;
        // Half the arc tangent is the direction of strongest change, and the quarter turn leads
        // along the edge instead. If colours change only in x, the way is (0, 1).
        const double angle = std::atan2(2 * mixed, across - down) / 2 + std::numbers::pi / 2;
        const cv::Point2d way(std::cos(angle), std::sin(angle));
        const double depth = way.dot(inwards) / std::max(1e-9, cv::norm(inwards));
        // `depth` is the cosine between the edge and the direction of the hidden points, so an
        // edge more than about 78 degrees off only grazes the hole. With no hidden point in reach
        // it is 0, and that ends here too.
        if (std::abs(depth) < steep) return std::nullopt;
        return depth > 0 ? way : -way;
    }

private:
    bool isKnown(cv::Point point) const { return cv::Rect({}, hole.size()).contains(point) && !hole.at<uchar>(point); }
    cv::Vec3f change(cv::Point point, cv::Point side) const {
        return colors.at<cv::Vec3f>(point + side) - colors.at<cv::Vec3f>(point - side);
    }
    double contrast(int i) const {
        return isKnown(at(i - away)) && isKnown(at(i + away)) ? cv::norm(color(i - away) - color(i + away)) : 0;
    }

    // Only referred to, so both must outlive the rim and stay unchanged while it is read.
    const cv::Mat &colors, &hole;
    const std::vector<cv::Point> places;
};

struct Pair {
    std::size_t one, other;
    double price;
};

// How much an edge would have to bend on its way, and how much its colours would change; the ground behind a thing may
// do so. Nothing if it is no edge any more.
template <typename Arrival>
std::optional<double> priceOf(const Arrival& one, const Arrival& other) {
    constexpr double mostTurn = 1.2, mostChange = .35, most = 2;
    const cv::Point2d way = other.place - one.place;
    // `other.way` points into the hole too, so it is reversed to give the direction in which the
    // curve arrives. Two angles of 0 mean a straight line.
    const double start = turn(way, one.way), end = turn(way, -other.way);
    if (std::max(std::abs(start), std::abs(end)) > mostTurn) return std::nullopt;
    // The rim is walked in one direction, so what comes before one end faces what comes after the
    // other. The side that changes less weighs five times as much, which lets one side vary:
    // changes of 2 and 20 give 9, but 20 on both sides gives 36.
    const double side = cv::norm(one.before - other.after), otherSide = cv::norm(one.after - other.before),
                 change = 1.5 * std::min(side, otherSide) + .3 * std::max(side, otherSide),
                 contrast = cv::norm(one.before - one.after) + cv::norm(other.before - other.after);
    // The mixed term makes an S dearer than an arc: angles of 0.5 and 0.5 cost 1.65, but 0.5 and
    // -0.5 only 0.55.
    const double price = 2.2 * (start * start + start * end + end * end) + change / 24;
    if (change > mostChange * contrast || price > most) return std::nullopt;
    return price;
}

// The best ones. Edges don't cross.
template <typename Arrival>
std::vector<Pair> pairs(const std::vector<Arrival>& arrivals) {
    std::vector<Pair> all, chosen;
    for (std::size_t i = 0; i < arrivals.size(); ++i)
        for (std::size_t j = i + 1; j < arrivals.size(); ++j)
            if (const auto price = priceOf(arrivals[i], arrivals[j])) all.push_back({i, j, *price});
    std::ranges::sort(all, {}, &Pair::price);
    for (const Pair& next : all) {
        const auto isInTheWay = [&](const Pair& pair) {
            // Places count in rim order. 0-2 and 1-3 cross, as just one end of the second lies
            // between those of the first; 0-3 and 1-2 don't.
            const auto isBetween = [&](std::size_t i) { return i > pair.one && i < pair.other; };
            return pair.one == next.one || pair.one == next.other || pair.other == next.one ||
                   pair.other == next.other || isBetween(next.one) != isBetween(next.other);
        };
        if (std::ranges::none_of(chosen, isInTheWay)) chosen.push_back(next);
    }
    return chosen;
}

// Colours run in from the rim, and not through lines.
void runIn(cv::Mat& colors, const cv::Mat& hole, const cv::Mat& lines) {
    constexpr int rounds = 400;
    // Each step goes beyond the mean to settle sooner: 10 with a mean of 20 becomes 29. From 2 on,
    // it would not settle at all.
    constexpr float haste = 1.9f;
    const cv::Rect all({}, hole.size());
    const auto meanAround = [&](cv::Point point) {
        cv::Vec3f sum;
        float count = 0;
        for (const cv::Point& side : neighbours) {
            if (!all.contains(point + side) || lines.at<uchar>(point + side)) continue;
            sum += colors.at<cv::Vec3f>(point + side);
            ++count;
        }
        return count > 0 ? sum * (1 / count) : colors.at<cv::Vec3f>(point);
    };
    colors.setTo(cv::mean(colors, ~hole), hole);
    std::vector<cv::Point> open, closed;
    cv::findNonZero(hole & ~lines, open);
    cv::findNonZero(lines, closed);
    for (int round = 0; round < rounds; ++round)
        for (const cv::Point& point : open)
            colors.at<cv::Vec3f>(point) += haste * (meanAround(point) - colors.at<cv::Vec3f>(point));
    // Points on lines come last, when the colours beside them have spread, and take the mean of
    // neighbours that are on no line.
    for (const cv::Point& point : closed)
        colors.at<cv::Vec3f>(point) = meanAround(point);
}

} // namespace

ContinuedEdges::ContinuedEdges(const cv::Mat& picture, const cv::Mat& hole) {
    cv::Mat wide, soft = softened(inLab(picture), hole, softness), lines = cv::Mat::zeros(hole.size(), CV_8U);
    cv::dilate(hole, wide, disc(away));
    std::vector<std::vector<cv::Point>> rims;
    cv::findContours(wide, rims, cv::RETR_EXTERNAL, cv::CHAIN_APPROX_NONE);
    for (std::vector<cv::Point>& places : rims) {
        const Rim rim(soft, hole, std::move(places));
        std::vector<Arrival> arrivals;
        for (int i = 0; i < rim.length(); ++i) {
            if (!rim.hasEdge(i)) continue;
            if (const auto way = rim.wayIn(i))
                arrivals.push_back({rim.at(i), *way, rim.at(i - away), rim.color(i - away), rim.color(i + away)});
        }
        for (const Pair& pair : pairs(arrivals))
            connect(arrivals[pair.one], arrivals[pair.other], lines);
    }
    // A curve may swing out of the widened hole, and there `runIn` would overwrite known colours.
    lines &= wide;
    runIn(soft, wide, lines);
    cv::cvtColor(soft, soft, cv::COLOR_Lab2BGR);
    soft.convertTo(colors, CV_8U, 255);
}

// In a curve that bends no more than it has to.
void ContinuedEdges::connect(const Arrival& one, const Arrival& other, cv::Mat& lines) {
    const double length = cv::norm(other.place - one.place);
    const int count = std::max(2, int(length / 2));
    std::vector<cv::Point> curve;
    for (int i = 0; i <= count; ++i) {
        const double t = double(i) / count, rest = 1 - t;
        // A cubic Hermite curve that leaves along `one.way` and arrives against `other.way`. Half
        // way along, it is the middle of both places, moved by an eighth of the length along each
        // way.
        curve.emplace_back(one.place * (rest * rest * (1 + 2 * t)) + other.place * (t * t * (1 + 2 * rest)) +
                           (one.way * rest + other.way * t) * (length * rest * t));
    }
    cv::polylines(lines, curve, false, cv::Scalar(255));

    const cv::Vec3f difference = (one.before + other.after - one.after - other.before) * .5f;
    // The sign makes `across` point to the side of `before`, so that the first point of a step
    // minus the second fits the sign of `difference`.
    const double side = one.way.cross(one.placeBefore - one.place) > 0 ? away : -away;
    const cv::Rect all({}, lines.size());
    for (std::size_t i = 1; i + 1 < curve.size(); ++i) {
        const cv::Point2d way = curve[i + 1] - curve[i - 1], place = curve[i],
                          across = cv::Point2d(-way.y, way.x) * (side / std::max(1e-9, cv::norm(way)));
        const Step step{place + across, place - across, difference};
        if (all.contains(step.one) && all.contains(step.other)) steps.push_back(step);
    }
}

double ContinuedEdges::partSeen(const cv::Mat& filled) const {
    const cv::Mat lab = softened(inLab(filled), cv::Mat::zeros(filled.size(), CV_8U), softness);
    double sum = 0;
    for (const auto& [one, other, difference] : steps) {
        const cv::Vec3f seen = lab.at<cv::Vec3f>(one) - lab.at<cv::Vec3f>(other);
        // The share of the expected difference that is there: half the contrast gives 0.5, a
        // reversed edge 0, and a stronger one no more than 1.
        sum += std::clamp(double(seen.dot(difference) / difference.dot(difference)), 0., 1.);
    }
    return steps.empty() ? 1 : sum / double(steps.size());
}
