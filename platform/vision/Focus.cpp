/*
 * Finds the edges of a photo once, in the constructor, and keeps their steepness and blur in two
 * pictures of the same size. Questions come in the coordinates of a smaller picture of the same
 * proportions and are scaled to these. `partInFront` looks for the sharp part of a mask, then
 * drops blurred pieces beside it by comparing the edges on both their sides. `longestGap` needs
 * only the strengths.
 */
#include "platform/vision/Focus.h"

#include "platform/vision/EdgeCut.h"

namespace {

constexpr int workingSide = 1000;

// A brightness that rises by 1 per point gives 8 with a 3 × 3 Sobel kernel, so the factor 1/8
// makes the result grey levels per point.
cv::Mat slope(const cv::Mat& gray) {
    cv::Mat across, down, result;
    cv::Sobel(gray, across, CV_32F, 1, 0, 3, 1 / 8.);
    cv::Sobel(gray, down, CV_32F, 0, 1, 3, 1 / 8.);
    cv::magnitude(across, down, result);
    return result;
}

cv::Mat grown(const cv::Mat& mask) {
    cv::Mat result;
    cv::dilate(mask, result, cv::Mat::ones(3, 3, CV_8U));
    return result;
}

// Typical of the edges along some points.
Focus::Edge along(const Focus& focus, const cv::Mat& line) {
    std::vector<cv::Point> points;
    cv::findNonZero(line, points);
    std::vector<float> blurs;
    float sum = 0;
    for (const cv::Point& point : points) {
        const Focus::Edge edge = focus.at(point, line.cols);
        sum += edge.strength;
        if (edge.strength > 0) blurs.push_back(edge.blur);
    }
    // Points without an edge lower the mean strength but have no say in the blur, which is the
    // median of the others. A line without edges gives 0 for both.
    if (blurs.empty()) return {};
    const auto middle = blurs.begin() + std::ptrdiff_t(blurs.size() / 2);
    std::ranges::nth_element(blurs, middle);
    return {sum / float(points.size()), *middle};
}

// What of it is about as sharp as its sharpest places.
cv::Mat sharpPart(const Focus& focus, const cv::Mat& lab, const cv::Mat& mask) {
    const auto [blur, certainty] = focus.blurAround(mask.size());
    std::vector<float> blurs;
    for (int y = 0; y < mask.rows; ++y)
        for (int x = 0; x < mask.cols; ++x)
            if (mask.at<uchar>(y, x)) blurs.push_back(blur.at<float>(y, x));
    if (blurs.empty()) return mask;
    const auto sharpest = blurs.begin() + std::ptrdiff_t(blurs.size() / 20);
    std::ranges::nth_element(blurs, sharpest);
    // The sharpest twentieth sets the measure: if it reaches up to a blur of 1, the limit is 2.
    // Blur 2 then has a chance of .5, and blur 4 one of 1/65.
    const float limit = std::max(1.2f, 2 * *sharpest);
    cv::Mat chances(mask.size(), CV_32F, cv::Scalar(0));
    for (int y = 0; y < mask.rows; ++y) {
        for (int x = 0; x < mask.cols; ++x) {
            if (!mask.at<uchar>(y, x)) continue;
            const float chance = 1 / (1 + std::pow(blur.at<float>(y, x) / limit, 6.f));
            // Without certainty this is .5, which favours neither side.
            chances.at<float>(y, x) = .5f + certainty.at<float>(y, x) * (chance - .5f);
        }
    }
    return tidied(cutAlongEdges(lab, chances), chances) & mask;
}

} // namespace

Focus::Focus(const cv::Mat& photo) {
    constexpr float more = 1.5, most = 6, faint = 2;
    cv::Mat gray, softer, peaks;
    cv::cvtColor(fitted(photo, workingSide), gray, cv::COLOR_BGR2GRAY);
    gray.convertTo(gray, CV_32F);
    cv::GaussianBlur(gray, gray, {}, .5);
    cv::GaussianBlur(gray, softer, {}, more);
    const cv::Mat before = slope(gray), after = slope(softer);
    cv::dilate(before, peaks, cv::Mat::ones(3, 3, CV_8U));
    strengths = cv::Mat(gray.size(), CV_32F, cv::Scalar(0));
    blurs = strengths.clone();
    for (int y = 0; y < gray.rows; ++y) {
        for (int x = 0; x < gray.cols; ++x) {
            const float steep = before.at<float>(y, x);
            // Only the crest of an edge counts: its flanks lose less to the second blur and would
            // pass for a softer edge.
            if (steep < faint || steep < .9f * peaks.at<float>(y, x)) continue;
            // A little more blur takes much of a sharp edge, and next to nothing of a blurred one.
            const float lost = steep / std::max(.01f, after.at<float>(y, x));
            // The crest of a Gaussian edge of blur b is as steep as 1/b, and `more` turns b into
            // √(b² + 1.5²). Solved for b, a crest that halves gives 1.5 / √3, about .87. One that
            // loses nothing gets the largest blur, which also keeps the root above zero.
            blurs.at<float>(y, x) = lost > 1 ? std::min(most, more / std::sqrt(lost * lost - 1)) : most;
            strengths.at<float>(y, x) = steep;
        }
    }
}

