#include "platform/vision/ObjectRemoval.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/JoinedPatches.h"
#include "platform/vision/MissedRim.h"
#include "platform/vision/PatchSources.h"
#include "platform/vision/SubjectNetwork.h"

#include <opencv2/photo.hpp>

#include <array>

namespace {

// A large place is worked out in a smaller picture. What is kept of that is where each point comes from: so the result
// is as sharp as the photo.
constexpr int workingSide = 900;

cv::Mat matrixOf(QImage& image, int type) {
    return {image.height(), image.width(), type, image.bits(), std::size_t(image.bytesPerLine())};
}

// `scale` points become one. Points of the hole don't count.
cv::Mat reduced(const cv::Mat& picture, const cv::Mat& hole, int scale) {
    const cv::Size size(picture.cols / scale, picture.rows / scale);
    cv::Mat known, colors, result;
    cv::cvtColor(~hole, known, cv::COLOR_GRAY2BGR);
    known.convertTo(known, CV_32F, 1 / 255.);
    picture.convertTo(colors, CV_32F);
    cv::resize(colors.mul(known), colors, size, 0, 0, cv::INTER_AREA);
    cv::resize(known, known, size, 0, 0, cv::INTER_AREA);
    cv::Mat(colors / cv::max(known, 1e-3f)).convertTo(result, CV_8U);
    return result;
}

// People and other things beside the hole: no copies of them are wanted in it.
cv::Mat others(const cv::Mat& picture, const cv::Mat& hole) {
    const std::array names{QStringLiteral("people"), QStringLiteral("things")};
    std::array<cv::Mat, names.size()> seen;
    cv::parallel_for_({0, int(names.size())}, [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i)
            seen[std::size_t(i)] = SubjectNetwork(names[std::size_t(i)]).look(picture);
    });
    cv::Mat result = cv::Mat::zeros(hole.size(), CV_8U), rim, things = (seen[0] + seen[1]) / 2 > .5, parts, stats, centers;
    const int reach = std::max(1, std::max(hole.cols, hole.rows) / 100);
    cv::dilate(things, things, cv::Mat::ones(2 * reach + 1, 2 * reach + 1, CV_8U));
    things &= ~hole;
    cv::dilate(hole, rim, cv::Mat::ones(3, 3, CV_8U));
    rim -= hole;
    const int count = cv::connectedComponentsWithStats(things, parts, stats, centers);
    for (int i = 1; i < count; ++i) {
        constexpr double crumb = .003, mostContact = .3;
        if (stats.at<int>(i, cv::CC_STAT_AREA) < crumb * double(hole.total())) continue;
        const cv::Mat part = parts == i;
        // Whoever takes a spot off a face wants more of the face.
        if (cv::countNonZero(part & rim) < mostContact * cv::countNonZero(rim)) result |= part;
    }
    return result;
}

// With sides that can be divided by `scale`.
cv::Mat extended(const cv::Mat& picture, int scale) {
    const auto missing = [&](int side) { return (scale - side % scale) % scale; };
    cv::Mat result;
    cv::copyMakeBorder(picture, result, 0, missing(picture.rows), 0, missing(picture.cols), cv::BORDER_REPLICATE);
    return result;
}

cv::Mat filled(const cv::Mat& whole, const cv::Mat& wholeHole) {
    const int scale = (std::max(whole.cols, whole.rows) + workingSide - 1) / workingSide;
    const cv::Mat picture = extended(whole, scale), hole = extended(wholeHole, scale);
    cv::Mat small = picture, smallHole = hole;
    if (scale > 1) {
        small = reduced(picture, hole, scale);
        cv::resize(hole, smallHole, small.size(), 0, 0, cv::INTER_AREA);
        smallHole = smallHole > 0;
    }
    cv::Mat_<cv::Point> sources = patchSources(small, smallHole, others(small, smallHole));
    if (sources.empty()) sources = patchSources(small, smallHole, cv::Mat::zeros(smallHole.size(), CV_8U));
    cv::Mat result;
    if (sources.empty()) {
        cv::inpaint(whole, wholeHole, result, 5, cv::INPAINT_TELEA);
        return result;
    }
    const cv::Mat joined = joinedPatches(small, smallHole, sources);
    if (scale == 1) return joined;

    // By how much the light differs between a place and where it comes from.
    cv::Mat lift(small.size(), CV_32FC3, cv::Scalar::all(0)), soft;
    for (int y = 0; y < lift.rows; ++y) {
        for (int x = 0; x < lift.cols; ++x) {
            if (const cv::Point source = sources(y, x); source.x >= 0)
                lift.at<cv::Vec3f>(y, x) = cv::Vec3f(joined.at<cv::Vec3b>(y, x)) - cv::Vec3f(small.at<cv::Vec3b>(source));
        }
    }
    cv::resize(lift, lift, picture.size(), 0, 0, cv::INTER_LINEAR);
    cv::resize(joined, soft, picture.size(), 0, 0, cv::INTER_CUBIC);
    result = picture.clone();
    cv::parallel_for_({0, result.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            for (int x = 0; x < result.cols; ++x) {
                if (!hole.at<uchar>(y, x)) continue;
                const cv::Point source = sources(y / scale, x / scale) * scale + cv::Point(x % scale, y % scale);
                const bool isKnown = source.x >= 0 && source.y >= 0 && !hole.at<uchar>(source);
                result.at<cv::Vec3b>(y, x) =
                    isKnown ? cv::Vec3b(cv::Vec3f(picture.at<cv::Vec3b>(source)) + lift.at<cv::Vec3f>(y, x))
                            : soft.at<cv::Vec3b>(y, x);
            }
        }
    });
    return result(cv::Rect({}, whole.size()));
}

} // namespace

Ref<CGImage> withoutObject(const Ref<CGImage>& photo, const Ref<CGImage>& mask) {
    const cv::Mat colors = opaqueColors(photo->pixels());
    cv::Mat hole;
    cv::resize(grayMatrix(mask->pixels()), hole, colors.size(), 0, 0, cv::INTER_LINEAR);
    hole = hole > 127;
    if (cv::countNonZero(hole) == 0) return photo;
    hole = withMissedRim(colors, hole);
    const cv::Mat result = filled(colors, hole);
    QImage image(result.cols, result.rows, QImage::Format_RGB32);
    if (image.isNull()) throw std::bad_alloc();
    cv::cvtColor(result, matrixOf(image, CV_8UC4), cv::COLOR_BGR2BGRA);
    return make<CGImage>(image);
}
