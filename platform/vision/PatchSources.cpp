#include "platform/vision/PatchSources.h"

#include "platform/vision/ContinuedEdges.h"

#include <atomic>
#include <limits>
#include <optional>

// The hole is filled in a small picture first, where a patch shows much at once, and then in larger and larger ones.
// In each, every patch that reaches into the hole looks for the known patch that is most like it, and each point
// becomes the mean of what the patches over it suggest; a few rounds of both, and they agree.

namespace {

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

cv::Rect insideOf(cv::Size size) {
    return {reach, reach, std::max(0, size.width - 2 * reach), std::max(0, size.height - 2 * reach)};
}

cv::Mat beside(const cv::Mat& left, const cv::Mat& right) {
    cv::Mat both;
    cv::hconcat(left, right, both);
    return both;
}

// What is known of a picture in one size.
struct Known {
    cv::Mat colors, texture, hole, avoided;
    // Which colours the edges around the hole lead to, and where that is more than a guess. Nothing if nobody asks.
    cv::Mat expected{}, certainty{};
};

// What lies near the rim knows more.
cv::Mat trustIn(const cv::Mat& hole) {
    cv::Mat depth, result;
    cv::distanceTransform(hole, depth, cv::DIST_L2, 3);
    cv::exp(depth * -std::log(1.3), result);
    return result;
}

struct Level {
    Level(const Known& known, double priceOfWay)
        : features(known.colors.size(), CV_8UC(channels))
        , hole(known.hole)
        , trust(trustIn(hole))
        , expected(known.expected)
        , certainty(known.certainty)
        , priceOfWay(priceOfWay) {
        features.setTo(0);
        const std::array inputs{known.colors, known.texture};
        constexpr std::array pairs{0, 0, 1, 1, 2, 2, 3, 3, 4, 4};
        cv::mixChannels(inputs.data(), inputs.size(), &features, 1, pairs.data(), filledChannels);

        const cv::Mat patch = cv::Mat::ones(patchSide, patchSide, CV_8U);
        const cv::Rect inside = insideOf(hole.size());
        source = cv::Mat::zeros(hole.size(), CV_8U);
        if (inside.empty()) return;
        cv::Mat reached;
        cv::dilate(hole, reached, patch);
        cv::findNonZero(reached(inside), targets);
        for (cv::Point& target : targets)
            target += inside.tl();
        cv::dilate(hole | known.avoided, reached, patch);
        cv::Mat(~reached(inside)).copyTo(source(inside));
    }

    // Out of bounds is no source either.
    bool isSource(cv::Point point) const {
        return cv::Rect({}, source.size()).contains(point) && source.at<uchar>(point);
    }

    // The layers of a landscape or a room lie level: what comes from another height has to fit better. So has what
    // breaks an edge.
    int costOfPlace(cv::Point from, cv::Point to) const {
        constexpr double partAcross = .1;
        const double across = double(from.x - to.x) / hole.cols, down = double(from.y - to.y) / hole.rows;
        const double way = priceOfWay * (down * down + partAcross * across * across);
        if (expected.empty() || certainty.at<float>(from) < .01f) return int(way);
        constexpr double priceOfEdge = 30;
        const cv::Vec3i change = cv::Vec3i(expected.at<cv::Vec3b>(from)) - cv::Vec3i(expected.at<cv::Vec3b>(to));
        return int(way + priceOfEdge * certainty.at<float>(from) * change.dot(change));
    }

