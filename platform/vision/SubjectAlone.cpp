/*
 * Looks for subjects that a network misses when it sees a whole picture at once, by showing it
 * parts. One search moves a window over the picture and returns the surroundings of the one small
 * thing that is surest and lies on calm ground. The other looks closer at places that stood out
 * faintly in an earlier result and returns the boxes of bodies, best first. In both, connected
 * areas of high chance are the candidates, and those cut off by a window are dropped, as another
 * window may show them whole.
 */
#include "platform/vision/SubjectAlone.h"

namespace {

// The result may reach beyond the picture, so callers cut it where that matters.
cv::Rect grown(const cv::Rect& place, int margin) {
    return {place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin};
}

// Sky, water, a wall: what is seen around it has nearly one colour.
bool isOnCalmGround(const cv::Mat& picture, const cv::Rect& thing) {
    constexpr double calm = 20;
    const int side = std::max(thing.width, thing.height);
    // The ground is a frame around the thing: for one of 60 by 40 it lies between 13 and 33 points
    // from its box. The gap keeps the thing's own rim out of the measure.
    const cv::Rect around = grown(thing, side / 2 + 3) & cv::Rect({}, picture.size());
    cv::Mat ground(picture.size(), CV_8U, cv::Scalar(0));
    ground(around) = 255;
    ground(grown(thing, side / 6 + 3) & around) = 0;
    cv::Scalar mean, spread;
    cv::meanStdDev(picture, mean, spread, ground);
    return std::max({spread[0], spread[1], spread[2]}) < calm;
}

// What stands out from its surroundings, as points of a picture of that size.
std::vector<cv::Point> likeliestPlaces(const cv::Mat& seen, cv::Size picture) {
    constexpr int most = 8;
    constexpr double least = .02;
    const int side = std::max(seen.cols, seen.rows);
    cv::Mat left, around;
    cv::GaussianBlur(seen, left, {}, side / 40.);
    cv::GaussianBlur(seen, around, {}, side / 10.);
    // A narrow blur less a wide one leaves what is higher than its surroundings; a large area of
    // even chance comes out near 0.
    left -= around;
    std::vector<cv::Point> places;
    while (int(places.size()) < most) {
        double chance = 0;
        cv::Point point;
        cv::minMaxLoc(left, nullptr, &chance, nullptr, &point);
        if (chance < least) break;
        // From the middle of a point: 10 of 320 becomes 42 of 1280.
        places.emplace_back(int((point.x + .5) / seen.cols * picture.width),
                            int((point.y + .5) / seen.rows * picture.height));
        // Wiped out, so that the next maximum is another place and not the slope of this one.
        cv::circle(left, point, side / 10, 0, cv::FILLED);
    }
    return places;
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
        // Nine windows of half the size overlap by half. A picture 400 wide has them at 0, 100 and
        // 200, so a small thing cut by one can be whole in another.
        const cv::Rect place({i % 3 * part.width / 2, i / 3 * part.height / 2}, part);
        const cv::Mat chances = network.look(picture(place));
        cv::Mat labels, stats, centers;
        const int count = cv::connectedComponentsWithStats(chances > .5, labels, stats, centers);
        // Label 0 is the background.
        for (int k = 1; k < count; ++k) {
            const cv::Rect thing(stats.at<int>(k, cv::CC_STAT_LEFT), stats.at<int>(k, cv::CC_STAT_TOP),
                                 stats.at<int>(k, cv::CC_STAT_WIDTH), stats.at<int>(k, cv::CC_STAT_HEIGHT));
            // A thing needs 2 free points to each side of the window, even where the window ends
            // with the picture.
            const bool isWhole = (grown(thing, 2) & cv::Rect({}, part)) == grown(thing, 2);
            if (!isWhole || stats.at<int>(k, cv::CC_STAT_AREA) < leastPoints || thing.area() > part.area() / 4)
                continue;
            const double chance = cv::mean(chances, labels == k)[0];
            // The bar rises with each find, so the surest thing wins. The ground is looked at
            // last, as that goes over the whole picture.
            if (chance <= surest || !isOnCalmGround(picture, thing + place.tl())) continue;
            surest = chance;
            // A thing of 40 by 20 gets 40 more on each side, 120 by 100 in all, unless the picture
            // ends before. If nothing was found the rectangle stays empty.
            found = grown(thing + place.tl(), std::max(thing.width, thing.height)) & all;
        }
    }
    return found;
}

std::vector<cv::Rect> overlookedBodies(SubjectNetwork& people, const cv::Mat& picture, const cv::Mat& seen) {
    constexpr double likely = .4, leastChance = .6, leastPart = .007, mostInCommon = .3;
    const cv::Rect all({}, picture.size());
    std::vector<cv::Rect> places{all};
    for (const cv::Point point : likeliestPlaces(seen, picture.size()))
        for (const double part : {.25, .35, .5})
            places.push_back(partAround(point, part, picture.size()));

    std::vector<std::pair<double, cv::Rect>> bodies;
    for (const cv::Rect& place : places) {
        const cv::Mat chances = people.look(picture(place));
        cv::Mat labels, stats, centers;
        const int count = cv::connectedComponentsWithStats(chances > likely, labels, stats, centers);
        for (int k = 1; k < count; ++k) {
            const cv::Rect body = cv::Rect(stats.at<int>(k, cv::CC_STAT_LEFT), stats.at<int>(k, cv::CC_STAT_TOP),
                                           stats.at<int>(k, cv::CC_STAT_WIDTH), stats.at<int>(k, cv::CC_STAT_HEIGHT)) +
                                  place.tl();
            // Unlike above, a body may touch the edge of the picture, but not a side of the window
            // that lies inside it.
            const bool isWhole = (grown(body, 2) & all) == (grown(body, 2) & place);
            const double part = stats.at<int>(k, cv::CC_STAT_AREA) / double(picture.total());
            const double chance = cv::mean(chances, labels == k)[0];
            if (isWhole && part > leastPart && chance > leastChance)
                bodies.emplace_back(chance * std::sqrt(part), body);
        }
    }
    std::ranges::sort(bodies, std::greater(), &std::pair<double, cv::Rect>::first);
    std::vector<cv::Rect> found;
    for (const auto& [worth, body] : bodies) {
        const bool isKnown = std::ranges::any_of(found, [&](const cv::Rect& other) {
            // Measured against the smaller box, so a head found alone is dropped once the body
            // around it is known. This needs the order from above, best first.
            return (other & body).area() > mostInCommon * std::min(other.area(), body.area());
        });
        if (!isKnown) found.push_back(body);
    }
    return found;
}
