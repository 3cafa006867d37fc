#include "platform/vision/SubjectAlone.h"

namespace {

cv::Rect grown(const cv::Rect& place, int margin) {
    return {place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin};
}

// Sky, water, a wall: what is seen around it has nearly one colour.
bool isOnCalmGround(const cv::Mat& picture, const cv::Rect& thing) {
    constexpr double calm = 20;
    const int side = std::max(thing.width, thing.height);
    const cv::Rect around = grown(thing, side / 2 + 3) & cv::Rect({}, picture.size());
    cv::Mat ground(picture.size(), CV_8U, cv::Scalar(0));
    ground(around) = 255;
    ground(grown(thing, side / 6 + 3) & around) = 0;
    cv::Scalar mean, spread;
    cv::meanStdDev(picture, mean, spread, ground);
    return std::max({spread[0], spread[1], spread[2]}) < calm;
}

} // namespace

cv::Rect subjectAlone(SubjectNetwork& network, const cv::Mat& picture) {
    constexpr int leastPoints = 60, leastSide = 100;
    if (std::min(picture.cols, picture.rows) < leastSide) return {};
    const cv::Rect all({}, picture.size());
    const cv::Size part(picture.cols / 2, picture.rows / 2);
    cv::Rect found;
    double surest = .7;
    for (int i = 0; i < 9; ++i) {
        const cv::Rect place({i % 3 * part.width / 2, i / 3 * part.height / 2}, part);
        const cv::Mat chances = network.look(picture(place));
        cv::Mat labels, stats, centers;
        const int count = cv::connectedComponentsWithStats(chances > .5, labels, stats, centers);
        for (int k = 1; k < count; ++k) {
            const cv::Rect thing(stats.at<int>(k, cv::CC_STAT_LEFT), stats.at<int>(k, cv::CC_STAT_TOP),
                                 stats.at<int>(k, cv::CC_STAT_WIDTH), stats.at<int>(k, cv::CC_STAT_HEIGHT));
            const bool isWhole = (grown(thing, 2) & cv::Rect({}, part)) == grown(thing, 2);
            if (!isWhole || stats.at<int>(k, cv::CC_STAT_AREA) < leastPoints || thing.area() > part.area() / 4)
                continue;
            const double chance = cv::mean(chances, labels == k)[0];
            if (chance <= surest || !isOnCalmGround(picture, thing + place.tl())) continue;
            surest = chance;
            found = grown(thing + place.tl(), std::max(thing.width, thing.height)) & all;
        }
    }
    return found;
}
