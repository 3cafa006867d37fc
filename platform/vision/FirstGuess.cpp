/*
 * Fills the hole patch by patch, greedily. Each round takes the most urgent point on the rim of
 * what is still unknown, looks for the source patch that differs least from the known part around
 * it, and copies the unknown points from there. Copies go straight into the features of the level,
 * so later patches are matched against earlier ones, and the order decides the result. While
 * anything is unknown the level must offer at least one source.
 */
#include "platform/vision/FirstGuess.h"

namespace patches {

namespace {

[[gnu::target_clones("avx2", "default")]] int maskedDifference(const uchar* value, const uchar* mask,
                                                               const uchar* other, std::size_t rowLength, int most) {
    // Points in pairs fill whole registers.
    constexpr int length = patchSide * channels, pairs = length - channels;
    int sum = 0;
    const auto add = [&](int from, int to) {
        for (int i = from; i < to; ++i) {
            // Unknown points are 0 in the value and in the mask, so they add nothing, whatever the
            // other patch has there.
            const int step = int(value[i]) - int(uchar(other[i] & mask[i]));
            sum += step * step;
        }
    };
    // Gives up after the row in which the sum reaches `most`. A result that large only says that
    // the patch is no better, not how much worse it is.
    for (int y = 0; y < patchSide && sum < most; ++y, value += length, mask += length, other += rowLength) {
        add(0, pairs);
        add(pairs, length);
    }
    return sum;
}

// What is known of a patch.
class KnownPart {
public:
    // The middle must lie at least `reach` from each side of the picture, as nothing is checked
    // here.
    KnownPart(const cv::Mat& features, const cv::Mat& unknown, cv::Point middle) {
        auto *value = values.data(), *mask = masks.data();
        for (int y = -reach; y <= reach; ++y) {
            for (int x = -reach; x <= reach; ++x, value += channels, mask += channels) {
                if (unknown.at<uchar>(middle.y + y, middle.x + x)) continue;
                std::copy_n(features.ptr(middle.y + y, middle.x + x), channels, value);
                std::fill_n(mask, channels, uchar(255));
            }
        }
    }

    // As far as `most`.
    int difference(const cv::Mat& features, cv::Point source, int most) const {
        return maskedDifference(values.data(), masks.data(), features.ptr(source.y - reach, source.x - reach),
                                features.step, most);
    }

private:
    std::array<uchar, patchSide * patchSide * channels> values{}, masks{};
};

class FirstGuess {
public:
    explicit FirstGuess(Level& level)
        : level(level)
        , inside(insideOf(level.hole.size()))
        , unknown(level.hole.clone())
        , matches(level.hole.size()) {
        cv::Mat(~unknown).convertTo(certainty, CV_32F, 1 / 255.);
        cv::findNonZero(level.source, sources);
    }

    Matches made() {
        // Ends because each patch makes at least the urgent point known. For that the patch must
        // still cover the point after its middle has been moved inside.
        while (cv::countNonZero(unknown) > 0)
            fill(mostUrgent());
        return matches;
    }

private:
    cv::Rect patchAround(cv::Point middle) const { return {middle.x - reach, middle.y - reach, patchSide, patchSide}; }

    // Known points around it, and a line that runs into the hole there.
    double urgency(cv::Point point, const cv::Mat& gray) const {
        const cv::Rect around =
            cv::Rect(point.x - reach, point.y - reach, patchSide, patchSide) & cv::Rect({}, gray.size());
        // Divided by a whole patch even where the picture cuts it off, so points beyond the
        // picture count as unknown.
        const double known = cv::sum(certainty(around))[0] / (patchSide * patchSide);
        // Away from the hole.
        cv::Point2d way;
        // The strongest step between known points, turned by a right angle: along the line.
        cv::Point2d line;
        double strongest = 0;
        for (int y = around.y; y < around.br().y; ++y) {
            for (int x = around.x; x < around.br().x; ++x) {
                if (unknown.at<uchar>(y, x)) {
                    way -= cv::Point2d(x - point.x, y - point.y);
                    continue;
                }
                if (x < 1 || y < 1 || x + 1 >= gray.cols || y + 1 >= gray.rows) continue;
                // A step that touches an unknown point would measure the hole and not the picture.
                // Points filled earlier do count.
                if (unknown.at<uchar>(y, x - 1) || unknown.at<uchar>(y, x + 1) || unknown.at<uchar>(y - 1, x) ||
                    unknown.at<uchar>(y + 1, x))
                    continue;
                const double across = gray.at<float>(y, x + 1) - gray.at<float>(y, x - 1),
                             down = gray.at<float>(y + 1, x) - gray.at<float>(y - 1, x);
                const double strength = across * across + down * down;
                if (strength <= strongest) continue;
                strongest = strength;
                // Beside an upright edge, with a step of 10 across and 0 down, this is (0, 10).
                // Where the hole lies below, the way out points up and the line counts in full;
                // where it lies to the side, it counts nothing.
                line = {-down, across};
            }
        }
        const double length = std::max(1e-6, std::sqrt(way.dot(way)));
        constexpr double anyway = 4;
        // With half the patch known, a line of strength 40 straight into the hole gives .5 * 44 =
        // 22, and plain ground gives 2. Without the constant all plain places would be equally
        // urgent at 0, however much is known there.
        return known * (std::abs(line.dot(way)) / length + anyway);
    }

