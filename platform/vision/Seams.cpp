/*
 * Moves the seams in a filled hole to where they show least, and measures how much they still
 * show. Both work on one map of sources: there is no seam between two neighbours whose sources lie
 * beside each other in the same way. Softening goes over the map in rounds, in which a point tries
 * to continue the source of a neighbour and keeps it if the colours then fit better. It changes
 * the caller's map in place, while measuring leaves it as it is.
 */
#include "platform/vision/Seams.h"

#include "platform/vision/PatchMatches.h"

#include <atomic>

namespace {

class Seams {
public:
    Seams(const cv::Mat& picture, const cv::Mat& hole, cv::Mat_<cv::Point>& sources)
        : picture(picture)
        , hole(hole)
        , sources(sources) {}

    void soften() {
        constexpr int mostRounds = 12, settled = 20;
        // The second half already sees what the first has changed. A round with fewer than 20
        // changes is the last.
        for (int round = 0; round < mostRounds; ++round) {
            int changes = 0;
            for (const int odd : {0, 1})
                changes += softenHalf(odd);
            if (changes < settled) return;
        }
    }

    double leaps() const {
        double sum = 0;
        int count = 0;
        for (int y = 0; y < hole.rows; ++y) {
            for (int x = 0; x < hole.cols; ++x) {
                const cv::Point point(x, y), source = sources(point);
                if (!hole.at<uchar>(point) || !isKnown(source)) continue;
                ++count;
                for (const cv::Point& side : neighbours) {
                    const cv::Point next = point + side, continued = source + side;
                    if (!cv::Rect({}, hole.size()).contains(next) || !isKnown(continued)) continue;
                    if (!hole.at<uchar>(next)) {
                        sum += std::sqrt(step(continued, next));
                    } else if (const cv::Point other = sources(next); isKnown(other)) {
                        // Seen from both sides.
                        sum += std::sqrt(step(continued, other)) / 2;
                    }
                }
            }
        }
        // A hole without any known source gives 0 instead of a division by zero.
        return sum / std::max(1, count);
    }

private:
    bool isKnown(cv::Point point) const { return cv::Rect({}, hole.size()).contains(point) && !hole.at<uchar>(point); }

    int step(cv::Point a, cv::Point b) const {
        // Subtracted as ints, since differences of bytes would be cut off at 0.
        const cv::Vec3i change = cv::Vec3i(picture.at<cv::Vec3b>(a)) - cv::Vec3i(picture.at<cv::Vec3b>(b));
        return change.dot(change);
    }

    // Of all seams around a point that comes from there.
    int strength(cv::Point point, cv::Point source) const {
        constexpr int anySeam = 30, toNowhere = 400;
        // Worse than any sum, so a point without a usable source takes the first usable one that a
        // neighbour offers.
        if (!isKnown(source)) return INT_MAX;
        int sum = 0;
        for (const cv::Point& side : neighbours) {
            // A point at (5, 5) that comes from (20, 5) expects (21, 5) to its right. If the
            // neighbour there does come from (21, 5), there is no seam and nothing is added.
            const cv::Point next = point + side, continued = source + side;
            if (!cv::Rect({}, hole.size()).contains(next)) continue;
            if (!isKnown(continued)) {
                sum += toNowhere;
            } else if (!hole.at<uchar>(next)) {
                sum += step(continued, next);
            } else if (const cv::Point other = sources(next); other != continued && isKnown(other)) {
                sum += anySeam + step(continued, other);
                // The same seam from the other side: what the neighbour's source would have here,
                // against what stands here.
                if (isKnown(other - side)) sum += step(other - side, source);
            }
        }
        return sum;
    }

    // Every other point, like the black squares of a chessboard: they don't see each other.
    int softenHalf(int odd) {
        std::atomic<int> changes = 0;
        patches::forEach(hole.rows, [&](int y) {
            for (int x = (y + odd) & 1; x < hole.cols; x += 2) {
                const cv::Point point(x, y);
                if (!hole.at<uchar>(point)) continue;
                // strength() reads the sources of the neighbours and not this one, so it can be
                // replaced while other neighbours are still to be tried.
                cv::Point& source = sources(point);
                int least = strength(point, source);
                for (const cv::Point& side : neighbours) {
                    const cv::Point next = point + side;
                    if (!cv::Rect({}, hole.size()).contains(next) || !hole.at<uchar>(next)) continue;
                    const cv::Point other = sources(next) - side;
                    if (other == source) continue;
                    const int found = strength(point, other);
                    if (found >= least) continue;
                    least = found;
                    source = other;
                    ++changes;
                }
            }
        });
        return changes;
    }

    const cv::Mat &picture, &hole;
    cv::Mat_<cv::Point>& sources;
};

} // namespace

void softenSeams(const cv::Mat& picture, const cv::Mat& hole, cv::Mat_<cv::Point>& sources) {
    Seams(picture, hole, sources).soften();
}

// The copied matrix still shares its points with the caller's, but leaps() only reads them.
double leapsAtSeams(const cv::Mat& picture, const cv::Mat& hole, cv::Mat_<cv::Point> sources) {
    return Seams(picture, hole, sources).leaps();
}