    cv::Mat features, hole, trust, expected, certainty;
    double priceOfWay;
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

[[gnu::target_clones("avx2", "default")]] int patchDifference(const uchar* a, const uchar* b, std::size_t rowLength,
                                                              int most) {
    int sum = 0;
    for (int y = 0; y < patchSide && sum < most; ++y) {
        int row = 0;
        for (int i = 0; i < patchSide * channels; ++i) {
            const int difference = int(a[i]) - int(b[i]);
            row += difference * difference;
        }
        sum += row;
        a += rowLength;
        b += rowLength;
    }
    return sum;
}

int patchDifference(const Level& level, cv::Point target, cv::Point source, int most) {
    return patchDifference(level.features.ptr(target.y - reach, target.x - reach),
                           level.features.ptr(source.y - reach, source.x - reach), level.features.step, most);
}

int difference(const Level& level, cv::Point target, cv::Point source, int most) {
    const int place = level.costOfPlace(target, source);
    return place >= most ? most : place + patchDifference(level, target, source, most - place);
}

// Asks the neighbours for theirs, near ones and far ones, and then looks around at random.
void search(const Level& level, Matches& matches, int round) {
    for (const int jump : {8, 4, 2, 1}) {
        const cv::Mat_<cv::Point> before = matches.middles.clone();
        forEach(int(level.targets.size()), [&](int i) {
            const cv::Point target = level.targets[std::size_t(i)];
            cv::Point& best = matches.middles(target);
            int& least = matches.differences(target);
            const auto tryOut = [&](cv::Point source) {
                if (!level.isSource(source)) return;
                const int found = difference(level, target, source, least);
                if (found >= least) return;
                least = found;
                best = source;
            };
            for (const cv::Point& side : neighbours) {
                const cv::Point other = target + side * jump;
                if (!cv::Rect({}, before.size()).contains(other)) continue;
                if (const cv::Point middle = before(other); middle.x >= 0) tryOut(middle - side * jump);
            }
            if (jump > 1) return;
            Dice dice(std::uint32_t(target.y * before.cols + target.x) + std::uint32_t(round) * 40503u);
            for (int distance = std::max(before.cols, before.rows); distance >= 1; distance /= 2)
                tryOut(best + cv::Point(dice.upTo(distance), dice.upTo(distance)));
        });
    }
}

void measure(const Level& level, Matches& matches) {
    forEach(int(level.targets.size()), [&](int i) {
        const cv::Point target = level.targets[std::size_t(i)];
        matches.differences(target) = difference(level, target, matches.middles(target), INT_MAX);
    });
}

// How good a match is in this picture: three of four are better.
double usualDifference(const Level& level, const Matches& matches) {
    std::vector<int> all;
    all.reserve(level.targets.size());
    for (const cv::Point& target : level.targets)
        all.push_back(matches.differences(target));
    const auto place = all.begin() + std::ptrdiff_t(all.size() * 3 / 4);
    std::nth_element(all.begin(), place, all.end());
    return std::max(1, *place);
}

// How much each patch counts where it lies over others: what fits well, and what lies near the rim of the hole.
cv::Mat_<float> weightsOf(const Level& level, const Matches& matches) {
    const double usual = usualDifference(level, matches);
    cv::Mat_<float> weights(level.hole.size(), 0.f);
    forEach(int(level.targets.size()), [&](int i) {
        const cv::Point target = level.targets[std::size_t(i)];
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
            const cv::Point offset = cv::Point(x, y) - point, source = matches.middles(y, x);
            if (source.x >= 0) function(source - offset, weights(y, x), offset);
        }
    }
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
            if (all <= 0) continue;
            uchar* features = level.features.ptr(y, x);
            for (std::size_t i = 0; i < sums.size(); ++i)
                features[i] = cv::saturate_cast<uchar>(sums[i] / all);
        }
    });
}

[[gnu::target_clones("avx2", "default")]] int maskedDifference(const uchar* value, const uchar* mask,
                                                               const uchar* other, std::size_t rowLength) {
    constexpr int length = patchSide * channels;
    int sum = 0;
    for (int y = 0; y < patchSide; ++y, value += length, mask += length, other += rowLength) {
        for (int i = 0; i < length; ++i) {
            const int step = int(value[i]) - int(uchar(other[i] & mask[i]));
            sum += step * step;
        }
    }
    return sum;
}

// What is known of a patch.
class KnownPart {
public:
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

    int difference(const cv::Mat& features, cv::Point source) const {
        return maskedDifference(values.data(), masks.data(), features.ptr(source.y - reach, source.x - reach),
                                features.step);
    }

private:
    std::array<uchar, patchSide * patchSide * channels> values{}, masks{};
};

