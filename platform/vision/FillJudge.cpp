/*
 * Lets a network compare several fillings of one hole. The constructor prepares what is the same
 * for them all, the hole, the certainty and the expected colours around it; each view adds the
 * colours of one filling, and the views are judged in parallel.
 */
#include "platform/vision/FillJudge.h"

#include "platform/vision/FloatNetwork.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int seenSide = 128;

// The hole, and half as much on each side as it is wide or high.
cv::Rect surroundings(const cv::Mat& hole) {
    constexpr int least = 8;
    const cv::Rect box = cv::boundingRect(hole);
    // The longer side sets the margin on all four sides: a hole of 40 by 20 gets 28, so 96 by 76
    // points, less where the picture ends.
    const int margin = std::max(box.width, box.height) / 2 + least;
    return cv::Rect(box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin) &
           cv::Rect({}, hole.size());
}

cv::Mat inSizeOf(const cv::Mat& hole, const cv::Mat& values) {
    cv::Mat result;
    cv::resize(values, result, hole.size(), 0, 0, cv::INTER_LINEAR);
    return result;
}

cv::Mat inPlanes(const cv::Mat& view) {
    const std::array size{1, view.channels(), view.rows, view.cols};
    cv::Mat planes(int(size.size()), size.data(), CV_32F), plane;
    for (int i = 0; i < view.channels(); ++i) {
        cv::extractChannel(view, plane, i);
        // The target is a header on one plane of the block. Its size and type already fit, so the
        // conversion writes there and allocates nothing.
        plane.convertTo(cv::Mat(view.size(), CV_32F, planes.ptr<float>(0, i)), CV_32F);
    }
    return planes;
}

} // namespace

FillJudge::FillJudge(const cv::Mat& hole, const ExpectedColors& expected)
    : place(surroundings(hole)) {
    cv::Mat certainty;
    inSizeOf(hole, expected.certainty).convertTo(certainty, CV_8U, 255);
    const cv::Mat there = seen(hole) > 127;
    // Resizing smears certainty over the rim of the hole, hence the cut with the hole itself.
    // These five channels follow the three of the filling in the view, as numbers 3 to 7.
    cv::merge(std::array{there, cv::Mat(seen(certainty) & there), seen(inSizeOf(hole, expected.colors))}, around);
}

cv::Mat FillJudge::seen(const cv::Mat& picture) const {
    cv::Mat result;
    cv::resize(picture(place), result, {seenSide, seenSide}, 0, 0,
               place.area() > seenSide * seenSide ? cv::INTER_AREA : cv::INTER_LINEAR);
    return result;
}

cv::Mat FillJudge::view(const cv::Mat& filled) const {
    cv::Mat result(seenSide, seenSide, CV_8UC(8));
    const std::array inputs{seen(filled), around};
    constexpr std::array order{2, 0, 1, 1, 0, 2, 3, 3, 4, 4, 7, 5, 6, 6, 5, 7};
    cv::mixChannels(inputs.data(), inputs.size(), &result, 1, order.data(), 8);
    return result;
}

std::vector<double> FillJudge::flaws(const std::vector<cv::Mat>& filled) const {
    // Each network looks at one picture at a time, and takes longer to read than to ask.
    constexpr int networks = 3;
    std::vector<double> result(filled.size());
    cv::parallel_for_(
        {0, int(filled.size())},
        [&](const cv::Range& range) {
            // Asking changes a network, so each stretch of pictures reads its own and no two
            // threads share one.
            cv::dnn::Net network = shippedNetwork(u"judge"_s, seenSide);
            for (auto i = std::size_t(range.start); i < std::size_t(range.end); ++i) {
                network.setInput(inPlanes(view(filled[i])));
                result[i] = *network.forward().ptr<float>();
            }
        },
        networks);
    return result;
}
