#include "platform/vision/PatchSources.h"

#include "platform/vision/ContinuedEdges.h"
#include "platform/vision/FirstGuess.h"
#include "platform/vision/LostColors.h"
#include "platform/vision/Seams.h"
#include "platform/vision/Texture.h"

#include <limits>
#include <optional>

// The hole is filled in a small picture first, where a patch shows much at once, and then in larger and larger ones.
// In each, every patch that reaches into the hole looks for the known patch that is most like it, and each point
// becomes the mean of what the patches over it suggest; a few rounds of both, and they agree.

namespace {

using namespace patches;

cv::Mat beside(const cv::Mat& left, const cv::Mat& right) {
    cv::Mat both;
    cv::hconcat(left, right, both);
    return both;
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

enum class Help {
    none,
    // What is seen around the hole says which edges go on in it.
    edges,
    // The network says which colours to expect.
    expected,
    mirrorImage
};

double priceOf(Help help) {
    // What was made to be as expected is so, of course. Light falls from one side: a mirror image has to fit much
    // better.
    return help == Help::expected ? 1.1 : help == Help::mirrorImage ? 1.4 : 1;
}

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
                              Attempt{1, 20, 8, 1e5},
                              Attempt{2, 20, 8, 1e5},
                              Attempt{1, 4, 4, 1e5},
                              Attempt{2, 4, 4, 1e5},
                              Attempt{1, 20, 8, 1e5, Help::mirrorImage},
                              Attempt{2, 20, 8, 1e5, Help::mirrorImage},
                              Attempt{0, 20, 8, 1e5, Help::expected},
                              Attempt{1, 20, 8, 1e5, Help::expected},
                              Attempt{2, 4, 4, 1e6, Help::expected},
                              Attempt{1, 20, 8, 1e5, Help::edges},
                              Attempt{3, 4, 4, 1e6, Help::edges}};

// Goes on from what was found in a picture of half the size, or begins.
void fill(Level& level, std::optional<Matches>& matches, int rounds, int seed) {
    const bool isFirst = !matches;
    matches = isFirst ? firstGuess(level) : doubled(level, *matches);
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
    // What it was made with.
    const std::vector<Known>* sizes = nullptr;
    std::optional<Matches> matches{};
    // Without the hole.
    cv::Mat picture{};
    double strangeness = std::numeric_limits<double>::infinity();
    // How much in it nobody would expect there.
    double surprise = 0;

    double price() const {
        // A little is usual.
        constexpr double priceOfSurprise = 200;
        return strangeness * (1 + priceOfSurprise * surprise * surprise);
    }
};

// From the smallest picture up to `last`.
Result tried(const Attempt& attempt, const std::vector<Known>& sizes, std::size_t last) {
    Result result{&attempt, &sizes};
    for (std::size_t i = std::max(last + 1, sizes.size() - std::min(sizes.size(), attempt.sizesLeftOut)); i-- > last;) {
        Level level(sizes[i], attempt.priceOfWay);
        if (cv::countNonZero(level.source) == 0) return {&attempt, &sizes};
        fill(level, result.matches, result.matches ? attempt.rounds : attempt.firstRounds, int(i) * 100);
        if (i > last) continue;
        result.strangeness = strangeness(level, *result.matches);
        result.picture.create(level.hole.size(), CV_8UC3);
        constexpr std::array pairs{0, 0, 1, 1, 2, 2};
        cv::mixChannels(&level.features, 1, &result.picture, 1, pairs.data(), 3);
    }
    return result;
}

// All at the same time.
struct Way {
    Help help;
    const std::vector<Known>& sizes;
};
std::vector<Result> tried(std::initializer_list<Way> ways, std::size_t last) {
    std::vector<Result> results;
    for (const auto& [help, sizes] : ways)
        for (const Attempt& attempt : attempts)
            if (attempt.help == help && !sizes.empty()) results.push_back({&attempt, &sizes});
    forEach(int(results.size()), [&](int i) {
        Result& result = results[std::size_t(i)];
        result = tried(*result.attempt, *result.sizes, last);
    });
    return results;
}

// Borrows nothing from where `places` is set, either.
std::vector<Known> without(const cv::Mat& places, std::vector<Known> sizes) {
    for (Known& known : sizes) {
        cv::Mat all;
        cv::resize(places, all, known.hole.size(), 0, 0, cv::INTER_NEAREST);
        all |= known.avoided;
        known.avoided = all;
    }
    return sizes;
}

// Each picture with what to expect in its hole.
template <typename Expected>
std::vector<Known> guided(std::vector<Known> sizes, const Expected& by) {
    for (Known& known : sizes) {
        const auto how = known.hole.cols > by.colors.cols ? cv::INTER_LINEAR : cv::INTER_AREA;
        cv::resize(by.colors, known.expected, known.hole.size(), 0, 0, how);
        cv::resize(by.certainty, known.certainty, known.hole.size(), 0, 0, how);
    }
    return sizes;
}

// Looks at what was found in a small picture.
class Judge {
public:
    Judge(const cv::Mat& picture, const Known& known)
        : hole(known.hole)
        , edges(known.colors, hole)
        , before(inSizeOf(hole, picture))
        , lost(before, edges.colors, hole)
        , unexpected(hole & ~lost.in(edges.colors)) {}

