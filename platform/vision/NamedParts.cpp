/*
 * Finds things with a name in a small picture, clicks on each twice with a network, and compares
 * what the clicks take with the mask. Things that the mask mostly covers, and plants above pots,
 * are merged with the chances of the subject and cut anew along edges. If a plant was lost, that
 * cut replaces the mask; otherwise only large differences are taken over. If names explain too
 * little of the mask, it stays as it is.
 */
#include "platform/vision/NamedParts.h"

#include "platform/vision/ClickNetwork.h"
#include "platform/vision/EdgeCut.h"
#include "platform/vision/KnownThings.h"

namespace {

constexpr int seenSide = 512;

double coveredPart(const cv::Mat& of, const cv::Mat& mask) {
    // An empty `of` counts as not covered, instead of dividing by 0.
    return cv::countNonZero(of & mask) / std::max(1., double(cv::countNonZero(of)));
}

cv::Mat grown(const cv::Mat& part, int reach) {
    cv::Mat result;
    cv::dilate(part, result, cv::Mat::ones(2 * reach + 1, 2 * reach + 1, CV_8U));
    return result;
}

// The parts with more points than that which are as wide as that somewhere.
cv::Mat largeParts(const cv::Mat& mask, int width, double points) {
    cv::Mat wide, labels, stats, centers, result(mask.size(), CV_8U, cv::Scalar(0));
    cv::morphologyEx(mask, wide, cv::MORPH_OPEN, cv::Mat::ones(width, width, CV_8U));
    const int count = cv::connectedComponentsWithStats(partsIn(wide, mask, 0), labels, stats, centers);
    for (int label = 1; label < count; ++label)
        if (stats.at<int>(label, cv::CC_STAT_AREA) > points) result.setTo(255, labels == label);
    return result;
}

// Moves `middle` to .5 and stretches the chances around it. With .8 and 4, a chance of .8 becomes
// .5, .675 or less becomes 0, and .925 or more becomes 1.
cv::Mat steeper(const cv::Mat& chances, double middle, double slope) {
    const cv::Mat result = cv::max((chances - middle) * slope + .5, 0);
    return cv::min(result, 1);
}

// A place of a picture where something with a name lies, and where to click on it.
struct NamedPlace {
    cv::Rect box;
    std::array<cv::Point, 2> clicks;
    bool isAbovePot = false;
};

// Leaves hang over on both sides, and are up to two and a half times as high.
NamedPlace plantIn(const cv::Rect& pot, const cv::Rect& all) {
    const int high = pot.height * 5 / 2, middle = pot.x + pot.width / 2;
    const cv::Rect box = cv::Rect(pot.x - pot.width, pot.y - high, 3 * pot.width, high + pot.height) & all;
    // Measured after the box was cut to the picture, so the clicks move down with it and stay
    // inside.
    const int above = pot.y - box.y, beside = box.width / 16;
    const cv::Point upper(middle - beside, box.y + above * 3 / 10), lower(middle + beside, box.y + above * 13 / 20);
    return {box, {upper, lower}, true};
}

// Those that may belong to what was found.
std::vector<NamedPlace> namedPlaces(const cv::Mat& picture, const cv::Mat& mask) {
    constexpr int plant = 58, vase = 75;
    constexpr std::size_t most = 4;
    constexpr double small = .01, little = .2, same = .6;
    const cv::Rect all({}, picture.size());
    cv::Mat found;
    // Taking the nearest point keeps the mask at 0 or 255, so a mean over a box tells which part
    // of it is covered.
    cv::resize(mask, found, picture.size(), 0, 0, cv::INTER_NEAREST);
    std::vector<cv::Rect> boxes;
    std::vector<NamedPlace> places;
    for (const KnownThing& thing : knownThings(picture)) {
        // Counts the things found, not the places: a pot may add a second place for its plant.
        if (boxes.size() == most) break;
        const cv::Rect& box = thing.place;
        // `|` is the box around both. Two squares of 100 that are 20 apart share 8000 of 12000
        // points and are the same thing; at 30 apart it is 7000 of 13000, and they are two.
        const bool isKnown = std::ranges::any_of(
            boxes, [&](const cv::Rect& other) { return (other & box).area() > same * (other | box).area(); });
        if (isKnown || box.area() < small * all.area() || cv::mean(found(box))[0] < little * 255) continue;
        boxes.push_back(box);
        const cv::Point middle = (box.tl() + box.br()) / 2, further(0, box.height / 5);
        places.push_back({box, {middle - further, middle + further}});
        const bool isPot = thing.kind == plant || thing.kind == vase;
        // With less room than half its height above the pot, no plant is looked for.
        if (isPot && box.y > box.height / 2) places.push_back(plantIn(box, all));
    }
    return places;
}

// What a click there takes: a chance for each point of the picture.
cv::Mat takenIn(const cv::Rect& box, cv::Point click, const cv::Mat& picture) {
    constexpr double margin = .15;
    const int more = int(margin * std::max(box.width, box.height));
    const cv::Rect around = cv::Rect(box.x - more, box.y - more, box.width + 2 * more, box.height + 2 * more) &
                            cv::Rect({}, picture.size());
    // Outside the surroundings of the box the chance stays 0.
    cv::Mat taken, result(picture.size(), CV_32F, cv::Scalar(0));
    cv::resize(ClickNetwork().look(picture, around, click, box), taken, around.size(), 0, 0, cv::INTER_LINEAR);
    taken.copyTo(result(around));
    return result;
}

// What the clicks in each place take, for pictures of another size.
std::vector<cv::Mat> thingsIn(const std::vector<NamedPlace>& places, const cv::Mat& picture, cv::Size size) {
    std::vector<std::array<cv::Mat, 2>> taken(places.size());
    cv::parallel_for_({0, 2 * int(places.size())}, [&](const cv::Range& range) {
        // Two clicks for each place: number 5 is the second click of place 2. Each writes to a
        // slot of its own, so no lock is needed.
        for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i)
            taken[i / 2][i % 2] = takenIn(places[i / 2].box, places[i / 2].clicks[i % 2], picture);
    });
    std::vector<cv::Mat> things(places.size());
    // A point that only one of the clicks takes gets .5 at most, which the test for more than .5
    // leaves out.
    for (std::size_t i = 0; i < places.size(); ++i)
        cv::resize((taken[i][0] + taken[i][1]) / 2, things[i], size, 0, 0, cv::INTER_AREA);
    return things;
}