// The first guess, in the smallest picture: patch after patch, every source tried. Lines that run into the hole go on
// first, so that nothing else takes their place.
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
                if (unknown.at<uchar>(y, x - 1) || unknown.at<uchar>(y, x + 1) || unknown.at<uchar>(y - 1, x) ||
                    unknown.at<uchar>(y + 1, x))
                    continue;
                const double across = gray.at<float>(y, x + 1) - gray.at<float>(y, x - 1),
                             down = gray.at<float>(y + 1, x) - gray.at<float>(y - 1, x);
                const double strength = across * across + down * down;
                if (strength <= strongest) continue;
                strongest = strength;
                line = {-down, across};
            }
        }
        const double length = std::max(1e-6, std::sqrt(way.dot(way)));
        constexpr double anyway = 4;
        return known * (std::abs(line.dot(way)) / length + anyway);
    }

    cv::Point mostUrgent() const {
        cv::Mat inner, gray;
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
            const int cost = level.costOfPlace(middle, other) + known.difference(level.features, other);
            if (cost >= least) return;
            least = cost;
            source = other;
        };
        // In a larger picture a part of them shows where to look.
        const auto step = std::max(1, int(std::sqrt(double(sources.size()) / mostSources)));
        for (const cv::Point& other : sources)
            if (other.x % step == 0 && other.y % step == 0) tryOut(other);
        for (const cv::Point around = source; const int y : {-2, -1, 0, 1, 2}) {
            for (const int x : {-2, -1, 0, 1, 2})
                if (step > 1 && level.isSource(around + cv::Point(x, y))) tryOut(around + cv::Point(x, y));
        }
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

// What was found in a picture of half the size.
Matches doubled(const Level& level, const Matches& smaller) {
    Matches matches(level.hole.size());
    for (const cv::Point& target : level.targets) {
        const cv::Point middle = smaller.middles(std::min(target.y / 2, smaller.middles.rows - 1),
                                                 std::min(target.x / 2, smaller.middles.cols - 1));
        if (middle.x >= 0) matches.middles(target) = middle * 2 + cv::Point(target.x & 1, target.y & 1);
    }
    return matches;
}

// Who leads nowhere gets another start.
void complete(const Level& level, Matches& matches) {
    std::vector<cv::Point> sources;
    cv::findNonZero(level.source, sources);
    for (const cv::Point& target : level.targets) {
        cv::Point& middle = matches.middles(target);
        if (level.isSource(middle)) continue;
        Dice dice(std::uint32_t(target.y * level.hole.cols + target.x));
        middle = sources[dice.next() % sources.size()];
    }
}

// How much the picture changes around each point, across and down, without what is in the hole.
cv::Mat textureOf(const cv::Mat& picture, const cv::Mat& hole) {
    constexpr int surroundings = 17;
    cv::Mat gray, unknown, known, share;
    cv::cvtColor(picture, gray, cv::COLOR_BGR2GRAY);
    cv::dilate(hole, unknown, cv::Mat::ones(3, 3, CV_8U));
    cv::Mat(~unknown).convertTo(known, CV_32F, 1 / 255.);
    cv::blur(known, share, {surroundings, surroundings});
    share += 1e-3f;
    std::array<cv::Mat, 2> changes;
    for (const int down : {0, 1}) {
        cv::Mat change;
        cv::Sobel(gray, change, CV_32F, 1 - down, down);
        cv::blur(cv::abs(change).mul(known) / 2, change, {surroundings, surroundings});
        cv::Mat(change / share).convertTo(changes[std::size_t(down)], CV_8U);
    }
    cv::Mat texture;
    cv::merge(changes.data(), changes.size(), texture);
    return texture;
}

