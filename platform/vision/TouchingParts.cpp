/*
 * Raises a level step by step until the deep places of a shape fall apart into cores, then shares
 * out the shape among the large ones. The first level at which all shares are big enough wins.
 */
#include "platform/vision/TouchingParts.h"

#include <algorithm>
#include <ranges>

cv::Mat partsThatTouch(const cv::Mat& thing, double narrowing) {
    constexpr double likeness = .6, leastPart = .25;
    cv::Mat depth;
    cv::distanceTransform(thing, depth, cv::DIST_L2, 5);
    double deepest = 0;
    cv::minMaxLoc(depth, nullptr, &deepest);
    const double area = cv::countNonZero(thing);
    for (double level = .1; level < likeness; level += .05) {
        cv::Mat cores;
        const int count = cv::connectedComponents(depth > level * deepest, cores, 4);
        std::vector<int> large;
        for (int core = 1; core < count; ++core) {
            double peak = 0;
            cv::minMaxLoc(depth, nullptr, &peak, nullptr, nullptr, cores == core);
            // A core must be nearly as deep as the deepest and clearly deeper than the level that
            // split it. With a greatest depth of 100 and a `narrowing` of 1.25, it needs 60 at
            // level .4 but 62.5 at level .5.
            if (peak >= likeness * deepest && peak >= narrowing * level * deepest) large.push_back(core);
        }
        if (large.size() < 2) continue;

        // Everything else goes with the nearest of them.
        cv::Mat seeds(thing.size(), CV_8U, cv::Scalar(0)), distances, regions;
        for (const int core : large)
            seeds.setTo(255, cores == core);
        // Labels count from 1, one for each connected seed, which is why the check below starts
        // there.
        cv::distanceTransform(~seeds, distances, regions, cv::DIST_L2, 5, cv::DIST_LABEL_CCOMP);
        regions.setTo(0, ~thing);
        const bool areAllLarge = std::ranges::all_of(std::views::iota(1, int(large.size()) + 1), [&](int region) {
            return cv::countNonZero(regions == region) >= leastPart * area;
        });
        if (areAllLarge) return regions;
    }
    return {};
}