    // How much of the edges around the hole goes on in it.
    double partSeen(const Result& result) const { return edges.partSeen(filled(result)); }

    // How much of what went seems to be back, but for a few points.
    double partReturned(const Result& result) const {
        constexpr double crumbs = .04;
        const cv::Mat gone = hole & lost.in(before), back = unexpected & lost.in(filled(result));
        return std::max(0., double(cv::countNonZero(back)) / std::max(1, cv::countNonZero(gone)) - crumbs);
    }

    std::vector<Known> withEdges(const std::vector<Known>& sizes) const { return guided(sizes, edges); }
    std::vector<Known> withoutCopies(const std::vector<Known>& sizes) const { return without(lost.in(before), sizes); }

private:
    static cv::Mat inSizeOf(const cv::Mat& hole, const cv::Mat& picture) {
        cv::Mat result;
        cv::resize(picture, result, hole.size(), 0, 0, cv::INTER_AREA);
        return result;
    }
    // Without the mirror image.
    cv::Mat filled(const Result& result) const { return result.picture.colRange(0, hole.cols); }

    const cv::Mat hole;
    const ContinuedEdges edges;
    const cv::Mat before;
    const LostColors lost;
    const cv::Mat unexpected;
};

} // namespace

cv::Mat besideMirrorImage(const cv::Mat& picture) {
    cv::Mat image;
    cv::flip(picture, image, 1);
    return beside(picture, image);
}

cv::Mat patchSources(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& avoided,
                     const ExpectedColors& expected) {
    // In a picture of that size, all attempts take no longer than one of them in the whole.
    constexpr int quick = 230;
    // Help takes time. So it comes only where nothing fits well, where what went comes back, or where edges are broken.
    constexpr double strange = 4e4, priceOfReturn = 8, mostlySeen = .9, priceOfBrokenEdges = 15;
    const std::vector<Known> sizes = sizesOf(picture, hole, avoided);
    std::size_t judged = 0;
    while (judged + 1 < sizes.size() && std::max(sizes[judged].hole.cols, sizes[judged].hole.rows) > quick)
        ++judged;

    const Judge judge(picture, sizes[judged]);
    // The best one comes first.
    std::vector<Result> results;
    const auto add = [&](std::vector<Result> more) {
        for (Result& result : more) {
            if (!result.matches) continue;
            result.surprise = expected.surprise(result.picture.colRange(0, sizes[judged].hole.cols));
            result.strangeness *= priceOf(result.attempt->help) * (1 + priceOfReturn * judge.partReturned(result));
            results.push_back(std::move(result));
        }
        std::ranges::sort(results, {}, &Result::price);
    };
    std::vector<Known> doubleSizes, otherSizes, expectedSizes, guidedSizes;
    add(tried({{Help::none, sizes}}, judged));
    if (results.empty() || results.front().price() > strange) {
        expectedSizes = guided(sizes, expected);
        doubleSizes = withMirrorImages(sizes);
        add(tried({{Help::expected, expectedSizes}, {Help::mirrorImage, doubleSizes}}, judged));
    }
    if (results.empty()) return {};
    if (judge.partReturned(results.front()) > 0) {
        otherSizes = judge.withoutCopies(sizes);
        add(tried({{Help::none, otherSizes}}, judged));
    }
    if (const double seen = judge.partSeen(results.front()); seen < mostlySeen) {
        results.resize(1);
        results.front().strangeness *= 1 + priceOfBrokenEdges * (mostlySeen - seen);
        guidedSizes = judge.withEdges(results.front().sizes == &otherSizes ? otherSizes : sizes);
        std::vector<Result> guided = tried({{Help::edges, guidedSizes}}, judged);
        std::erase_if(guided, [&](const Result& result) { return !result.matches || judge.partSeen(result) < seen; });
        add(std::move(guided));
    }

    Result& best = results.front();
    for (std::size_t i = judged; i-- > 0;) {
        Level level((*best.sizes)[i], best.attempt->priceOfWay);
        fill(level, best.matches, i == 0 ? 2 : 4, int(i) * 100);
    }
    const Known& whole = best.sizes->front();
    cv::Mat_<cv::Point> sources = sourcesOf(Level(whole, best.attempt->priceOfWay), *best.matches);
    cv::Mat unknown = hole;
    if (best.attempt->help == Help::mirrorImage) {
        // There, too, stands what goes, and its rim.
        cv::Mat image;
        cv::flip(hole, image, 1);
        cv::dilate(image, image, cv::Mat::ones(3, 3, CV_8U));
        unknown = beside(hole, image);
    }
    softenSeams(whole.colors, unknown, sources);
    return sources;
}
