#pragma once

#include "platform/vision/OpenCV.h"

#include <vector>

// A hole in a picture, and for each patch that reaches into it the known patch that is most like it.
namespace patches {

constexpr int reach = 3, patchSide = 2 * reach + 1;
// Blue, green, red, and how much the picture changes across and down. The rest is 0, so that a row of a patch fills
// whole registers.
constexpr int channels = 8, filledChannels = 5;

template <typename Function>
void forEach(int count, const Function& function) {
    cv::parallel_for_({0, count}, [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i)
            function(i);
    });
}

// Where the middles of whole patches lie.
inline cv::Rect insideOf(cv::Size size) {
    return {reach, reach, std::max(0, size.width - 2 * reach), std::max(0, size.height - 2 * reach)};
}

// What is known of a picture in one size.
struct Known {
    cv::Mat colors, texture, hole, avoided;
    // Which colours the edges around the hole lead to, and where that is more than a guess. Nothing if nobody asks.
    cv::Mat expected{}, certainty{};
};

// The same for whoever fills the hole.
struct Level {
    Level(const Known& known, double priceOfWay);

    // Out of bounds is no source either.
    bool isSource(cv::Point point) const {
        return cv::Rect({}, source.size()).contains(point) && source.at<uchar>(point);
    }

    // The layers of a landscape or a room lie level: what comes from another height has to fit better. So has what
    // breaks an edge.
    int costOfPlace(cv::Point from, cv::Point to) const {
        const float way = priceDown * float((from.y - to.y) * (from.y - to.y)) +
                          priceAcross * float((from.x - to.x) * (from.x - to.x));
        if (expected.empty() || certainty.at<float>(from) < .01f) return int(way);
        constexpr float priceOfEdge = 30;
        const cv::Vec3i change = cv::Vec3i(expected.at<cv::Vec3b>(from)) - cv::Vec3i(expected.at<cv::Vec3b>(to));
        return int(way + priceOfEdge * certainty.at<float>(from) * float(change.dot(change)));
    }

    cv::Mat features, hole, trust, expected, certainty;
    // Of the square of each step.
    float priceDown, priceAcross;
    // Where the middles of known patches are, and of those that reach into the hole.
    cv::Mat source;
    std::vector<cv::Point> targets;
};

// For each target the middle of the known patch that is most like it.
struct Matches {
    explicit Matches(cv::Size size)
        : middles(size, cv::Point(-1, -1))
        , differences(size, 0) {}

    cv::Mat_<cv::Point> middles;
    cv::Mat_<int> differences;
};

// Goes on from what was found in a picture of half the size.
Matches doubled(const Level& level, const Matches& smaller);
// Who leads nowhere gets another start.
void complete(const Level& level, Matches& matches);
// Asks the neighbours for theirs, near ones and far ones, and then looks around at random.
void search(const Level& level, Matches& matches, int round);
void measure(const Level& level, Matches& matches);
// How unlike two patches are, as far as `most`.
int patchDifference(const Level& level, cv::Point target, cv::Point source, int most);
// Each point of the hole becomes the mean of what the patches over it suggest.
void paint(Level& level, const Matches& matches);
// Of all patches over a point, the one that counts most says where it comes from.
cv::Mat_<cv::Point> sourcesOf(const Level& level, const Matches& matches);

} // namespace patches
