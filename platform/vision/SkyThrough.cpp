/*
 * Takes out of a mask what looks like the sky around it. First the calm area at the top of the
 * photo is found, then a smooth model of its colours is fitted, which can tell the sky's colour at
 * places the mask covers. Masked points close to that colour are dropped, if the sky is blue
 * there. With too little sky, or one too uneven for the model, the mask stays as it is.
 */
#include "platform/vision/SkyThrough.h"

namespace {

// Where colours hardly change, from the upper rim of the photo down, away from the mask.
cv::Mat skyAround(const cv::Mat& lab, const cv::Mat& mask) {
    constexpr double calm = 4;
    cv::Mat across, down, change, near, top(mask.size(), CV_8U, cv::Scalar(0));
    // The weights 1, 2, 1 of the kernel add up to 4, so .25 leaves the mean difference between
    // points two apart.
    cv::Sobel(lab, across, CV_32F, 1, 0, 3, .25);
    cv::Sobel(lab, down, CV_32F, 0, 1, 3, .25);
    cv::transform(cv::abs(across) + cv::abs(down), change, cv::Matx13f(1, 1, 1));
    cv::blur(change, change, {3, 3});
    cv::dilate(mask, near, cv::Mat::ones(7, 7, CV_8U));
    top.rowRange(0, std::min(3, top.rows)) = 255;
    return partsIn(top, (change < calm) & ~near, 0, 4);
}

// Its colours change slowly from side to side and towards the horizon.
class Sky {
public:
    // Least squares fit six terms to each channel. `place` must have points; withoutSky() turns
    // back before if there are too few.
    Sky(const cv::Mat& lab, const cv::Mat& place)
        : size(lab.size()) {
        constexpr std::size_t enough = 5000;
        std::vector<cv::Point> points;
        cv::findNonZero(place, points);
        // 12000 points give a step of 3 and so 4000 samples; there are never more than 5000.
        const std::size_t step = points.size() / enough + 1;
        cv::Mat places(0, 6, CV_32F), colors(0, 3, CV_32F);
        for (std::size_t i = 0; i < points.size(); i += step) {
            places.push_back(cv::Mat(termsAt(points[i]).t()));
            colors.push_back(cv::Mat(lab.at<cv::Vec3f>(points[i])).reshape(1, 1));
        }
        cv::Mat solved;
        cv::solve(places, colors, solved, cv::DECOMP_SVD);
        weights = solved;
        // The root mean square distance between the samples and the model.
        spread = cv::norm(places * solved, colors) / std::sqrt(double(places.rows));
    }

    cv::Vec3f colorAt(cv::Point point) const {
        const cv::Matx13f color = termsAt(point).t() * weights;
        return {color(0), color(1), color(2)};
    }

    double spread = 0;

private:
    cv::Matx<float, 6, 1> termsAt(cv::Point point) const {
        const float x = float(point.x) / float(size.width) - .5F, y = float(point.y) / float(size.height) - .5F;
        return {1, x, y, x * x, x * y, y * y};
    }

    cv::Size size;
    cv::Matx<float, 6, 3> weights;
};

} // namespace

cv::Mat withoutSky(const cv::Mat& lab, const cv::Mat& mask, const cv::Mat& people) {
    constexpr double leastSky = .1, cloudy = 8, alike = 5;
    constexpr float leastBlue = 4;
    const cv::Mat around = skyAround(lab, mask);
    // The answer then shares its points with the given mask.
    if (cv::countNonZero(around) < leastSky * double(mask.total())) return mask;
    const Sky sky(lab, around);
    if (sky.spread > cloudy) return mask;
    // A spread of 3 allows a distance of 6, a spread of 2 still 5.
    const double limit = std::max(alike, 2 * sky.spread);
    cv::Mat through(mask.size(), CV_8U, cv::Scalar(0));
    for (int y = 0; y < lab.rows; ++y) {
        for (int x = 0; x < lab.cols; ++x) {
            if (!mask.at<uchar>(y, x) || people.at<float>(y, x) > .5F) continue;
            const cv::Vec3f color = sky.colorAt({x, y});
            // Blue means a negative third channel, and it is asked of the expected sky, not of the
            // point itself.
            if (color[2] < -leastBlue && cv::norm(color - lab.at<cv::Vec3f>(y, x)) < limit)
                through.at<uchar>(y, x) = 255;
        }
    }
    // Specks narrower than 3 points don't count as sky and stay in the mask.
    cv::morphologyEx(through, through, cv::MORPH_OPEN, cv::Mat::ones(3, 3, CV_8U));
    return mask & ~through;
}
