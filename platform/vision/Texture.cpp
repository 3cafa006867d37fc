/*
 * Measures how strongly a picture changes around each point, leaving out a hole, and uses that to
 * find places that are too sharp for the hole or to fill it with plain colours. `muchSharper` and
 * `plainGround` both compare `strengthOf` with a ring around the hole. The hole is a mask of
 * bytes, 255 inside and 0 outside, as large as the picture.
 */
#include "platform/vision/Texture.h"

namespace {

cv::Mat strengthOf(const cv::Mat& picture, const cv::Mat& hole) {
    cv::Mat strength;
    cv::transform(textureOf(picture, hole), strength, cv::Matx12f(1, 1));
    return strength;
}

constexpr int near = 7;

cv::Mat around(const cv::Mat& hole) {
    cv::Mat result;
    cv::dilate(hole, result, cv::Mat::ones(2 * near + 1, 2 * near + 1, CV_8U));
    return result & ~hole;
}

double strongest(const cv::Mat& strength, const cv::Mat& places) {
    double result = 0;
    cv::minMaxLoc(strength, nullptr, &result, nullptr, nullptr, places);
    return result;
}

} // namespace

cv::Mat textureOf(const cv::Mat& picture, const cv::Mat& hole) {
    constexpr int surroundings = 17;
    cv::Mat gray, unknown, known, share;
    cv::cvtColor(picture, gray, cv::COLOR_BGR2GRAY);
    // One point wider than the hole, since Sobel also looks at the direct neighbours.
    cv::dilate(hole, unknown, cv::Mat::ones(3, 3, CV_8U));
    cv::Mat(~unknown).convertTo(known, CV_32F, 1 / 255.);
    cv::blur(known, share, {surroundings, surroundings});
    // Keeps the divisor above 0 where the whole window lies in the hole.
    share += 1e-3f;
    std::array<cv::Mat, 2> changes;
    for (const int down : {0, 1}) {
        cv::Mat change;
        cv::Sobel(gray, change, CV_32F, 1 - down, down);
        // Blurring counts unknown points as 0, and dividing by the share of known ones makes up
        // for it. If changes of 40 fill the known half of a window, this gives 10, and 10 / .5 is
        // 20, as with a window known throughout.
        cv::blur(cv::abs(change).mul(known) / 2, change, {surroundings, surroundings});
        cv::Mat(change / share).convertTo(changes[std::size_t(down)], CV_8U);
    }
    cv::Mat texture;
    cv::merge(changes.data(), changes.size(), texture);
    return texture;
}

cv::Mat muchSharper(const cv::Mat& picture, const cv::Mat& hole) {
    constexpr double much = 3, faint = 4;
    const cv::Mat strength = strengthOf(picture, hole);
    // If the strongest place in the ring has 10, only what is above 34 counts.
    return strength > much * strongest(strength, around(hole)) + faint;
}

cv::Mat plainGround(const cv::Mat& picture, const cv::Mat& hole) {
    // In the dark less is seen.
    constexpr double partOfLight = .13, wide = .5, grain = 3;
    const cv::Mat ground = around(hole);
    cv::Mat gray, colors;
    cv::cvtColor(picture, gray, cv::COLOR_BGR2GRAY);
    // With a mean brightness of 100, one place in the ring above 13 is enough to give up.
    if (strongest(strengthOf(picture, hole), ground) > partOfLight * cv::mean(gray, ground)[0]) return {};

    // In the order of the neighbours.
    const std::array open{cv::countNonZero(hole.col(hole.cols - 1)), cv::countNonZero(hole.col(0)),
                          cv::countNonZero(hole.row(hole.rows - 1)), cv::countNonZero(hole.row(0))};
    const auto widest = std::ranges::max_element(open);
    // The ring is `near` points wide, so its area divided by `near` is about its length. A ring of
    // 700 points is about 100 long, and the hole must then lie open along at least 50 points of
    // one side.
    if (*widest < wide * cv::countNonZero(ground) / near) return {};
    const cv::Point way = -neighbours[std::size_t(widest - open.begin())];
    picture.convertTo(colors, CV_32F);
    const cv::Mat soft = softened(colors, hole, grain);
    cv::Mat result = soft.clone();
    std::vector<cv::Point> points;
    cv::findNonZero(hole, points);
    for (const cv::Point& point : points) {
        cv::Point known = point;
        while (hole.at<uchar>(known)) {
            known += way;
            // A line that leaves the picture without meeting a known point has no colour to carry
            // on, so the whole attempt ends.
            if (!cv::Rect({}, hole.size()).contains(known)) return {};
        }
        result.at<cv::Vec3f>(point) = soft.at<cv::Vec3f>(known);
    }
    // The rim of the hole is not as even as the ground.
    constexpr int unevenness = 61;
    cv::Mat even;
    // Blurs across the way only: neighbouring lines took their colours from different points of
    // the rim and would show as stripes.
    cv::GaussianBlur(result, even, way.x == 0 ? cv::Size(unevenness, 1) : cv::Size(1, unevenness), 0);
    even.copyTo(result, hole);
    return result;
}
