#pragma once

#include "platform/vision/OpenCV.h"

#include <cstdint>

namespace patches {

// The same every time: a photo is always cleaned in the same way.
class Dice {
public:
    explicit Dice(std::uint32_t seed)
        : state(seed * 2654435761u + 1) {
        next();
    }
    std::uint32_t next() {
        state ^= state << 13;
        state ^= state >> 17;
        return state ^= state << 5;
    }
    int upTo(int reach) { return int(next() % std::uint32_t(2 * reach + 1)) - reach; }

private:
    std::uint32_t state;
};

// Tries what the neighbours of a place have found, as far beside that as they are beside the place.
template <typename TryOut>
void askNeighbours(const cv::Mat_<cv::Point>& middles, cv::Point place, int jump, const TryOut& tryOut) {
    for (const cv::Point& side : neighbours) {
        const cv::Point other = place + side * jump;
        if (!cv::Rect({}, middles.size()).contains(other)) continue;
        if (const cv::Point middle = middles(other); middle.x >= 0) tryOut(middle - side * jump);
    }
}

// Tries points at random, ever closer to the best one, which may be another one by then.
template <typename TryOut>
void lookAround(const cv::Point& best, cv::Point place, cv::Size size, int round, const TryOut& tryOut) {
    Dice dice(std::uint32_t(place.y * size.width + place.x) + std::uint32_t(round) * 40503u);
    for (int distance = std::max(size.width, size.height); distance >= 1; distance /= 2)
        tryOut(best + cv::Point(dice.upTo(distance), dice.upTo(distance)));
}

} // namespace patches
