/*
 * Fills a hole by choosing for each of its points a way, the offset to the point it is copied
 * from. `Rhythm` matches patches around the hole with each other and counts which offsets are
 * common. `Montage` prices each offset at each point, starts with the cheapest, and then lets
 * neighbours agree by repeated graph cuts, so that large areas share one offset. The features are
 * written last, from the finished matches.
 */
#include "platform/vision/MovedParts.h"

#include "platform/vision/PatchSearch.h"

#include <opencv2/imgproc/detail/gcgraph.hpp>

namespace patches {

namespace {

// How far away lies a patch that looks the same: what repeats does so in its rhythm, and along a line all looks alike.
class Rhythm {
public:
    explicit Rhythm(const Level& level)
        : level(level)
        , middles(level.hole.size(), cv::Point(-1, -1))
        , differences(level.hole.size(), INT_MAX) {
        // Only sources near the hole are compared: a hole of 100 by 40 is surrounded by 100 points
        // on every side, as far as the picture goes.
        const cv::Rect box = cv::boundingRect(level.hole);
        const int margin = std::max(box.width, box.height);
        cv::Mat near = cv::Mat::zeros(level.hole.size(), CV_8U);
        cv::rectangle(near, box.tl() - cv::Point(margin, margin), box.br() + cv::Point(margin, margin), 255,
                      cv::FILLED);
        cv::findNonZero(level.source & near, places);
    }

    // The most common ways come first.
    std::vector<cv::Point> ways() {
        constexpr int rounds = 6;
        constexpr std::size_t most = 60;
        for (int round = 0; round < rounds; ++round)
            look(round);
        // Ways can be negative, so the table is twice as large as the picture and no way lies in
        // its middle. In a picture 200 wide, 30 to the left is counted in column 170.
        const cv::Point middle = level.hole.size();
        cv::Mat counts = cv::Mat::zeros(2 * middle.y + 1, 2 * middle.x + 1, CV_32F), highest;
        for (const cv::Point& place : places)
            if (middles(place).x >= 0) ++counts.at<float>(middles(place) - place + middle);
        // Ways that differ by a point or so support each other after this.
        cv::GaussianBlur(counts, counts, {}, 1.4);
        cv::dilate(counts, highest, cv::Mat::ones(5, 5, CV_8U));
        constexpr double chance = .05;
        std::vector<cv::Point> peaks;
        // Where nothing was counted, each 0 is also the highest around it; the threshold keeps
        // those out.
        cv::findNonZero((counts >= highest) & (counts > chance), peaks);
        // Equal counts are ordered by place, so that the same picture gives the same ways.
        std::ranges::sort(peaks, {},
                          [&](cv::Point peak) { return std::tuple(-counts.at<float>(peak), peak.y, peak.x); });
        peaks.resize(std::min(peaks.size(), most));
        for (cv::Point& peak : peaks)
            peak -= middle;
        return peaks;
    }

private:
    void look(int round) {
        // Without a least distance, patches would match themselves a point further on. In a
        // picture whose longer side is 300, ways shorter than 20 are refused.
        const int nearest = std::max(level.hole.cols, level.hole.rows) / 15;
        // Neighbours are asked in this copy, so it does not matter which places were already
        // improved in this round.
        const cv::Mat_<cv::Point> before = middles.clone();
        forEach(int(places.size()), [&](int i) {
            const cv::Point place = places[std::size_t(i)];
            cv::Point& best = middles(place);
            int& least = differences(place);
            const auto tryOut = [&](cv::Point other) {
                const cv::Point way = other - place;
                if (!level.isSource(other) || way.dot(way) < nearest * nearest) return;
                const int found = patchDifference(level, place, other, least);
                if (found >= least) return;
                least = found;
                best = other;
            };
            for (const int jump : {1, 4})
                askNeighbours(before, place, jump, tryOut);
            // A place without a match starts at itself; what is too near is still refused by
            // `tryOut`.
            const cv::Point around = best.x >= 0 ? best : place;
            lookAround(around, place, before.size(), round, tryOut);
        });
    }

