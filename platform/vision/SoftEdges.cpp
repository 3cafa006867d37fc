#include "platform/vision/SoftEdges.h"

#include <array>

namespace {

// Edges are worked out on a picture of this size, and go on from there to the whole photo.
constexpr int workingSide = 1000;

// For each point, the weights of blue, green and red and a constant that give the mask in its surroundings best.
cv::Mat guide(const cv::Mat& picture, const cv::Mat& mask, int reach) {
    constexpr float noise = 2e-4f;
    const auto mean = [&](const cv::Mat& values) {
        cv::Mat result;
        cv::blur(values, result, {2 * reach + 1, 2 * reach + 1});
        return result;
    };
    std::array<cv::Mat, 3> colors, means, shared;
    cv::split(picture, colors.data());
    const cv::Mat maskMean = mean(mask);
    for (std::size_t i = 0; i < 3; ++i) {
        means[i] = mean(colors[i]);
        shared[i] = mean(colors[i].mul(mask)) - means[i].mul(maskMean);
    }
    std::array<cv::Mat, 6> spread;
    std::size_t next = 0;
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = i; j < 3; ++j)
            spread[next++] = mean(colors[i].mul(colors[j])) - means[i].mul(means[j]);

    cv::Mat weights(picture.size(), CV_32FC4);
    cv::parallel_for_({0, picture.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            for (int x = 0; x < picture.cols; ++x) {
                const auto at = [&](const cv::Mat& values) { return values.at<float>(y, x); };
                const cv::Matx33f s(at(spread[0]) + noise, at(spread[1]), at(spread[2]), //
                                    at(spread[1]), at(spread[3]) + noise, at(spread[4]), //
                                    at(spread[2]), at(spread[4]), at(spread[5]) + noise);
                const cv::Vec3f w = s.inv() * cv::Vec3f(at(shared[0]), at(shared[1]), at(shared[2]));
                const float rest = at(maskMean) - w[0] * at(means[0]) - w[1] * at(means[1]) - w[2] * at(means[2]);
                weights.at<cv::Vec4f>(y, x) = {w[0], w[1], w[2], rest};
            }
        }
    });
    return mean(weights);
}

} // namespace

cv::Mat softEdges(const cv::Mat& photo, const cv::Mat& mask) {
    const cv::Mat small = fitted(photo, workingSide);
    // Hair is as long in a small picture as in a large one.
    const int reach = std::max(3, 14 * std::max(small.cols, small.rows) / workingSide);
    cv::Mat picture, rough;
    small.convertTo(picture, CV_32F, 1 / 255.);
    cv::resize(mask, rough, small.size(), 0, 0, cv::INTER_LINEAR);
    rough.convertTo(rough, CV_32F, 1 / 255.);
    cv::GaussianBlur(rough, rough, {5, 5}, 0);

    // Beyond the reach of the edge all is certain: 1 inside of `least`, 0 outside of `most`.
    const cv::Mat brush = cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * reach + 1, 2 * reach + 1});
    const cv::Mat sharp = rough > .5;
    cv::Mat least, most, weights;
    cv::erode(sharp, least, brush);
    cv::dilate(sharp, most, brush);
    cv::resize(least, least, photo.size(), 0, 0, cv::INTER_LINEAR);
    cv::resize(most, most, photo.size(), 0, 0, cv::INTER_LINEAR);
    cv::resize(guide(picture, rough, reach), weights, photo.size(), 0, 0, cv::INTER_LINEAR);

    cv::Mat alpha(photo.size(), CV_8U);
    cv::parallel_for_({0, photo.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            const auto* weight = weights.ptr<cv::Vec4f>(y);
            const auto* color = photo.ptr<cv::Vec3b>(y);
            const uchar *low = least.ptr(y), *high = most.ptr(y);
            uchar* result = alpha.ptr(y);
            for (int x = 0; x < photo.cols; ++x) {
                const auto& [blue, green, red, rest] = weight[x].val;
                const float covered = blue * color[x][0] + green * color[x][1] + red * color[x][2] + rest * 255;
                // Almost nothing is nothing, almost all is all.
                const float clear = (covered - .08f * 255) / .84f;
                result[x] = uchar(std::clamp(clear, float(low[x]), float(high[x])) + .5f);
            }
        }
    });
    return alpha;
}

cv::Mat subjectColors(const cv::Mat& photo, const cv::Mat& alpha) {
    const cv::Mat small = fitted(photo, workingSide);
    cv::Mat part, picture, opaque;
    cv::resize(alpha, part, small.size(), 0, 0, cv::INTER_AREA);
    part.convertTo(part, CV_32F, 1 / 255.);
    small.convertTo(picture, CV_32F);
    cv::merge(std::array{part, part, part}, opaque);
    const cv::Mat clear = cv::Scalar::all(1) - opaque;

    // What the subject and the ground look like near each point, first in wide surroundings, then close by.
    cv::Mat subject = picture, ground = picture;
    for (const int reach : {45, 5}) {
        const auto near = [&](const cv::Mat& colors, const cv::Mat& weights) {
            cv::Mat sum, all;
            cv::blur(colors.mul(weights), sum, {2 * reach + 1, 2 * reach + 1});
            cv::blur(weights, all, {2 * reach + 1, 2 * reach + 1});
            return cv::Mat(sum / (all + cv::Scalar::all(1e-4)));
        };
        const cv::Mat nearSubject = near(subject, opaque);
        ground = near(ground, clear);
        subject = nearSubject + opaque.mul(picture - opaque.mul(nearSubject) - clear.mul(ground));
        cv::min(subject, cv::Scalar::all(255), subject);
        cv::max(subject, cv::Scalar::all(0), subject);
    }

    cv::Mat result = photo.clone();
    const double across = double(small.cols) / photo.cols, down = double(small.rows) / photo.rows;
    cv::parallel_for_({0, photo.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            const int smallY = std::min(small.rows - 1, int((y + .5) * down));
            for (int x = 0; x < photo.cols; ++x) {
                const float covers = float(alpha.at<uchar>(y, x)) / 255;
                if (covers >= .99f) continue;
                const int smallX = std::min(small.cols - 1, int((x + .5) * across));
                const auto &own = subject.at<cv::Vec3f>(smallY, smallX), &other = ground.at<cv::Vec3f>(smallY, smallX);
                auto& color = result.at<cv::Vec3b>(y, x);
                for (int i = 0; i < 3; ++i) {
                    const float unexplained = float(color[i]) - covers * own[i] - (1 - covers) * other[i];
                    color[i] = cv::saturate_cast<uchar>(own[i] + covers * unexplained);
                }
            }
        }
    });
    return result;
}