Focus::Edge Focus::at(cv::Point point, int width) const {
    const double scale = double(strengths.cols) / width;
    // With 1000 points for a width of 250 the scale is 4 and the reach 9, so x = 10 looks at 33 to
    // 51. The point must lie within the smaller picture, or the window may be empty once it is
    // cut.
    const int reach = int(2 * scale + 1), side = 2 * reach + 1;
    const cv::Rect near =
        cv::Rect(int((point.x + .5) * scale) - reach, int((point.y + .5) * scale) - reach, side, side) &
        cv::Rect({}, strengths.size());
    double strongest = 0;
    cv::Point place;
    cv::minMaxLoc(strengths(near), nullptr, &strongest, nullptr, &place);
    // `place` counts from the corner of the window, so the blur is read through the same window.
    return {float(strongest), blurs(near).at<float>(place)};
}

Focus::Blur Focus::blurAround(cv::Size size) const {
    // Blurs are multiplied by their weights before both are shrunk and spread, and divided only at
    // the end. Otherwise the zeros between the edges would count as perfectly sharp.
    cv::Mat weights = cv::min(strengths, 20), weighted = blurs.mul(weights);
    cv::resize(weights, weights, size, 0, 0, cv::INTER_AREA);
    cv::resize(weighted, weighted, size, 0, 0, cv::INTER_AREA);
    // Where there is no edge close by, those further away count.
    constexpr double little = .1;
    // `all` starts just above 0, so that the division holds where no edge is in reach.
    cv::Mat sum(size, CV_32F, cv::Scalar(0)), all(size, CV_32F, cv::Scalar(1e-6)), certainty;
    for (const auto& [reach, part] : {std::pair(2.5, 1.), std::pair(8., .1), std::pair(23., .01)}) {
        cv::Mat near, nearWeights;
        cv::GaussianBlur(weighted, near, {}, reach);
        cv::GaussianBlur(weights, nearWeights, {}, reach);
        sum += near * part;
        all += nearWeights * part;
        // A mean weight of .1 makes a point half certain, .9 makes it .9.
        if (reach == 8.) certainty = nearWeights / (nearWeights + little);
    }
    return {sum / all, certainty};
}

cv::Mat partInFront(const Focus& focus, const cv::Mat& lab, const cv::Mat& mask) {
    constexpr double crumb = .003, blurred = 1.45, clearStrength = 14;
    const cv::Mat sharp = sharpPart(focus, lab, mask), ground = grown(~mask);
    // `ground` reaches one point into the mask, so this is the blur along the outline that the
    // sharp part shares with it.
    const double own = along(focus, sharp & ground).blur;
    cv::Mat others, labels, result = mask.clone();
    cv::morphologyEx(mask & ~sharp, others, cv::MORPH_OPEN, cv::Mat::ones(3, 3, CV_8U));
    const int count = cv::connectedComponents(others, labels, 4);
    for (int label = 1; label < count; ++label) {
        const cv::Mat part = labels == label, whole = grown(part);
        if (cv::countNonZero(part) < crumb * cv::countNonZero(mask)) continue;
        // The outer edge is where the piece meets the ground, the inner one where it meets the
        // sharp part.
        const Focus::Edge outer = along(focus, part & ground), inner = along(focus, whole & sharp);
        // The far end of somebody is blurred, too, but nobody has an edge there.
        const bool isCovered = inner.strength == 0 || (inner.strength > clearStrength && outer.blur > 1.3 * inner.blur);
        // With `own` at 1 the outer blur must exceed 1.8. The piece goes together with a rim of
        // one point, but never takes any of the sharp part.
        if (isCovered && outer.blur > std::max(blurred, 1.8 * own)) result.setTo(0, whole & ~sharp);
    }
    // A date that the camera has written onto somebody is sharp, too.
    constexpr double least = .05;
    return cv::countNonZero(result) < least * cv::countNonZero(mask) ? mask : result;
}

double longestGap(const Focus& focus, const cv::Mat& mask) {
    constexpr float none = 10;
    std::vector<cv::Point> outline;
    cv::findNonZero(mask & grown(~mask), outline);
    cv::Mat gaps(mask.size(), CV_8U, cv::Scalar(0)), labels;
    for (const cv::Point& point : outline)
        if (focus.at(point, mask.cols).strength < none) gaps.at<uchar>(point) = 255;
    // Growing joins gaps with up to two points between them into one run; only the points of the
    // gaps themselves are counted below.
    const int count = cv::connectedComponents(grown(gaps), labels);
    int longest = 0;
    for (int label = 1; label < count; ++label)
        longest = std::max(longest, cv::countNonZero(gaps & (labels == label)));
    // A run of 50 on an outline of 200 gives .25, and an empty mask gives 0.
    return longest / std::max(1., double(outline.size()));
}
