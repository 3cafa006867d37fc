/*
 * Finds for the patches over a hole the known patches most like them, and fills the hole from
 * these. A Level turns a picture into feature bytes, targets and allowed sources; Matches keeps
 * the chosen source and its difference for each target. The difference is a cost of place plus the
 * squared differences of the features, and it also decides how much a patch counts in paint and
 * sourcesOf. So the order matters: doubled or another start, then complete, then measure, then
 * rounds of search, paint and measure, since paint changes the features that the differences were
 * taken from.
 */
#include "platform/vision/PatchMatches.h"

#include "platform/vision/PatchSearch.h"

namespace patches {

namespace {

// What lies near the rim knows more.
cv::Mat trustIn(const cv::Mat& hole) {
    // The weight falls by a factor of 1.3 with each point of depth: 1 outside the hole, about .27
    // five points inside.
    cv::Mat depth, result;
    cv::distanceTransform(hole, depth, cv::DIST_L2, 3);
    cv::exp(depth * -std::log(1.3), result);
    return result;
}

// Points in pairs fill whole registers.
inline int differenceOfPoints(const uchar* a, const uchar* b, int count) {
    int sum = 0;
    for (int i = 0; i < count * channels; ++i) {
        const int difference = int(a[i]) - int(b[i]);
        sum += difference * difference;
    }
    return sum;
}

// Stops after the row in which the sum reaches `most`. A result below `most` is exact, any other
// just means "not better". Even the largest sum, 49 points with 5 filled channels, is about 16
// million and fits an int.
[[gnu::target_clones("avx2", "default")]] int differenceOfRows(const uchar* a, const uchar* b, std::size_t rowLength,
                                                               int most) {
    constexpr int pairs = patchSide - 1;
    int sum = 0;
    for (int y = 0; y < patchSide && sum < most; ++y) {
        sum += differenceOfPoints(a, b, pairs) + differenceOfPoints(a + pairs * channels, b + pairs * channels, 1);
        a += rowLength;
        b += rowLength;
    }
    return sum;
}

// The place is cheap to judge, so it comes first and may spare the look at the patches. What it
// costs is taken off the limit for the rest.
int difference(const Level& level, cv::Point target, cv::Point source, int most) {
    const int place = level.costOfPlace(target, source);
    return place >= most ? most : place + patchDifference(level, target, source, most - place);
}

// How good a match is in this picture: three of four are better.
double usualDifference(const Level& level, const Matches& matches) {
    std::vector<int> all;
    all.reserve(level.targets.size());
    for (const cv::Point& target : level.targets)
        all.push_back(matches.differences(target));
    // With 8 targets this is index 6, the seventh smallest difference.
    const auto place = all.begin() + std::ptrdiff_t(all.size() * 3 / 4);
    std::nth_element(all.begin(), place, all.end());
    // At least 1, as weightsOf divides by it, and perfect matches would give 0.
    return std::max(1, *place);
}

// How much each patch counts where it lies over others: what fits well, and what lies near the rim of the hole.
cv::Mat_<float> weightsOf(const Level& level, const Matches& matches) {
    const double usual = usualDifference(level, matches);
    cv::Mat_<float> weights(level.hole.size(), 0.f);
    forEach(int(level.targets.size()), [&](int i) {
        const cv::Point target = level.targets[std::size_t(i)];
        // A match with the usual difference counts exp(-.5), about .61 of a perfect one.
        weights(target) = float(std::exp(-matches.differences(target) / (2 * usual))) * level.trust.at<float>(target);
    });
    return weights;
}

// Calls with each patch over a point: where it takes that point from, and how much it counts.
template <typename Function>
void forEachSuggestion(const Matches& matches, const cv::Mat_<float>& weights, cv::Point point,
                       const Function& function) {
    const cv::Rect inside = insideOf(weights.size());
    const int left = std::max(point.x - reach, inside.x), right = std::min(point.x + reach + 1, inside.br().x);
    const int top = std::max(point.y - reach, inside.y), bottom = std::min(point.y + reach + 1, inside.br().y);
    for (int y = top; y < bottom; ++y) {
        for (int x = left; x < right; ++x) {
            // The point lies beside the middle of the source as it lies beside the middle of the
            // target. For point (10, 10), a patch around (12, 10) matched to (40, 30) suggests
            // (38, 30).
            const cv::Point offset = cv::Point(x, y) - point, source = matches.middles(y, x);
            if (source.x >= 0) function(source - offset, weights(y, x), offset);
        }
    }
}

} // namespace

// Both middles have to lie in insideOf, or the rows would reach beyond the picture.
int patchDifference(const Level& level, cv::Point target, cv::Point source, int most) {
    return differenceOfRows(level.features.ptr(target.y - reach, target.x - reach),
                            level.features.ptr(source.y - reach, source.x - reach), level.features.step, most);
}

// The way across the whole width costs a tenth of the way down the whole height.
constexpr double partAcross = .1;

Level::Level(const Known& known, double priceOfWay)
    : features(known.colors.size(), CV_8UC(channels))
    , hole(known.hole)
    , trust(trustIn(hole))
    , expected(known.expected)
    , certainty(known.certainty)
    , priceDown(float(priceOfWay / (hole.rows * hole.rows)))
    , priceAcross(float(partAcross * priceOfWay / (hole.cols * hole.cols))) {
    // The channels after the filled ones are not touched by mixChannels, but they are compared
    // too, so they have to be equal everywhere.
    features.setTo(0);
    const std::array inputs{known.colors, known.texture};
    // From and to in turn: 0 to 2 are the colours, 3 and 4 the texture, counted on through both
    // inputs.
    constexpr std::array pairs{0, 0, 1, 1, 2, 2, 3, 3, 4, 4};
    cv::mixChannels(inputs.data(), inputs.size(), &features, 1, pairs.data(), filledChannels);

    const cv::Mat patch = cv::Mat::ones(patchSide, patchSide, CV_8U);
    const cv::Rect inside = insideOf(hole.size());
    source = cv::Mat::zeros(hole.size(), CV_8U);
    if (inside.empty()) return;
    cv::Mat reached;
    // Widened by half a patch, the hole covers the middles of the patches that touch it.
    cv::dilate(hole, reached, patch);
    cv::findNonZero(reached(inside), targets);
    for (cv::Point& target : targets)
        target += inside.tl();
    // A source patch holds no point of the hole and none to be avoided, so what is borrowed is
    // known.
    cv::dilate(hole | known.avoided, reached, patch);
    cv::Mat(~reached(inside)).copyTo(source(inside));
}

Matches doubled(const Level& level, const Matches& smaller) {
    Matches matches(level.hole.size());
    for (const cv::Point& target : level.targets) {
        const cv::Point middle = smaller.middles(std::min(target.y / 2, smaller.middles.rows - 1),
                                                 std::min(target.x / 2, smaller.middles.cols - 1));
        // The odd or even part of the target is kept, so that neighbours take neighbouring points:
        // if (5, 3) had (20, 9), then (11, 6) gets (41, 18). That may be no source here, which
        // complete puts right.
        if (middle.x >= 0) matches.middles(target) = middle * 2 + cv::Point(target.x & 1, target.y & 1);
    }
    return matches;
}

void complete(const Level& level, Matches& matches) {
    std::vector<cv::Point> sources;
    cv::findNonZero(level.source, sources);
    for (const cv::Point& target : level.targets) {
        cv::Point& middle = matches.middles(target);
        if (level.isSource(middle)) continue;
        // The seed comes from the place, so the same picture gets the same start.
        Dice dice(std::uint32_t(target.y * level.hole.cols + target.x));
        middle = sources[dice.next() % sources.size()];
    }
}

void search(const Level& level, Matches& matches, int round) {
    for (const int jump : {8, 4, 2, 1}) {
        // Threads change the matches while others ask, so the neighbours are read from a copy.
        // Thus the result does not depend on which thread is first.
        const cv::Mat_<cv::Point> before = matches.middles.clone();
        forEach(int(level.targets.size()), [&](int i) {
            const cv::Point target = level.targets[std::size_t(i)];
            cv::Point& best = matches.middles(target);
            // Has to be up to date with the features, or a better source could be refused.
            int& least = matches.differences(target);
            const auto tryOut = [&](cv::Point source) {
                if (!level.isSource(source)) return;
                const int found = difference(level, target, source, least);
                if (found >= least) return;
                least = found;
                best = source;
            };
            askNeighbours(before, target, jump, tryOut);
            // Random tries come after the last jump. `best` is passed by reference, so they move
            // along with each improvement.
            if (jump == 1) lookAround(best, target, before.size(), round, tryOut);
        });
    }
}

void measure(const Level& level, Matches& matches) {
    forEach(int(level.targets.size()), [&](int i) {
        const cv::Point target = level.targets[std::size_t(i)];
        // Without a limit, so that the full difference is stored.
        matches.differences(target) = difference(level, target, matches.middles(target), INT_MAX);
    });
}

void paint(Level& level, const Matches& matches) {
    const cv::Mat_<float> weights = weightsOf(level, matches);
    const cv::Mat before = level.features.clone();
    forEach(before.rows, [&](int y) {
        for (int x = 0; x < before.cols; ++x) {
            if (!level.hole.at<uchar>(y, x)) continue;
            std::array<float, filledChannels> sums{};
            float all = 0;
            forEachSuggestion(matches, weights, {x, y}, [&](cv::Point source, float weight, cv::Point) {
                const uchar* features = before.ptr(source.y, source.x);
                for (std::size_t i = 0; i < sums.size(); ++i)
                    sums[i] += weight * features[i];
                all += weight;
            });
            // Where no patch has any weight, the point keeps what it had.
            if (all <= 0) continue;
            uchar* features = level.features.ptr(y, x);
            for (std::size_t i = 0; i < sums.size(); ++i)
                features[i] = cv::saturate_cast<uchar>(sums[i] / all);
        }
    });
}

cv::Mat_<cv::Point> sourcesOf(const Level& level, const Matches& matches) {
    const cv::Mat_<float> weights = weightsOf(level, matches);
    cv::Mat_<cv::Point> sources(level.hole.size(), cv::Point(-1, -1));
    forEach(sources.rows, [&](int y) {
        for (int x = 0; x < sources.cols; ++x) {
            if (!level.hole.at<uchar>(y, x)) continue;
            float most = -1;
            forEachSuggestion(matches, weights, {x, y}, [&](cv::Point source, float weight, cv::Point offset) {
                // Patches that have the point near their middle count more: 1.3 times there, .7
                // times at a corner. A weight of .5 two points aside gives .55 and wins over .4 in
                // the middle, which gives .52.
                weight *= 1.3f - .1f * float(std::abs(offset.x) + std::abs(offset.y));
                if (weight <= most) return;
                most = weight;
                sources(y, x) = source;
            });
        }
    });
    // Points outside the hole stay at (-1, -1).
    return sources;
}

} // namespace patches
