/*
 * Groups sampled colours by k-means and makes each group a Gaussian cloud with a middle, an
 * inverse covariance and a weight; `likelihood` adds up what the clouds give for a colour. The
 * constant factor of a Gaussian is left out, so results can be compared with each other but are no
 * true densities.
 */
#include "platform/vision/ColorMixture.h"

ColorMixture::ColorMixture(const cv::Mat& colors, const cv::Mat& part, int count) {
    std::vector<int> rows;
    for (int i = 0; i < colors.rows; ++i)
        if (part.at<uchar>(i)) rows.push_back(i);
    if (rows.size() < 50) return;
    // The division drops the rest: 11999 rows are all kept, while 12000 are thinned to 6000.
    const std::size_t step = std::max<std::size_t>(1, rows.size() / 6000);
    cv::Mat sample(0, 3, CV_32F);
    sample.reserve(rows.size() / step + 1);
    for (std::size_t i = 0; i < rows.size(); i += step)
        sample.push_back(colors.row(rows[i]));

    // Leaves ten samples or more for a cloud on average: 50 rows allow five clouds at most.
    count = std::min(count, sample.rows / 10);
    cv::Mat labels, centers;
    cv::theRNG().state = 7; // The same photo has the same mask every time.
    cv::kmeans(sample, count, labels, {cv::TermCriteria::COUNT, 12, 0}, 1, cv::KMEANS_PP_CENTERS, centers);

    struct Sums {
        int count = 0;
        cv::Vec3d middle;
        // Starting above zero keeps the matrix invertible even if all colours of a group are the
        // same; its determinant is then 216.
        cv::Matx33d spread = cv::Matx33d::eye() * 6;
    };
    std::vector<Sums> sums;
    sums.resize(std::size_t(count));
    for (int i = 0; i < sample.rows; ++i) {
        Sums& sum = sums[std::size_t(labels.at<int>(i))];
        sum.middle += cv::Vec3d(sample.at<cv::Vec3f>(i));
        ++sum.count;
    }
    for (Sums& sum : sums)
        sum.middle /= std::max(1, sum.count);
    for (int i = 0; i < sample.rows; ++i) {
        Sums& sum = sums[std::size_t(labels.at<int>(i))];
        const cv::Vec3d away = cv::Vec3d(sample.at<cv::Vec3f>(i)) - sum.middle;
        sum.spread += away * away.t() * (1.0 / sum.count);
    }
    for (const Sums& sum : sums) {
        if (sum.count == 0) continue;
        const cv::Matx33f inverse = sum.spread.inv();
        const double weight = double(sum.count) / sample.rows / std::sqrt(cv::determinant(sum.spread));
        clouds.push_back({cv::Vec3f(sum.middle), inverse(0, 0), inverse(1, 1), inverse(2, 2), inverse(0, 1),
                          inverse(0, 2), inverse(1, 2), float(weight)});
    }
}

double ColorMixture::likelihood(const cv::Vec3f& color) const {
    // Keeps the result above zero far from every cloud; an empty mixture gives just this.
    float sum = 1e-9f;
    for (const Cloud& cloud : clouds) {
        const cv::Vec3f d = color - cloud.middle;
        const float distance = d[0] * d[0] * cloud.xx + d[1] * d[1] * cloud.yy + d[2] * d[2] * cloud.zz +
                               2 * (d[0] * d[1] * cloud.xy + d[0] * d[2] * cloud.xz + d[1] * d[2] * cloud.yz);
        sum += cloud.weight * std::exp(-.5f * distance);
    }
    return sum;
}
