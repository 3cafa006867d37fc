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
    cv::Mat result = cv::Mat::zeros(hole.size(), CV_8U), rim, things = (seen[0] + seen[1]) / 2 > .5, parts, stats,
            centers;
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

// Where every point of the hole comes from; -1 elsewhere, or nothing when there is nowhere to take it from.
cv::Mat_<cv::Point> sourcesFor(const cv::Mat& picture, const cv::Mat& hole) {
    const cv::Mat sources = patchSources(picture, hole, others(picture, hole));
    return sources.empty() ? patchSources(picture, hole, cv::Mat::zeros(hole.size(), CV_8U)) : sources;
}

// Fills the hole. `alpha` goes along, if there is any.
void fill(cv::Mat& whole, const cv::Mat& wholeHole, cv::Mat& wholeAlpha) {
    const int scale = (std::max(whole.cols, whole.rows) + workingSide - 1) / workingSide;
    const cv::Mat picture = extended(whole, scale), hole = extended(wholeHole, scale);
    const cv::Mat alpha = wholeAlpha.empty() ? wholeAlpha : extended(wholeAlpha, scale);
    cv::Mat small = picture, smallHole = hole;
    if (scale > 1) {
        small = reduced(picture, hole, scale);
        cv::resize(hole, smallHole, small.size(), 0, 0, cv::INTER_AREA);
        smallHole = smallHole > 0;
    }
    const cv::Mat_<cv::Point> sources = sourcesFor(small, smallHole);
    if (sources.empty()) {
        cv::inpaint(whole, wholeHole, whole, 5, cv::INPAINT_TELEA);
        return;
    }
    // By how much the light differs between a place and where it comes from.
    const cv::Mat joined = joinedPatches(small, smallHole, sources);
    cv::Mat lift(small.size(), CV_32FC3, cv::Scalar::all(0)), soft;
    for (int y = 0; y < lift.rows; ++y) {
        for (int x = 0; x < lift.cols; ++x) {
            if (const cv::Point source = sources(y, x); source.x >= 0)
                lift.at<cv::Vec3f>(y, x) =
                    cv::Vec3f(joined.at<cv::Vec3b>(y, x)) - cv::Vec3f(small.at<cv::Vec3b>(source));
        }
    }
    cv::resize(lift, lift, picture.size(), 0, 0, cv::INTER_LINEAR);
    cv::resize(joined, soft, picture.size(), 0, 0, cv::INTER_CUBIC);
    cv::parallel_for_({0, whole.rows}, [&](const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y) {
            for (int x = 0; x < whole.cols; ++x) {
                if (!hole.at<uchar>(y, x)) continue;
                const cv::Point source = sources(y / scale, x / scale) * scale + cv::Point(x % scale, y % scale);
                const bool isKnown = source.x >= 0 && source.y >= 0 && !hole.at<uchar>(source);
                whole.at<cv::Vec3b>(y, x) =
                    isKnown ? cv::Vec3b(cv::Vec3f(picture.at<cv::Vec3b>(source)) + lift.at<cv::Vec3f>(y, x))
                            : soft.at<cv::Vec3b>(y, x);
                if (!alpha.empty() && isKnown) wholeAlpha.at<uchar>(y, x) = alpha.at<uchar>(source);
            }
        }
    });
}

// What is white, and as much on each side as it is wide; in the pixels of the photo.
QRect surroundings(const cv::Mat& mask, const QRect& photo) {
    constexpr int least = 96;
    const cv::Rect box = cv::boundingRect(mask);
    if (box.empty()) return {};
    const double across = double(photo.width()) / mask.cols, down = double(photo.height()) / mask.rows;
    const QRect place(QPoint(int(box.x * across), int(box.y * down)),
                      QPoint(int(std::ceil(box.br().x * across)), int(std::ceil(box.br().y * down))));
    const int margin = std::max({least, place.width(), place.height()});
    return place.adjusted(-margin, -margin, margin, margin) & photo;
}

// The part of a mask that lies over the window, as large as that.
cv::Mat part(const cv::Mat& mask, const QRect& window, QSize photo) {
    const double across = double(photo.width()) / mask.cols, down = double(photo.height()) / mask.rows;
    // Middles of points lie on each other.
    const cv::Matx23d toMask(1 / across, 0, (window.x() + .5) / across - .5, 0, 1 / down,
                             (window.y() + .5) / down - .5);
    cv::Mat result;
    cv::warpAffine(mask, result, toMask, {window.width(), window.height()}, cv::INTER_LINEAR | cv::WARP_INVERSE_MAP,
                   cv::BORDER_REPLICATE);
    return result > 127;
}

} // namespace

Ref<CGImage> withoutObject(const Ref<CGImage>& photo, const Ref<CGImage>& mask) {
    const QImage pixels = photo->pixels();
    const cv::Mat painted = grayMatrix(mask->pixels()) > 127;
    const QRect window = surroundings(painted, pixels.rect());
    if (window.isEmpty()) return photo;

    const QImage before = pixels.copy(window);
    cv::Mat colors = opaqueColors(before), alpha;
    const cv::Mat hole = withMissedRim(colors, part(painted, window, pixels.size()));
    if (photo->hasAlpha()) {
        const cv::Mat all(before.height(), before.width(), CV_8UC4, const_cast<uchar*>(before.constBits()),
                          std::size_t(before.bytesPerLine()));
        cv::extractChannel(all, alpha, 3);
    }
    fill(colors, hole, alpha);

    QImage result = photo->isGray() ? pixels.convertToFormat(QImage::Format_RGB32) : pixels.copy();
    if (result.isNull()) throw std::bad_alloc();
    const QRgb ground = QColor(Qt::gray).rgb();
    for (int y = 0; y < window.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(result.scanLine(window.y() + y)) + window.x();
        for (int x = 0; x < window.width(); ++x) {
            if (!hole.at<uchar>(y, x)) continue;
            const cv::Vec3b& color = colors.at<cv::Vec3b>(y, x);
            const int opacity = alpha.empty() ? 255 : alpha.at<uchar>(y, x);
            // What shines through was seen on a ground.
            const auto own = [&](int value, int behind) {
                return std::clamp(value - behind * (255 - opacity) / 255, 0, opacity);
            };
            row[x] = qRgba(own(color[2], qRed(ground)), own(color[1], qGreen(ground)), own(color[0], qBlue(ground)),
                           opacity);
        }
    }
    return make<CGImage>(result);
}