    const Level& level;
    std::vector<cv::Point> places;
    cv::Mat_<cv::Point> middles;
    cv::Mat_<int> differences;
};

// Which part of the picture stands at each point of the hole: what lies a certain way from there.
class Montage {
public:
    Montage(const Level& level, std::vector<cv::Point> ways, float trust)
        : level(level)
        , ways(std::move(ways))
        , trust(trust)
        , numbers(level.hole.size(), -1) {
        cv::findNonZero(level.hole, points);
        for (std::size_t i = 0; i < points.size(); ++i)
            numbers(points[i]) = int(i);
        chosen.resize(points.size());
        // The member is meant: the parameter of that name has been moved from.
        prices.create(int(points.size()), int(this->ways.size()));
        forEach(prices.rows, [&](int i) {
            float* row = prices[i];
            for (std::size_t way = 0; way < this->ways.size(); ++way)
                row[way] = priceOf(points[std::size_t(i)], this->ways[way]);
            // Of equal prices the first wins, which is the more common way.
            chosen[std::size_t(i)] = int(std::min_element(row, row + prices.cols) - row);
        });
    }

    // Offers every way to all points in turn, until a whole round changes nothing or the rounds
    // are used up.
    void cut() {
        constexpr int mostRounds = 3;
        for (int round = 0; round < mostRounds; ++round) {
            int changes = 0;
            for (int way = 0; way < prices.cols; ++way)
                changes += spread(way);
            if (changes == 0) return;
        }
    }

    Matches matches() const {
        Matches result(level.hole.size());
        for (std::size_t i = 0; i < points.size(); ++i) {
            const cv::Point source = points[i] + ways[std::size_t(chosen[i])];
            // A point for which no way leads to a source has still chosen one, and gets no match
            // here.
            if (level.isSource(source)) result.middles(points[i]) = source;
        }
        return result;
    }

private:
    bool isKnown(cv::Point point) const {
        return cv::Rect({}, level.hole.size()).contains(point) && !level.hole.at<uchar>(point);
    }

    float difference(cv::Point one, cv::Point other) const {
        constexpr float unknown = 200;
        // This check also keeps the features from being read outside the picture.
        if (!isKnown(one) || !isKnown(other)) return unknown;
        const uchar *a = level.features.ptr(one.y, one.x), *b = level.features.ptr(other.y, other.x);
        int sum = 0;
        for (int i = 0; i < filledChannels; ++i)
            sum += (a[i] - b[i]) * (a[i] - b[i]);
        return std::sqrt(float(sum));
    }

    // How badly it goes on from the rim, and how unexpected it is.
    float priceOf(cv::Point point, cv::Point way) const {
        constexpr float nowhere = 1e5f, toOtherHeight = 10, atRim = 8;
        const cv::Point source = point + way;
        // High but finite, so that the cut can still add and compare it where every way is bad.
        if (!level.isSource(source)) return nowhere;
        // Ground changes with height: a way up or down by half the picture costs 5, one to the
        // side nothing.
        float price = toOtherHeight * float(std::abs(way.y)) / float(level.hole.rows);
        if (!level.expected.empty()) {
            const cv::Vec3i off =
                cv::Vec3i(level.expected.at<cv::Vec3b>(point)) - cv::Vec3i(level.expected.at<cv::Vec3b>(source));
            price += trust * level.certainty.at<float>(point) * std::sqrt(float(off.dot(off)));
        }
        float sum = 0;
        for (int y = -reach; y <= reach; ++y) {
            for (int x = -reach; x <= reach; ++x) {
                const cv::Point near = point + cv::Point(x, y);
                // Only known points around the place are compared with those around its source.
                // Deep in the hole there are none, and just height and expected colour count.
                if (isKnown(near)) sum += difference(near, near + way);
            }
        }
        // Divided by the whole patch and not by the known points, so a place that barely reaches
        // the rim feels it little.
        return price + sum * (atRim / float(patchSide * patchSide));
    }

