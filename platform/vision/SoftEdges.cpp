#include "platform/vision/SoftEdges.h"

#include <array>

namespace {

// Edges are worked out on a picture of this size, and go on from there to the whole photo.
constexpr int workingSide = 1000;

// For each point, the weights of blue, green and red and a constant that give the mask in its surroundings best. Where
// colours hardly tell the subject from the ground, as with white shoes on a white floor, the constant is the mask.
cv::Mat guide(const cv::Mat& picture, const cv::Mat& mask, int reach) {
    constexpr float noise = 2e-4f, calm = 1e-4f, hardly = .05f, enough = .2f;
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
    // Of the changes of the mask, the part that the colours explain.
    cv::Mat explained = mean(mask.mul(mask)) - maskMean.mul(maskMean);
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
                float& part = explained.at<float>(y, x);
                const float byColors = w[0] * at(shared[0]) + w[1] * at(shared[1]) + w[2] * at(shared[2]);
                part = part < calm ? 1 : byColors / part;
            }
        }
    });
    weights = mean(weights);
    explained = mean(explained);
    // It comes from a smaller picture, whose points would show.
    cv::Mat smooth;
    cv::GaussianBlur(mask, smooth, {}, reach / 4.);
    for (int y = 0; y < picture.rows; ++y) {
        for (int x = 0; x < picture.cols; ++x) {
            const float trust = std::clamp((explained.at<float>(y, x) - hardly) / (enough - hardly), 0.f, 1.f);
            auto& weight = weights.at<cv::Vec4f>(y, x);
            weight *= trust;
            weight[3] += (1 - trust) * smooth.at<float>(y, x);
        }
    }
    return weights;
}

// Where the points of a full line lie in a short one: between which two, and how far towards the second.
class Steps {
public:
    struct Step {
        int before;
        int after;
        float further;
    };

    Steps(int full, int small) {
        steps.reserve(std::size_t(full));
        for (int i = 0; i < full; ++i) {
            const double place = std::clamp((i + .5) * small / full - .5, 0., small - 1.);
            steps.push_back({int(place), std::min(int(place) + 1, small - 1), float(place - int(place))});
        }
    }

    const Step& operator[](int i) const { return steps[std::size_t(i)]; }

private:
    std::vector<Step> steps;
};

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

    // Beyond the reach of the edge all is certain: `least` is 255 inside, `most` is 0 outside.
    const cv::Mat brush = cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * reach + 1, 2 * reach + 1});
    const cv::Mat sharp = rough > .5;
    cv::Mat least, most;
    cv::erode(sharp, least, brush);
    cv::dilate(sharp, most, brush);
    const cv::Mat weights = guide(picture, rough, reach);

    cv::Mat alpha(photo.size(), CV_8U);
    const Steps across(photo.cols, small.cols), down(photo.rows, small.rows);
    cv::parallel_for_({0, photo.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            const auto [top, bottom, lower] = down[y];
            const auto* color = photo.ptr<cv::Vec3b>(y);
            uchar* result = alpha.ptr(y);
            for (int x = 0; x < photo.cols; ++x) {
                const auto [left, right, further] = across[x];
                const auto between = [&](const auto& upperLeft, const auto& upperRight, const auto& lowerLeft,
                                         const auto& lowerRight) {
                    return (upperLeft * (1 - further) + upperRight * further) * (1 - lower) +
                           (lowerLeft * (1 - further) + lowerRight * further) * lower;
                };
                const auto corners = [&](const cv::Mat& values) {
                    return std::array{values.at<uchar>(top, left), values.at<uchar>(top, right),
                                      values.at<uchar>(bottom, left), values.at<uchar>(bottom, right)};
                };
                const auto low = corners(least), high = corners(most);
                if (low == std::array<uchar, 4>{255, 255, 255, 255} || high == std::array<uchar, 4>{}) {
                    result[x] = low[0];
                    continue;
                }
                const cv::Vec4f weight =
                    between(weights.at<cv::Vec4f>(top, left), weights.at<cv::Vec4f>(top, right),
                            weights.at<cv::Vec4f>(bottom, left), weights.at<cv::Vec4f>(bottom, right));
                const float covered =
                    weight[0] * color[x][0] + weight[1] * color[x][1] + weight[2] * color[x][2] + weight[3] * 255;
                // Almost nothing is nothing, almost all is all.
                const float clear = (covered - .08f * 255) / .84f;
                result[x] = uchar(std::clamp(clear, between(float(low[0]), float(low[1]), float(low[2]), float(low[3])),
                                             between(float(high[0]), float(high[1]), float(high[2]), float(high[3]))) +
                                  .5f);
            }
        }
    });
    return alpha;
}

void paintSubject(const cv::Mat& photo, const cv::Mat& alpha, cv::Mat& result) {
    const cv::Mat small = fitted(photo, workingSide);
    cv::Mat part, picture, opaque;
    cv::resize(alpha, part, small.size(), 0, 0, cv::INTER_AREA);
    part.convertTo(part, CV_32F, 1 / 255.);
    small.convertTo(picture, CV_32F);
    cv::merge(std::array{part, part, part}, opaque);
    const cv::Mat clear = cv::Scalar::all(1) - opaque;

    // What the subject and the ground look like near each point, first in wide surroundings, then close by. The soft
    // rim of a brush may lie where there is no ground, so a colour never goes beyond that of the subject.
    cv::Mat subject = picture.clone(), ground = picture;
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
        cv::min(subject, cv::max(picture, nearSubject), subject);
        cv::max(subject, cv::min(picture, nearSubject), subject);
    }

    const Steps across(photo.cols, small.cols), down(photo.rows, small.rows);
    cv::parallel_for_({0, photo.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            const auto* color = photo.ptr<cv::Vec3b>(y);
            const uchar* covers = alpha.ptr(y);
            auto* painted = result.ptr<cv::Vec4b>(y);
            const int smallY = down[y].before;
            for (int x = 0; x < photo.cols; ++x) {
                if (covers[x] == 0) {
                    painted[x] = {};
                    continue;
                }
                if (covers[x] == 255) {
                    painted[x] = {color[x][0], color[x][1], color[x][2], 255};
                    continue;
                }
                const float part = float(covers[x]) / 255;
                const auto& own = subject.at<cv::Vec3f>(smallY, across[x].before);
                const auto& other = ground.at<cv::Vec3f>(smallY, across[x].before);
                for (int i = 0; i < 3; ++i) {
                    const float seen = color[x][i], unexplained = seen - part * own[i] - (1 - part) * other[i];
                    const auto [least, most] = std::minmax(seen, own[i]);
                    painted[x][i] = uchar(std::clamp(own[i] + part * unexplained, least, most) * part + .5f);
                }
                painted[x][3] = covers[x];
            }
        }
    });
}
