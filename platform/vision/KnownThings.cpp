/*
 * Lays the shrunk photo into a square, asks a network for things and translates its answer into
 * boxes in the photo. The answer is a grid with one layer of sureties per kind, then four layers
 * with the distances from a middle to the sides of its box. Peaks become candidates, which are
 * sorted before doubles are dropped.
 */
#include "platform/vision/KnownThings.h"

#include "platform/vision/FloatNetwork.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int seenSide = 512, stride = 4, kinds = 80;

// Measured by the smaller of the two, so a small box wholly within a large one gives 1.
double commonPart(const cv::Rect& one, const cv::Rect& other) {
    return (one & other).area() / double(std::max(1, std::min(one.area(), other.area())));
}

} // namespace

std::vector<KnownThing> knownThings(const cv::Mat& colors) {
    constexpr float leastSurety = .2F;
    constexpr double sameThing = .7;
    const cv::Mat small = fitted(colors, seenSide);
    cv::Mat picture(seenSide, seenSide, CV_8UC3, cv::Scalar::all(0));
    // The photo lies in the top left corner, so going back takes a factor but no offset.
    small.copyTo(picture(cv::Rect({}, small.size())));
    cv::dnn::Net network = shippedNetwork(u"known"_s, seenSide);
    network.setInput(cv::dnn::blobFromImage(picture, 1, {}, {}, true));
    cv::Mat answer = network.forward();

    constexpr int side = seenSide / stride;
    // The layers are views into `answer`, which has to stay alive and unchanged.
    const auto channel = [&](int i) { return cv::Mat(side, side, CV_32F, answer.ptr<float>(0, i)); };
    const std::array reaches{channel(kinds), channel(kinds + 1), channel(kinds + 2), channel(kinds + 3)};
    const double scale = colors.cols / double(small.cols);
    std::vector<KnownThing> found;
    for (int kind = 0; kind < kinds; ++kind) {
        const cv::Mat sureties = channel(kind);
        cv::Mat around, peaks;
        cv::dilate(sureties, around, cv::Mat::ones(3, 3, CV_8U));
        std::vector<cv::Point> middles;
        // A peak is at least as sure as its eight neighbours; equal ones all stay for now.
        cv::findNonZero((sureties >= around) & (sureties > leastSurety), middles);
        for (const cv::Point middle : middles) {
            const auto reach = [&](std::size_t i) { return double(reaches[i].at<float>(middle)); };
            // A middle at (50, 40) is (200, 160) in the square. With reaches of 20, 30, 20, 30 and
            // a scale of 2, the box runs from (360, 260) to (440, 380).
            const cv::Point2d at = middle * double(stride);
            const cv::Rect place(cv::Point((at - cv::Point2d(reach(0), reach(1))) * scale),
                                 cv::Point((at + cv::Point2d(reach(2), reach(3))) * scale));
            found.push_back({place & cv::Rect({}, colors.size()), kind, sureties.at<float>(middle)});
        }
    }
    // The surest must come first, because a thing is compared only with those already taken.
    std::ranges::sort(found, std::greater(), &KnownThing::surety);
    std::vector<KnownThing> result;
    for (const KnownThing& thing : found) {
        const bool isSeen = std::ranges::any_of(result, [&](const KnownThing& before) {
            return before.kind == thing.kind && commonPart(before.place, thing.place) > sameThing;
        });
        if (!isSeen && !thing.place.empty()) result.push_back(thing);
    }
    return result;
}
