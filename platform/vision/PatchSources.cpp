#include "platform/vision/PatchSources.h"

#include "platform/vision/ContinuedEdges.h"
#include "platform/vision/FillJudge.h"
#include "platform/vision/FirstGuess.h"
#include "platform/vision/JoinedPatches.h"
#include "platform/vision/LostColors.h"
#include "platform/vision/MovedParts.h"
#include "platform/vision/Seams.h"
#include "platform/vision/Texture.h"

#include <limits>
#include <optional>

// The hole is filled in a small picture first, where a patch shows much at once, and then in larger and larger ones.
// In each, every patch that reaches into the hole looks for the known patch that is most like it, and each point
// becomes the mean of what the patches over it suggest; a few rounds of both, and they agree.

namespace {

using namespace patches;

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

enum class Help {
    none,
    // It is known which colours to expect.
    expected,
    // The same, and what comes there are whole parts of the picture.
    parts
};

// One way to go about it. None suits all photos: many rounds fill areas best, few of them keep thin lines.
struct Attempt {
    // How many of the smallest pictures are left out.
    std::size_t sizesLeftOut;
    int firstRounds;
    int rounds;
    double priceOfWay;
    Help help = Help::none;
    // How much whole parts have to be as expected.
    float trust = 0;

    bool operator==(const Attempt&) const = default;
};
// Begins in the picture in which results are compared.
constexpr std::size_t all = 100;
constexpr std::array attempts{Attempt{0, 20, 8, 1e5},
                              Attempt{1, 20, 8, 1e5},
                              Attempt{2, 20, 8, 1e5},
                              Attempt{1, 4, 4, 1e5},
                              Attempt{2, 4, 4, 1e5},
                              Attempt{0, 20, 8, 1e5, Help::expected},
                              Attempt{1, 20, 8, 1e5, Help::expected},
                              Attempt{2, 4, 4, 1e6, Help::expected},
                              Attempt{all, 4, 4, 1e5, Help::parts, .3f},
                              Attempt{all, 4, 4, 1e5, Help::parts, 1}};

// Goes on from what was found in a picture of half the size, or begins.
void fill(Level& level, std::optional<Matches>& matches, const Attempt& attempt, int rounds, int seed) {
    const bool isFirst = !matches;
    matches = !isFirst                      ? doubled(level, *matches)
              : attempt.help == Help::parts ? movedParts(level, attempt.trust)
                                            : firstGuess(level);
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
    Attempt attempt;
    // What it was made with.
    const std::vector<Known>* sizes = nullptr;
    std::optional<Matches> matches{};
    // Without the hole.
    cv::Mat picture{};
    double strangeness = std::numeric_limits<double>::infinity();
    // How far it is from what is expected there.
    double distance = 0;
    // How much of the edges around the hole ends at it.
    double brokenEdges = 0;
    // How far colours leap where its parts meet.
    double leaps = 0;

    double price() const {
        // With these, the choice came nearest to what had been there, in photos where that was known.
        constexpr double priceOfDistance = 18, priceOfBrokenEdges = 9;
        return strangeness * std::exp(priceOfDistance * distance + priceOfBrokenEdges * brokenEdges);
    }
};

cv::Mat_<cv::Point> sourcesIn(const Known& known, const Attempt& attempt, const Matches& matches) {
    cv::Mat_<cv::Point> sources = sourcesOf(Level(known, attempt.priceOfWay), matches);
    softenSeams(known.colors, known.hole, sources);
    return sources;
}

// From the smallest picture up to `last`.
Result tried(const Attempt& attempt, const std::vector<Known>& sizes, std::size_t last,
             const ExpectedColors& expected) {
    Result result{attempt, &sizes};
    for (std::size_t i = sizes.size() - attempt.sizesLeftOut; i-- > last;) {
        Level level(sizes[i], attempt.priceOfWay);
        if (cv::countNonZero(level.source) == 0) return {attempt, &sizes};
        fill(level, result.matches, attempt, result.matches ? attempt.rounds : attempt.firstRounds, int(i) * 100);
        if (i == last) result.strangeness = strangeness(level, *result.matches);
    }
    // As it would be seen: the mean of what the patches suggest is always soft.
    const Known& known = sizes[last];
    const cv::Mat_<cv::Point> sources = sourcesIn(known, attempt, *result.matches);
    result.picture = joinedPatches(known.colors, known.hole, sources, expected);
    result.leaps = leapsAtSeams(known.colors, known.hole, sources);
    return result;
}

// All at the same time.
struct Way {
    Help help;
    const std::vector<Known>& sizes;
};
std::vector<Result> tried(std::initializer_list<Way> ways, std::size_t last, const ExpectedColors& expected) {
    std::vector<Result> results;
    for (const auto& [help, sizes] : ways) {
        for (Attempt attempt : attempts) {
            if (attempt.help != help || sizes.empty()) continue;
            // A small hole has few sizes. Then some attempts are the same.
            attempt.sizesLeftOut = std::min(attempt.sizesLeftOut, sizes.size() - last - 1);
            const auto isSame = [&](const Result& other) { return other.sizes == &sizes && other.attempt == attempt; };
            if (std::ranges::none_of(results, isSame)) results.push_back({attempt, &sizes});
        }
    }
    forEach(int(results.size()), [&](int i) {
        Result& result = results[std::size_t(i)];
        result = tried(result.attempt, *result.sizes, last, expected);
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
std::vector<Known> guided(std::vector<Known> sizes, const cv::Mat& colors, const cv::Mat& certainty) {
    for (Known& known : sizes) {
        const auto how = known.hole.cols > colors.cols ? cv::INTER_LINEAR : cv::INTER_AREA;
        cv::resize(colors, known.expected, known.hole.size(), 0, 0, how);
        cv::resize(certainty, known.certainty, known.hole.size(), 0, 0, how);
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

    // How much of the edges around the hole ends at it, but for a few.
    double brokenEdges(const cv::Mat& filled) const {
        constexpr double usual = .1;
        return std::max(0., 1 - usual - edges.partSeen(filled));
    }

    // How much of what went seems to be back, but for a few points.
    double partReturned(const cv::Mat& filled) const {
        constexpr double crumbs = .04;
        const cv::Mat gone = hole & lost.in(before), back = unexpected & lost.in(filled);
        return std::max(0., double(cv::countNonZero(back)) / std::max(1, cv::countNonZero(gone)) - crumbs);
    }

    // Each picture with the plain colours between the edges that go on in its hole.
    std::vector<Known> alongEdges(const std::vector<Known>& sizes) const {
        cv::Mat certainty;
        hole.convertTo(certainty, CV_32F, 1 / 255.);
        return guided(sizes, edges.colors, certainty);
    }

    std::vector<Known> withoutCopies(const std::vector<Known>& sizes) const { return without(lost.in(before), sizes); }

private:
    static cv::Mat inSizeOf(const cv::Mat& hole, const cv::Mat& picture) {
        cv::Mat result;
        cv::resize(picture, result, hole.size(), 0, 0, cv::INTER_AREA);
        return result;
    }

    const cv::Mat hole;
    const ContinuedEdges edges;
    const cv::Mat before;
    const LostColors lost;
    const cv::Mat unexpected;
};

// The network sees more than a price can tell, but not all: where a fence goes on without a flaw, it may still like
// something else, such as a heap of rags that has the right colours. The first one has the lowest price.
Result& bestOf(std::vector<Result>& results, const FillJudge& judge) {
    constexpr double partOfPrice = .6, partOfLeaps = 6, faintLeap = .5, muchStranger = 3;
    const double most = muchStranger * results.front().strangeness;
    std::erase_if(results, [most](const Result& result) { return result.strangeness > most; });
    std::vector<cv::Mat> pictures;
    for (const Result& result : results)
        pictures.push_back(result.picture);
    std::vector<double> flaws = judge.flaws(pictures);
    for (std::size_t i = 0; i < flaws.size(); ++i)
        flaws[i] += partOfPrice * std::log(results[i].price()) + partOfLeaps * std::log(results[i].leaps + faintLeap);
    return results[std::size_t(std::ranges::min_element(flaws) - flaws.begin())];
}

} // namespace

cv::Mat patchSources(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& avoided,
                     const ExpectedColors& expected, Around around) {
    // In a picture of that size, all attempts take no longer than one of them in the whole.
    constexpr int quick = 230;
    // Help takes time. So it comes only where nothing fits well, or where what went comes back.
    constexpr double strange = 4e4, priceOfReturn = 2;
    const std::vector<Known> sizes = sizesOf(picture, hole, avoided);
    std::size_t judged = 0;
    while (judged + 1 < sizes.size() && std::max(sizes[judged].hole.cols, sizes[judged].hole.rows) > quick)
        ++judged;

    const Judge judge(picture, sizes[judged]);
    const auto partReturned = [&](const Result& result) {
        return around == Around::sameThing ? 0 : judge.partReturned(result.picture);
    };
    // The best one comes first.
    std::vector<Result> results;
    const auto add = [&](std::vector<Result> more) {
        for (Result& result : more) {
            if (!result.matches) continue;
            result.strangeness *= 1 + priceOfReturn * partReturned(result);
            result.distance = expected.distance(result.picture);
            result.brokenEdges = judge.brokenEdges(result.picture);
            results.push_back(std::move(result));
        }
        std::ranges::sort(results, {}, &Result::price);
    };
    const auto hasCopies = [&] { return !results.empty() && partReturned(results.front()) > 0; };
    std::vector<Known> expectedSizes, edgeSizes, otherSizes, otherEdgeSizes;
    add(tried({{Help::none, sizes}}, judged, expected));
    if (hasCopies()) otherSizes = judge.withoutCopies(sizes);
    if (results.empty() || results.front().price() > strange) {
        expectedSizes = guided(otherSizes.empty() ? sizes : otherSizes, expected.colors, expected.certainty);
        edgeSizes = judge.alongEdges(sizes);
        if (!otherSizes.empty()) otherEdgeSizes = judge.alongEdges(otherSizes);
    }
    add(tried({{Help::expected, expectedSizes},
               {Help::parts, expectedSizes},
               {Help::expected, edgeSizes},
               {Help::expected, otherEdgeSizes},
               {Help::none, otherSizes}},
              judged, expected));
    if (results.empty()) return {};
    if (otherSizes.empty() && hasCopies()) {
        otherSizes = judge.withoutCopies(sizes);
        add(tried({{Help::none, otherSizes}}, judged, expected));
    }

    Result& best = bestOf(results, FillJudge(sizes[judged].hole, expected));
    for (std::size_t i = judged; i-- > 0;) {
        Level level((*best.sizes)[i], best.attempt.priceOfWay);
        fill(level, best.matches, best.attempt, i == 0 ? 2 : 4, int(i) * 100);
    }
    return sourcesIn(best.sizes->front(), best.attempt, *best.matches);
}

std::vector<cv::Mat> allFills(const cv::Mat& picture, const cv::Mat& hole, const ExpectedColors& expected) {
    const std::vector<Known> sizes = sizesOf(picture, hole, cv::Mat::zeros(hole.size(), CV_8U));
    const std::vector<Known> expectedSizes = guided(sizes, expected.colors, expected.certainty),
                             edgeSizes = Judge(picture, sizes.front()).alongEdges(sizes);
    std::vector<cv::Mat> fills;
    for (const Result& result : tried({{Help::none, sizes},
                                       {Help::expected, expectedSizes},
                                       {Help::parts, expectedSizes},
                                       {Help::expected, edgeSizes}},
                                      0, expected))
        if (result.matches) fills.push_back(result.picture);
    return fills;
}