    // The price of a border between two neighbours: nothing within one part, otherwise a fixed 6
    // and what the two parts differ by at both points. So borders are few, and run where the parts
    // look alike.
    float seam(std::size_t one, std::size_t other, int wayOfOne, int wayOfOther) const {
        constexpr float any = 6;
        if (wayOfOne == wayOfOther) return 0;
        const cv::Point a = ways[std::size_t(wayOfOne)], b = ways[std::size_t(wayOfOther)];
        return any + difference(points[one] + a, points[one] + b) + difference(points[other] + a, points[other] + b);
    }

    // All points that are better off together take that way at once.
    int spread(int way) {
        cv::detail::GCGraph<float> graph(unsigned(points.size()), unsigned(4 * points.size()));
        // The source side keeps its way and the sink side takes the new one. A cut edge is paid,
        // so the price of the new way hangs on the source and that of the old one on the sink.
        for (std::size_t i = 0; i < points.size(); ++i)
            graph.addTermWeights(graph.addVtx(), prices(int(i), way), prices(int(i), chosen[i]));
        const auto lean = [&](std::size_t i, float more) {
            graph.addTermWeights(int(i), std::max(more, 0.f), std::max(-more, 0.f));
        };
        for (std::size_t i = 0; i < points.size(); ++i) {
            // Right and below are enough: each pair is met once.
            for (const cv::Point& side : {cv::Point(1, 0), cv::Point(0, 1)}) {
                const cv::Point next = points[i] + side;
                if (!cv::Rect({}, numbers.size()).contains(next) || numbers(next) < 0) continue;
                const auto other = std::size_t(numbers(next));
                const float none = seam(i, other, chosen[i], chosen[other]), first = seam(i, other, way, chosen[other]),
                            second = seam(i, other, chosen[i], way);
                // Splits the seam prices into what each point pays alone and what the pair pays.
                // With none 10, first 7 and second 8, one pays -3, the other -7, and the edge
                // holds 5. On top of a constant 10 that makes 7 if only this point changes, 8 if
                // only the other does, and 0 for both.
                lean(i, first - none);
                lean(other, -first);
                // Paid only when this point keeps its way and the other changes. A capacity must
                // not be negative.
                graph.addEdges(int(i), int(other), std::max(0.f, first + second - none), 0);
            }
        }
        graph.maxFlow();
        int changes = 0;
        for (std::size_t i = 0; i < points.size(); ++i) {
            if (graph.inSourceSegment(int(i)) || chosen[i] == way) continue;
            chosen[i] = way;
            ++changes;
        }
        return changes;
    }

    const Level& level;
    const std::vector<cv::Point> ways;
    const float trust;
    std::vector<cv::Point> points;
    // Of the points, by place.
    cv::Mat_<int> numbers;
    // By point: the number of its way.
    std::vector<int> chosen;
    // By point and way.
    cv::Mat_<float> prices;
};

} // namespace

Matches movedParts(Level& level, float trust) {
    std::vector<cv::Point> ways = Rhythm(level).ways();
    // From somewhere something has to come.
    const cv::Size size = cv::boundingRect(level.hole).size();
    // These ways also keep the list from being empty. For the side (1, 0) and a hole 40 wide they
    // are 40, 60 and 80: the first already leads every point out of its box.
    for (const int halves : {2, 3, 4})
        for (const cv::Point& side : neighbours)
            ways.emplace_back(side.x * halves * size.width / 2, side.y * halves * size.height / 2);
    Montage montage(level, std::move(ways), trust);
    montage.cut();
    Matches matches = montage.matches();
    cv::Mat& features = level.features;
    // A point without a match keeps the features that it had.
    for (const cv::Point& point : level.targets)
        if (const cv::Point source = matches.middles(point); source.x >= 0)
            std::copy_n(features.ptr(source.y, source.x), filledChannels, features.ptr(point.y, point.x));
    return matches;
}

} // namespace patches
