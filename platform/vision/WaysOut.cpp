/*
 * Finds the outlines of a shape and the direction that leads away from it at each point, and
 * paints a rim along an outline from widths measured there.
 */
#include "platform/vision/WaysOut.h"

WaysOut::WaysOut(const cv::Mat& thing)
    : thing(thing) {
    constexpr double even = 3;
    cv::Mat inside, outside;
    cv::distanceTransform(thing, inside, cv::DIST_L2, 5);
    cv::distanceTransform(~thing, outside, cv::DIST_L2, 5);
    // Negative inside and positive outside, so it grows on the way out. The blur takes the steps
    // of single pixels out of the directions.
    cv::GaussianBlur(outside - inside, away, {}, even);
}

std::vector<std::vector<cv::Point>> WaysOut::outlines() const {
    const cv::Rect inner(1, 1, thing.cols - 2, thing.rows - 2);
    std::vector<std::vector<cv::Point>> result;
    cv::findContours(thing, result, cv::RETR_EXTERNAL, cv::CHAIN_APPROX_NONE);
    // `from` reads all four neighbours of a point, which those at the border don't have.
    for (std::vector<cv::Point>& outline : result)
        std::erase_if(outline, [&](cv::Point point) { return !inner.contains(point); });
    return result;
}

cv::Point2d WaysOut::from(cv::Point point) const {
    const cv::Point2d way(away.at<float>(point + cv::Point(1, 0)) - away.at<float>(point - cv::Point(1, 0)),
                          away.at<float>(point + cv::Point(0, 1)) - away.at<float>(point - cv::Point(0, 1)));
    // The lower limit avoids dividing by 0 where the distances are level; the way is then 0 long.
    return way * (1 / std::max(1e-6, cv::norm(way)));
}

void addRim(cv::Mat& mask, const std::vector<cv::Point>& outline, const std::vector<int>& widths, std::ptrdiff_t near,
            double share) {
    const auto count = std::ssize(outline);
    for (std::ptrdiff_t i = 0; i < count; ++i) {
        std::vector<int> around;
        // The outline is closed, so the indices wrap around. `near` must not exceed the number of
        // its points, or an index turns negative.
        for (std::ptrdiff_t other = i - near; other <= i + near; ++other)
            if (const int width = widths[std::size_t((other + count) % count)]; width > 0) around.push_back(width);
        // With `near` 2 and `share` .5, at least 3 of the 5 points must have a width.
        if (double(std::ssize(around)) <= share * double(2 * near + 1)) continue;
        const auto middle = around.begin() + std::ssize(around) / 2;
        // The median, so that a single stray width does not count: 4, 5 and 30 give 5.
        std::ranges::nth_element(around, middle);
        cv::circle(mask, outline[std::size_t(i)], *middle, cv::Scalar(255), cv::FILLED);
    }
}