// The parts of a mask where a click takes nothing clearly, such as the table beside a laptop.
cv::Mat groundIn(const cv::Mat& mask, const cv::Mat& picture) {
    constexpr double surely = .7, hardly = .3, leastClear = .1;
    cv::Mat labels, result(mask.size(), CV_8U, cv::Scalar(0));
    const int count = cv::connectedComponents(mask, labels);
    for (int label = 1; label < count; ++label) {
        const cv::Mat part = labels == label, taken = ClickNetwork().lookAt(picture, part);
        // If 1000 points are taken hardly and 80 of them surely, the part is ground. So is one
        // where nothing is taken at all, as 0 is not more than 0.
        if (cv::countNonZero(taken > surely) <= leastClear * cv::countNonZero(taken > hardly)) result |= part;
    }
    return result;
}

} // namespace

// `seen` has to be as large as the mask and of floats, since it is merged with `named` point by
// point.
bool mendByName(cv::Mat& mask, const cv::Mat& colors, const cv::Mat& seen) {
    constexpr double half = .5, enough = .4, nearlyAll = .85, leafy = .6, leastLeaves = .3, clearly = .8;
    const cv::Mat picture = fitted(colors, seenSide);
    const std::vector<NamedPlace> places = namedPlaces(picture, mask);
    const std::vector<cv::Mat> things = thingsIn(places, picture, mask.size());

    // Counted before anything changes; the limits below are parts of it.
    const double points = cv::countNonZero(mask);
    cv::Mat named(mask.size(), CV_32F, cv::Scalar(0)), lost(mask.size(), CV_8U, cv::Scalar(0));
    bool hasLostLeaves = false, isOnlyPot = false;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const cv::Mat thing = places[i].isAbovePot ? steeper(things[i], leafy, 1.5) : things[i], there = thing > .5;
        const double covered = coveredPart(there, mask);
        if (places[i].isAbovePot) {
            // A plant that is small beside the mask, or almost wholly in it, changes nothing.
            if (cv::countNonZero(there) < leastLeaves * points || covered > nearlyAll) continue;
            hasLostLeaves = true;
            isOnlyPot = isOnlyPot || covered < half;
        } else if (covered < half) {
            continue;
        }
        cv::max(named, thing, named);
        // Remembers where something may be added later.
        if (covered < nearlyAll) lost |= there;
    }
    if (coveredPart(mask, named > .5) < enough) return false;

    // What has no name, such as balloons, stays if it is seen clearly.
    const cv::Mat chances = cv::max(named, hasLostLeaves ? seen : steeper(seen, clearly, 4));
    const cv::Mat lab = inLab(fitted(colors, std::max(mask.cols, mask.rows)));
    // The cut may not run further than 4 points from where there is some chance.
    const cv::Mat better = tidied(cutAlongEdges(lab, chances) & grown(chances > .4, 4), chances);
    if (cv::countNonZero(better) == 0) return false;
    if (hasLostLeaves) {
        mask = better;
        return isOnlyPot;
    }
    // Only wide and large parts go; thin differences along the edge leave the old outline alone.
    cv::Mat gone = largeParts(mask & ~better, 7, .05 * points);
    // What is left far from every named thing goes only if a click finds no clear thing there
    // either.
    gone |= groundIn(largeParts(mask & ~gone & ~grown(named > .5, 4), 9, .05 * points), picture);
    // Grows only beside things that the mask had in part, not wherever the new cut is larger.
    const cv::Mat more = largeParts(better & ~mask & grown(lost, 4), 3, .04 * points);
    mask = (mask | more) & ~gone;
    return false;
}
