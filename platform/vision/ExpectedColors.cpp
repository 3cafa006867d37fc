/*
 * Asks a network once, in the constructor, what belongs in a hole, and keeps the answer at 64
 * points a side together with its spread over squares of 1, 4 and 16 points. Everything later is
 * only a comparison with that: a filled picture of any size is shrunk to the same 64 points, then
 * measured or corrected.
 */
#include "platform/vision/ExpectedColors.h"

#include "platform/vision/FloatNetwork.h"

using namespace Qt::StringLiterals;

namespace {

// The network answers with half as many points a side as it sees.
constexpr int seenSide = 128, answerSide = seenSide / 2;
// No photo is as plain as that.
constexpr double leastSpread = .01, leastContrast = .04;

cv::Mat inSquares(const cv::Mat& values, int side) {
    cv::Mat means;
    cv::resize(values, means, {answerSide / side, answerSide / side}, 0, 0, cv::INTER_AREA);
    return means;
}

cv::Mat threeTimes(const cv::Mat& channel) {
    cv::Mat all;
    cv::merge(std::vector(3, channel), all);
    return all;
}

cv::Mat meanOfChannels(const cv::Mat& values) {
    cv::Mat mean;
    cv::transform(values, mean, cv::Matx13f(1, 1, 1) * (1 / 3.f));
    return mean;
}

cv::Mat asFloats(const cv::Mat& picture) {
    cv::Mat colors;
    cv::resize(picture, colors, {answerSide, answerSide}, 0, 0, cv::INTER_AREA);
    colors.convertTo(colors, CV_32F, 1 / 255.);
    return colors;
}

cv::Mat mirrored(const cv::Mat& picture) {
    cv::Mat image;
    cv::flip(picture, image, 1);
    return image;
}

cv::Mat look(cv::dnn::Net network, const cv::Mat& seen) {
    network.setInput(cv::dnn::blobFromImage(seen));
    cv::Mat answer = network.forward(), values;
    std::vector<cv::Mat> channels;
    for (int i = 0; i < answer.size[1]; ++i)
        channels.emplace_back(answerSide, answerSide, CV_32F, answer.ptr<float>(0, i));
    // The channels only point into the answer of the network. Merging copies them, so the result
    // outlives it.
    cv::merge(channels, values);
    return values;
}

} // namespace

cv::dnn::Net ExpectedColors::network() {
    return shippedNetwork(u"fills"_s, seenSide);
}

ExpectedColors::ExpectedColors(const cv::dnn::Net& network, const cv::Mat& picture, const cv::Mat& hole) {
    cv::Mat small, known;
    cv::resize(picture, small, {seenSide, seenSide}, 0, 0, cv::INTER_AREA);
    cv::resize(hole, known, {seenSide, seenSide}, 0, 0, cv::INTER_AREA);
    // Shrinking mixes hole and picture, so a small point counts as known only when next to nothing
    // of the hole fell into it.
    known = known == 0;
    small.setTo(0, ~known);
    small.convertTo(small, CV_32F, 1 / 255.);
    known.convertTo(known, CV_32F, 1 / 255.);
    // Red, green, blue, and what is known.
    cv::Mat seen(seenSide, seenSide, CV_32FC4);
    const std::array inputs{small, known};
    // Pairs of from and to, counted through both inputs: 0 to 2 are blue, green and red, 3 is what
    // is known.
    constexpr std::array order{2, 0, 1, 1, 0, 2, 3, 3};
    cv::mixChannels(inputs.data(), inputs.size(), &seen, 1, order.data(), 4);
    std::vector<cv::Mat> answer;
    // Two looks are less wrong than one.
    cv::split((look(network, seen) + mirrored(look(network, mirrored(seen)))) / 2, answer);

    cv::Scalar mean, spread;
    cv::meanStdDev(small, mean, spread, known > 0);
    contrast = leastContrast + (spread[0] + spread[1] + spread[2]) / 3;

    cv::Mat expected, share;
    cv::merge(std::array{answer[2], answer[1], answer[0]}, expected);
    cv::resize(1 - known, share, {answerSide, answerSide}, 0, 0, cv::INTER_AREA);
    for (const int side : {1, 4, 16}) {
        const cv::Mat there = inSquares(share, side), some = cv::max(there, 1e-4);
        cv::Mat spread;
        // Weighted by the share of the hole, so that known points do not count: a square half in
        // the hole with .8 there gives .4 / .5 = .8. The network answers with logarithms of the
        // spread, in the channels 3, 4 and 5 after the colours, and scales.size() picks them as
        // the list grows.
        cv::exp(inSquares(answer[3 + scales.size()].mul(share), side) / some, spread);
        scales.push_back({side, inSquares(expected.mul(threeTimes(share)), side) / threeTimes(some),
                          cv::max(spread, leastSpread), there});
    }

    cv::resize(small, colors, {answerSide, answerSide}, 0, 0, cv::INTER_AREA);
    expected.copyTo(colors, share > 0);
    colors.convertTo(colors, CV_8U, 255);
    constexpr double vague = .1;
    // Reads the scales, so it has to come after the loop that fills them.
    certainty = certaintyWithin(vague);
}

cv::Mat ExpectedColors::certaintyWithin(double spread) const {
    // Of fine texture only the mean can be told.
    cv::Mat result;
    cv::resize(scales[1].spread, result, {answerSide, answerSide}, 0, 0, cv::INTER_LINEAR);
    // Within .1, a spread of .05 is fully certain, while one of .2 gives .5 and, squared, .25.
    result = cv::min(spread / result, 1);
    result = result.mul(result);
    result.setTo(0, scales.front().share == 0);
    return result;
}

double ExpectedColors::distance(const cv::Mat& filled) const {
    const Scale& finest = scales.front();
    const cv::Mat off = meanOfChannels(cv::abs(asFloats(filled) - finest.expected));
    return cv::sum(off.mul(finest.share))[0] / std::max(1e-4, cv::sum(finest.share)[0]) / contrast;
}

cv::Mat ExpectedColors::correction(const cv::Mat& filled) const {
    // Fine texture stays as it is, and so does what the network may be wrong about.
    constexpr int around = 5;
    constexpr double faint = 6, sure = .03;
    cv::Mat small, change;
    cv::resize(filled, small, colors.size(), 0, 0, cv::INTER_AREA);
    cv::subtract(colors, small, change, {}, CV_32F);
    // Certainty is 0 outside the hole, so the blur also lets the change fade out towards the rim.
    cv::blur(change.mul(threeTimes(certaintyWithin(sure))), change, {around, around});
    // Draws each change towards 0 by 6 of 255 levels without a jump: 10 becomes 4, -9 becomes -3,
    // and 4 vanishes.
    change -= cv::min(cv::max(change, -faint), faint);
    cv::resize(change, change, filled.size(), 0, 0, cv::INTER_LINEAR);
    return change;
}
