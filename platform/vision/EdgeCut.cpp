/*
 * Turns a rough chance for each point into a mask of 255 or 0 by minimum graph cuts, scores such a
 * mask, and clears small parts out of it. Cutting goes back and forth: the present mask gives two
 * colour mixtures, these and the chances give each point a leaning, and the cheapest cut through
 * the leanings gives the next mask. Scoring fits mixtures of its own. Nothing is kept between
 * calls, and the matrices of one call must agree in size.
 */
#include "platform/vision/EdgeCut.h"

#include "platform/vision/ColorMixture.h"

#include <opencv2/imgproc/detail/gcgraph.hpp>

namespace {

// One over the mean difference of neighbours, squared: what counts as an edge in this picture.
double sharpness(const cv::Mat& lab) {
    double sum = 0;
    for (int y = 1; y < lab.rows; ++y) {
        for (int x = 1; x < lab.cols; ++x) {
            const auto& color = lab.at<cv::Vec3f>(y, x);
            const cv::Vec3f across = color - lab.at<cv::Vec3f>(y, x - 1), down = color - lab.at<cv::Vec3f>(y - 1, x);
            sum += across.dot(across) + down.dot(down);
        }
    }
    // With squared differences of 4 across and 4 down at nearly every point this gives about 1/8,
    // so a step of squared length 8 weakens a link to 1/e. The floor keeps a picture of one plain
    // colour from dividing by zero.
    return double(lab.total()) / std::max(1e-3, sum);
}

// Positive where a point belongs to the subject.
cv::Mat leanings(const cv::Mat& lab, const cv::Mat& seen, const ColorMixture& inside, const ColorMixture& outside) {
    cv::Mat result(lab.size(), CV_32F);
    cv::parallel_for_({0, lab.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            for (int x = 0; x < lab.cols; ++x) {
                const auto& color = lab.at<cv::Vec3f>(y, x);
                // The clamp keeps the logarithm finite and the say of the chance within about 5,
                // against 2.5 for the colours. So colours can outvote a chance only between about
                // .11 and .89.
                const double chance = std::clamp(double(seen.at<float>(y, x)), .015, .985);
                const double byColor = std::log(inside.likelihood(color) / outside.likelihood(color));
                result.at<float>(y, x) = float(std::clamp(byColor, -2.5, 2.5) + 1.2 * std::log(chance / (1 - chance)));
            }
        }
    });
    return result;
}

cv::Mat cheapestCut(const cv::Mat& lab, const cv::Mat& leaning, double sharpness) {
    const int width = lab.cols, height = lab.rows;
    cv::detail::GCGraph<float> graph(unsigned(width * height), unsigned(4 * width * height));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Vertices are numbered in the order they are added, so this equals y * width + x. The
            // links and the mask below count on it.
            const int point = graph.addVtx();
            const float lean = leaning.at<float>(y, x);
            // A point that leans to the subject is tied to the source, any other to the sink. The
            // cut pays the lean when the point ends on the other side.
            graph.addTermWeights(point, std::max(lean, 0.f), std::max(-lean, 0.f));
            const auto& color = lab.at<cv::Vec3f>(y, x);
            const auto link = [&](int otherX, int otherY, float distance) {
                // Links lead only to points already added, left or above, so each pair is linked
                // once and y needs no upper check.
                if (otherX < 0 || otherY < 0 || otherX >= width) return;
                const cv::Vec3f step = color - lab.at<cv::Vec3f>(otherY, otherX);
                // Between equal colours a straight link costs 10 and a slanted one about 7. Across
                // an edge the cost falls towards 0, which draws the cut there.
                const float weight = 10 / distance * std::exp(-float(sharpness) * step.dot(step));
                graph.addEdges(point, otherY * width + otherX, weight, weight);
            };
            link(x - 1, y, 1);
            link(x, y - 1, 1);
            link(x - 1, y - 1, 1.414f);
            link(x + 1, y - 1, 1.414f);
        }
    }
    graph.maxFlow();
    cv::Mat mask(lab.size(), CV_8U);
    for (int i = 0; i < width * height; ++i)
        mask.at<uchar>(i / width, i % width) = graph.inSourceSegment(i) ? 255 : 0;
    return mask;
}

// Of each point, how much the colours change there.
cv::Mat edgeStrength(const cv::Mat& lab) {
    cv::Mat soft, across, down;
    cv::GaussianBlur(lab, soft, {3, 3}, 0);
    cv::Sobel(soft, across, CV_32F, 1, 0);
    cv::Sobel(soft, down, CV_32F, 0, 1);
    cv::Mat strength(lab.size(), CV_32F);
    for (int y = 0; y < lab.rows; ++y) {
        for (int x = 0; x < lab.cols; ++x) {
            const auto &a = across.at<cv::Vec3f>(y, x), &b = down.at<cv::Vec3f>(y, x);
            strength.at<float>(y, x) = std::sqrt(a.dot(a) + b.dot(b));
        }
    }
    cv::dilate(strength, strength, cv::Mat::ones(3, 3, CV_8U));
    return strength;
}

} // namespace