// Half the size, made of known points only: what is in the hole does not run out of it.
Known half(const Known& whole) {
    const cv::Size size((whole.hole.cols + 1) / 2, (whole.hole.rows + 1) / 2);
    Known small;
    cv::Mat known, share;
    cv::Mat(~whole.hole).convertTo(known, CV_32F, 1 / 255.);
    cv::resize(known, share, size, 0, 0, cv::INTER_AREA);
    small.hole = share < .5f;
    share = cv::max(share, 1e-3f);
    const auto reduced = [&](const cv::Mat& values) {
        const auto repeated = [&](const cv::Mat& one) {
            cv::Mat all;
            cv::merge(std::vector(std::size_t(values.channels()), one), all);
            return all;
        };
        cv::Mat numbers, result;
        values.convertTo(numbers, CV_32F);
        cv::resize(numbers.mul(repeated(known)), numbers, size, 0, 0, cv::INTER_AREA);
        cv::Mat(numbers / repeated(share)).convertTo(result, CV_8U);
        return result;
    };
    small.colors = reduced(whole.colors);
    small.texture = reduced(whole.texture);
    cv::resize(whole.avoided, small.avoided, size, 0, 0, cv::INTER_AREA);
    small.avoided = small.avoided > 0;
    return small;
}

std::vector<Known> sizesOf(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& avoided) {
    constexpr double shallow = 5;
    constexpr int smallest = 48;
    std::vector<Known> sizes{{picture, textureOf(picture, hole), hole, avoided}};
    while (true) {
        cv::Mat depth;
        cv::distanceTransform(sizes.back().hole, depth, cv::DIST_L2, 3);
        double deepest = 0;
        cv::minMaxLoc(depth, nullptr, &deepest);
        if (deepest <= shallow || std::min(depth.cols, depth.rows) < smallest) return sizes;
        sizes.push_back(half(sizes.back()));
    }
}

// With the mirror image of each, to borrow from that, too: half a cup, a lamp or a face shows how the other half goes
// on. Nothing when the hole comes so near to it that patches would reach over.
std::vector<Known> withMirrorImages(const std::vector<Known>& sizes) {
    std::vector<Known> all;
    for (const Known& known : sizes) {
        const cv::Mat nearest = known.hole.colRange(std::max(0, known.hole.cols - patchSide), known.hole.cols);
        if (cv::countNonZero(nearest) > 0) return {};
        const cv::Mat nothing = cv::Mat::zeros(known.hole.size(), CV_8U);
        all.push_back({besideMirrorImage(known.colors), besideMirrorImage(known.texture), beside(known.hole, nothing),
                       besideMirrorImage(known.avoided | known.hole)});
    }
    return all;
}

// Of all patches over a point, the one that counts most says where it comes from.
cv::Mat_<cv::Point> sourcesOf(const Level& level, const Matches& matches) {
    const cv::Mat_<float> weights = weightsOf(level, matches);
    cv::Mat_<cv::Point> sources(level.hole.size(), cv::Point(-1, -1));
    forEach(sources.rows, [&](int y) {
        for (int x = 0; x < sources.cols; ++x) {
            if (!level.hole.at<uchar>(y, x)) continue;
            float most = -1;
            forEachSuggestion(matches, weights, {x, y}, [&](cv::Point source, float weight, cv::Point offset) {
                weight *= 1.3f - .1f * float(std::abs(offset.x) + std::abs(offset.y));
                if (weight <= most) return;
                most = weight;
                sources(y, x) = source;
            });
        }
    });
    return sources;
}

// Neighbours that come from different places leave a seam. A point goes along with a neighbour where that makes the
// seams fainter.
class Seams {
public:
    Seams(const cv::Mat& picture, const cv::Mat& hole, cv::Mat_<cv::Point>& sources)
        : picture(picture)
        , hole(hole)
        , sources(sources) {}

    void soften() {
        constexpr int mostRounds = 12, settled = 20;
        for (int round = 0; round < mostRounds; ++round) {
            int changes = 0;
            for (const int odd : {0, 1})
                changes += softenHalf(odd);
            if (changes < settled) return;
        }
    }

private:
    bool isKnown(cv::Point point) const { return cv::Rect({}, hole.size()).contains(point) && !hole.at<uchar>(point); }

    int step(cv::Point a, cv::Point b) const {
        const cv::Vec3i change = cv::Vec3i(picture.at<cv::Vec3b>(a)) - cv::Vec3i(picture.at<cv::Vec3b>(b));
        return change.dot(change);
    }

