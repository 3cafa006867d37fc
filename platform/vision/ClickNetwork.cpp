/*
 * Turns a part of a photo, a point and perhaps a box into one input of six layers, and gives a
 * chance for each place on a grid half as fine. Colours fill the first three layers, two maps
 * around the point the next two, and the box the last, which stays zero without one. The network
 * is asked twice, plain and mirrored.
 */
#include "platform/vision/ClickNetwork.h"

#include "platform/vision/FloatNetwork.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int seenSide = 256, answeredSide = seenSide / 2, channels = 6;

cv::Mat channel(cv::Mat& input, int i) {
    return {seenSide, seenSide, CV_32F, input.ptr<float>(0, i)};
}

// Where the point is, and how near each other is to it.
void tell(cv::Mat& input, cv::Point2d at) {
    constexpr double width = .025, nearness = 4;
    cv::Mat spot = channel(input, 3), near = channel(input, 4);
    for (int y = 0; y < seenSide; ++y) {
        for (int x = 0; x < seenSide; ++x) {
            const double far = std::hypot(x - at.x, y - at.y) / seenSide;
            spot.at<float>(y, x) = float(std::exp(-far * far / (2 * width * width)));
            near.at<float>(y, x) = float(std::exp(-nearness * far));
        }
    }
}

cv::Mat answer(cv::dnn::Net& network, const cv::Mat& input) {
    network.setInput(input);
    cv::Mat seen = network.forward();
    // A matrix made from a bare pointer doesn't own its numbers, so they are copied before `seen`
    // is gone and the network runs again.
    return cv::Mat(answeredSide, answeredSide, CV_32F, seen.ptr<float>()).clone();
}

} // namespace

ClickNetwork::ClickNetwork()
    : network(shippedNetwork(u"clicks"_s, seenSide)) {}

cv::Mat ClickNetwork::look(const cv::Mat& photo, const cv::Rect& place, cv::Point point, const cv::Rect& box) {
    const cv::Point2d scale(seenSide / double(place.width), seenSide / double(place.height));
    const auto seenAt = [&](cv::Point there) {
        return cv::Point2d((there.x - place.x) * scale.x, (there.y - place.y) * scale.y);
    };
    cv::Mat picture, input({1, channels, seenSide, seenSide}, CV_32F, cv::Scalar(0));
    cv::resize(photo(place), picture, {seenSide, seenSide}, 0, 0, cv::INTER_AREA);
    const cv::Mat colors = cv::dnn::blobFromImage(picture, 1 / 255., {}, {}, true);
    std::copy_n(colors.ptr<float>(), colors.total(), input.ptr<float>());
    tell(input, seenAt(point));
    if (!box.empty()) {
        const cv::Rect there(cv::Point(seenAt(box.tl())), cv::Point(seenAt(box.br())));
        // The box may reach beyond the place, and OpenCV throws for a range outside the matrix.
        channel(input, 5)(there & cv::Rect(0, 0, seenSide, seenSide)) = 1;
    }

    // The picture and its mirror image: what both show is there.
    const cv::Mat seen = answer(network, input);
    // The maps of point and box must turn together with the colours they belong to.
    for (int i = 0; i < channels; ++i)
        cv::flip(channel(input, i), channel(input, i), 1);
    cv::Mat mirrored;
    cv::flip(answer(network, input), mirrored, 1);
    return (seen + mirrored) / 2;
}

cv::Mat ClickNetwork::lookAt(const cv::Mat& photo, const cv::Mat& mask) {
    cv::Mat depth, seen;
    cv::distanceTransform(mask, depth, cv::DIST_L2, 5);
    cv::Point innermost;
    cv::minMaxLoc(depth, nullptr, nullptr, nullptr, &innermost);
    // One factor serves both directions, so mask and photo need the same proportions: from 512
    // columns to 2048, (100, 50) becomes (400, 200).
    innermost *= double(photo.cols) / mask.cols;
    cv::resize(look(photo, {{}, photo.size()}, innermost), seen, mask.size(), 0, 0, cv::INTER_LINEAR);
    return seen;
}