cv::Mat cutAlongEdges(const cv::Mat& lab, const cv::Mat& seen) {
    const double edges = sharpness(lab);
    const cv::Mat colors = oneRowEach(lab);
    cv::Mat mask = seen > .5;
    for (int round = 0; round < 3; ++round) {
        const cv::Mat outside = ~mask;
        const ColorMixture subject(colors, oneRowEach(mask), 6), ground(colors, oneRowEach(outside), 8);
        if (subject.isEmpty() || ground.isEmpty()) return mask;
        const cv::Mat next = cheapestCut(lab, leanings(lab, seen, subject, ground), edges);
        // At 256 by 256 points it is settled when fewer than 32 have changed. Below 2000 points
        // the bound is 0 and is never met.
        const bool isSettled = cv::countNonZero(next != mask) < int(lab.total()) / 2000;
        mask = next;
        if (isSettled) break;
    }
    return mask;
}

double worthOfOutline(const cv::Mat& lab, const cv::Mat& mask) {
    const int width = mask.cols, height = mask.rows;
    const double points = cv::countNonZero(mask), all = double(mask.total());
    if (points < .004 * all || points > .93 * all) return 0;

    const cv::Mat strength = edgeStrength(lab);
    cv::Mat inner;
    cv::erode(mask, inner, cv::Mat::ones(3, 3, CV_8U), {-1, -1}, 1, cv::BORDER_REPLICATE);
    double onEdges = 0, length = 0;
    for (int y = 1; y < height - 1; ++y) {
        for (int x = 1; x < width - 1; ++x) {
            if (!mask.at<uchar>(y, x) || inner.at<uchar>(y, x)) continue;
            ++length;
            // Capped for each point, so a very strong edge on one side cannot make up for a
            // missing one on another.
            onEdges += std::min(1.f, strength.at<float>(y, x) / 60);
        }
    }
    const int reach = std::max(3, width / 24);
    cv::Mat wide;
    cv::dilate(mask, wide, cv::Mat::ones(2 * reach + 1, 2 * reach + 1, CV_8U));
    const cv::Mat ring = wide - mask;
    const double around = cv::countNonZero(ring);
    if (length < 8 || around == 0) return 0;

    const cv::Mat colors = oneRowEach(lab);
    const ColorMixture subject(colors, oneRowEach(mask), 5), ground(colors, oneRowEach(ring), 5);
    if (subject.isEmpty() || ground.isEmpty()) return 0;
    double rightInside = 0, rightAround = 0;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const bool isInside = mask.at<uchar>(y, x), isAround = ring.at<uchar>(y, x);
            if (!isInside && !isAround) continue;
            const auto& color = lab.at<cv::Vec3f>(y, x);
            const bool looksInside = subject.likelihood(color) > ground.likelihood(color);
            if (isInside)
                rightInside += looksInside;
            else
                rightAround += !looksInside;
        }
    }
    // Things seldom touch the rim. People do, at the lower edge.
    const double touches =
        cv::countNonZero(mask.col(0)) + cv::countNonZero(mask.col(width - 1)) + 1.5 * cv::countNonZero(mask.row(0));
    // A product, so one bad part spoils the whole. With .9 of the inside and .8 of the ring
    // recognised the colours give .7, while mixtures that cannot tell the two apart give about 0.
    // A subject along the whole left side of a square picture keeps about 1 - 1.2 / 3 = .6.
    return onEdges / length * std::max(0., rightInside / points + rightAround / around - 1) *
           std::pow(points / all, .3) * std::max(.1, 1 - 1.2 * touches / (2 * height + width));
}

cv::Mat tidied(const cv::Mat& mask, const cv::Mat& seen) {
    cv::Mat result = mask.clone();
    for (const bool holes : {false, true}) {
        // Crumbs go first, so the ground they leave behind already belongs to the holes of the
        // second pass.
        const cv::Mat points = holes ? cv::Mat(~result) : result;
        cv::Mat labels, stats, centers;
        const int count = cv::connectedComponentsWithStats(points, labels, stats, centers, 8);
        double largest = 0;
        for (int i = 1; i < count; ++i)
            largest = std::max(largest, double(stats.at<int>(i, cv::CC_STAT_AREA)));
        for (int i = 1; i < count; ++i) {
            const double area = stats.at<int>(i, cv::CC_STAT_AREA), all = double(mask.total());
            const cv::Mat part = labels == i;
            const double chance = cv::mean(seen, part)[0];
            // What the subject surrounds is often a part of it that has the colours of the ground.
            const cv::Rect place(stats.at<int>(i, cv::CC_STAT_LEFT), stats.at<int>(i, cv::CC_STAT_TOP),
                                 stats.at<int>(i, cv::CC_STAT_WIDTH), stats.at<int>(i, cv::CC_STAT_HEIGHT));
            const bool isEnclosed = place.x > 0 && place.y > 0 && place.br().x < mask.cols && place.br().y < mask.rows;
            // Beside a largest part of 10000 points, one of 250 goes in any case, one of 1500 only
            // with a mean chance below .45, and one of 2500 stays. Holes are measured against the
            // whole picture instead, and the smallest are filled whatever their chance.
            const bool goes = holes ? (isEnclosed && area < .1 * all && chance > .4) ||
                                          (area < .01 * all && chance > .5) || area < .002 * all
                                    : area < .03 * largest || (area < .2 * largest && chance < .45);
            if (goes) result.setTo(holes ? 255 : 0, part);
        }
    }
    return result;
}