    // Of all seams around a point that comes from there.
    int strength(cv::Point point, cv::Point source) const {
        constexpr int anySeam = 30, toNowhere = 400;
        if (!isKnown(source)) return INT_MAX;
        int sum = 0;
        for (const cv::Point& side : neighbours) {
            const cv::Point next = point + side, continued = source + side;
            if (!cv::Rect({}, hole.size()).contains(next)) continue;
            if (!isKnown(continued)) {
                sum += toNowhere;
            } else if (!hole.at<uchar>(next)) {
                sum += step(continued, next);
            } else if (const cv::Point other = sources(next); other != continued && isKnown(other)) {
                sum += anySeam + step(continued, other);
                if (isKnown(other - side)) sum += step(other - side, source);
            }
        }
        return sum;
    }

    // Every other point, like the black squares of a chessboard: they don't see each other.
    int softenHalf(int odd) {
        std::atomic<int> changes = 0;
        forEach(hole.rows, [&](int y) {
            for (int x = (y + odd) & 1; x < hole.cols; x += 2) {
                const cv::Point point(x, y);
                if (!hole.at<uchar>(point)) continue;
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

enum class Help {
    none,
    // What is seen around the hole says which edges go on in it.
    edges,
    mirrorImage
};

// One way to go about it. None suits all photos: many rounds fill areas best, few of them keep thin lines.
struct Attempt {
    // How many of the smallest pictures are left out.
    std::size_t sizesLeftOut;
    int firstRounds;
    int rounds;
    double priceOfWay;
    Help help = Help::none;
};
constexpr std::array attempts{Attempt{0, 20, 8, 1e5},
                              Attempt{0, 20, 8, 1e6},
                              Attempt{1, 20, 8, 1e5},
                              Attempt{2, 20, 8, 1e5},
                              Attempt{1, 4, 4, 1e5},
                              Attempt{2, 4, 4, 1e5},
                              Attempt{2, 4, 4, 1e6},
                              Attempt{3, 4, 4, 1e6},
                              Attempt{1, 20, 8, 1e5, Help::mirrorImage},
                              Attempt{2, 20, 8, 1e5, Help::mirrorImage},
                              Attempt{1, 20, 8, 1e5, Help::edges},
                              Attempt{3, 4, 4, 1e6, Help::edges}};

// Goes on from what was found in a picture of half the size, or begins.
void fill(Level& level, std::optional<Matches>& matches, int rounds, int seed) {
    const bool isFirst = !matches;
    matches = isFirst ? FirstGuess(level).made() : doubled(level, *matches);
    complete(level, *matches);
    measure(level, *matches);
    if (!isFirst) paint(level, *matches);
    for (int round = 0; round < rounds; ++round) {
        search(level, *matches, seed + round);
        paint(level, *matches);
        measure(level, *matches);
    }
}

// How much in the hole looks like nothing else in the picture. A line that ends in the middle of nowhere counts more
// than a few tones that are a little off.
double strangeness(const Level& level, const Matches& matches) {
    double sum = 0;
    for (const cv::Point& target : level.targets) {
        const double difference = patchDifference(level, target, matches.middles(target), INT_MAX);
        sum += difference * difference;
    }
    return std::sqrt(sum / double(std::max<std::size_t>(1, level.targets.size())));
}

struct Result {
    const Attempt* attempt = nullptr;
    std::optional<Matches> matches{};
    // Without the hole.
    cv::Mat picture{};
    double strangeness = std::numeric_limits<double>::infinity();
};

// From the smallest picture up to `last`.
Result tried(const Attempt& attempt, const std::vector<Known>& sizes, std::size_t last) {
    Result result{&attempt};
    for (std::size_t i = std::max(last + 1, sizes.size() - std::min(sizes.size(), attempt.sizesLeftOut)); i-- > last;) {
        Level level(sizes[i], attempt.priceOfWay);
        if (cv::countNonZero(level.source) == 0) return {&attempt};
        fill(level, result.matches, result.matches ? attempt.rounds : attempt.firstRounds, int(i) * 100);
        if (i > last) continue;
        result.strangeness = strangeness(level, *result.matches);
        result.picture.create(level.hole.size(), CV_8UC3);
        constexpr std::array pairs{0, 0, 1, 1, 2, 2};
        cv::mixChannels(&level.features, 1, &result.picture, 1, pairs.data(), 3);
    }
    return result;
}

std::vector<Result> tried(Help help, const std::vector<Known>& sizes, std::size_t last) {
    std::vector<Result> results;
    for (const Attempt& attempt : attempts)
        if (attempt.help == help && !sizes.empty()) results.push_back({&attempt});
    forEach(int(results.size()), [&](int i) {
        Result& result = results[std::size_t(i)];
        result = tried(*result.attempt, sizes, last);
    });
    return results;
}

// Each picture with what its edges lead to.
std::vector<Known> withEdges(std::vector<Known> sizes, const ContinuedEdges& edges) {
    for (Known& known : sizes) {
        const auto how = known.hole.cols > edges.colors.cols ? cv::INTER_LINEAR : cv::INTER_AREA;
        cv::resize(edges.colors, known.expected, known.hole.size(), 0, 0, how);
        cv::resize(edges.certainty, known.certainty, known.hole.size(), 0, 0, how);
    }
    return sizes;
}

} // namespace

cv::Mat besideMirrorImage(const cv::Mat& picture) {
    cv::Mat image;
    cv::flip(picture, image, 1);
    return beside(picture, image);
}

cv::Mat patchSources(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& avoided) {
    // In a picture of that size, all attempts take no longer than one of them in the whole.
    constexpr int quick = 230;
    // Light falls from one side: a mirror image has to fit much better.
    constexpr double mirrorImagePrice = 1.4;
    // Help takes time. So it comes only where nothing fits well, or where edges are broken.
    constexpr double strange = 4e4, mostlySeen = .9, priceOfBrokenEdges = 15;
    const std::vector<Known> sizes = sizesOf(picture, hole, avoided);
    std::vector<Known> doubleSizes, guidedSizes;
    std::size_t judged = 0;
    while (judged + 1 < sizes.size() && std::max(sizes[judged].hole.cols, sizes[judged].hole.rows) > quick)
        ++judged;

    Result best;
    const auto choose = [&best](Result& result) {
        if (result.strangeness < best.strangeness) best = std::move(result);
    };
    std::ranges::for_each(tried(Help::none, sizes, judged), choose);
    if (best.strangeness > strange) {
        doubleSizes = withMirrorImages(sizes);
        for (Result& result : tried(Help::mirrorImage, doubleSizes, judged)) {
            result.strangeness *= mirrorImagePrice;
            choose(result);
        }
    }
    if (!best.matches) return {};

    const ContinuedEdges edges(sizes[judged].colors, sizes[judged].hole);
    const auto partSeen = [&](const Result& result) {
        return edges.partSeen(result.picture.colRange(0, sizes[judged].hole.cols));
    };
    if (const double seen = partSeen(best); seen < mostlySeen) {
        best.strangeness *= 1 + priceOfBrokenEdges * (mostlySeen - seen);
        guidedSizes = withEdges(sizes, edges);
        for (Result& result : tried(Help::edges, guidedSizes, judged))
            if (result.matches && partSeen(result) >= seen) choose(result);
    }

    const Attempt& attempt = *best.attempt;
    const std::vector<Known>& chosen = attempt.help == Help::mirrorImage ? doubleSizes
                                       : attempt.help == Help::edges     ? guidedSizes
                                                                         : sizes;
    for (std::size_t i = judged; i-- > 0;) {
        Level level(chosen[i], attempt.priceOfWay);
        fill(level, best.matches, i == 0 ? 2 : 4, int(i) * 100);
    }
    const Known& whole = chosen.front();
    cv::Mat_<cv::Point> sources = sourcesOf(Level(whole, attempt.priceOfWay), *best.matches);
    cv::Mat unknown = hole;
    if (attempt.help == Help::mirrorImage) {
        // There, too, stands what goes, and its rim.
        cv::Mat image;
        cv::flip(hole, image, 1);
        cv::dilate(image, image, cv::Mat::ones(3, 3, CV_8U));
        unknown = beside(hole, image);
    }
    Seams(whole.colors, unknown, sources).soften();
    return sources;
}