    cv::Point mostUrgent() const {
        cv::Mat inner, gray;
        // Beyond the picture counts as unknown, so the rim is only where the hole meets known
        // points.
        cv::erode(unknown, inner, cv::Mat::ones(3, 3, CV_8U), {-1, -1}, 1, cv::BORDER_CONSTANT, cv::Scalar(255));
        std::vector<cv::Point> rim;
        cv::findNonZero(unknown - inner, rim);
        if (rim.empty()) cv::findNonZero(unknown, rim);
        cv::Mat colors(unknown.size(), CV_8UC3);
        constexpr std::array pairs{0, 0, 1, 1, 2, 2};
        cv::mixChannels(&level.features, 1, &colors, 1, pairs.data(), 3);
        cv::cvtColor(colors, gray, cv::COLOR_BGR2GRAY);
        gray.convertTo(gray, CV_32F);
        std::vector<double> urgencies(rim.size());
        forEach(int(rim.size()), [&](int i) { urgencies[std::size_t(i)] = urgency(rim[std::size_t(i)], gray); });
        return rim[std::size_t(std::max_element(urgencies.begin(), urgencies.end()) - urgencies.begin())];
    }

    void fill(cv::Point point) {
        const cv::Point middle(std::clamp(point.x, inside.x, inside.br().x - 1),
                               std::clamp(point.y, inside.y, inside.br().y - 1));
        const KnownPart known(level.features, unknown, middle);
        cv::Point source = sources.front();
        int least = INT_MAX;
        const auto tryOut = [&](cv::Point other) {
            const int place = level.costOfPlace(middle, other);
            if (place >= least) return;
            // The place is paid first and lowers the limit: with 900 as the least so far and 200
            // for the place, the comparison may stop at 700.
            const int cost = place + known.difference(level.features, other, least - place);
            if (cost >= least) return;
            least = cost;
            source = other;
        };
        // In a larger picture a part of them shows where to look.
        const auto step = std::max(1, int(std::sqrt(double(sources.size()) / mostSources)));
        for (const cv::Point& other : sources)
            if (other.x % step == 0 && other.y % step == 0) tryOut(other);
        // Looks between the grid points around the best one. It needs its own copy of the middle,
        // since tryOut moves `source`.
        for (const cv::Point around = source; const int y : {-2, -1, 0, 1, 2}) {
            for (const int x : {-2, -1, 0, 1, 2})
                if (step > 1 && level.isSource(around + cv::Point(x, y))) tryOut(around + cv::Point(x, y));
        }
        // Taken before the loop below changes it. Filled points inherit the mean, so trust sinks
        // with the depth of the hole and patches near the original rim tend to go first.
        const float trust = float(cv::sum(certainty(patchAround(middle)))[0] / (patchSide * patchSide));
        for (int y = -reach; y <= reach; ++y) {
            for (int x = -reach; x <= reach; ++x) {
                const cv::Point offset(x, y), to = middle + offset, from = source + offset;
                if (!unknown.at<uchar>(to)) continue;
                std::copy_n(level.features.ptr(from.y, from.x), filledChannels, level.features.ptr(to.y, to.x));
                matches.middles(to) = from;
                certainty.at<float>(to) = trust;
                unknown.at<uchar>(to) = 0;
            }
        }
    }

    static constexpr double mostSources = 3000;

    Level& level;
    const cv::Rect inside;
    cv::Mat unknown, certainty;
    std::vector<cv::Point> sources;
    Matches matches;
};

} // namespace

Matches firstGuess(Level& level) {
    return FirstGuess(level).made();
}

} // namespace patches
