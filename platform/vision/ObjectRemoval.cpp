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

// Where every point of the hole comes from; -1 elsewhere, or nothing when there is nowhere to take it from.
cv::Mat sourcesFor(const cv::Mat& picture, const cv::Mat& hole) {
    const cv::Mat sources = patchSources(picture, hole, others(picture, hole));
    return sources.empty() ? patchSources(picture, hole, cv::Mat::zeros(hole.size(), CV_8U)) : sources;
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

// A part of a photo in which `scale` points a side are one.
struct Small {
    QSize size;
    int scale;

    explicit Small(QSize part)
        : scale((std::max(part.width(), part.height()) + workingSide - 1) / workingSide) {
        size = {(part.width() + scale - 1) / scale, (part.height() + scale - 1) / scale};
    }

    QImage picture(const QImage& part) const {
        const cv::Mat pixels(part.height(), part.width(), CV_8UC4, const_cast<uchar*>(part.constBits()),
                             std::size_t(part.bytesPerLine()));
        cv::Mat whole;
        cv::copyMakeBorder(pixels, whole, 0, size.height() * scale - pixels.rows, 0, size.width() * scale - pixels.cols,
                           cv::BORDER_REPLICATE);
        QImage result(size, part.format());
        if (result.isNull()) throw std::bad_alloc();
        cv::resize(whole,
                   cv::Mat(size.height(), size.width(), CV_8UC4, result.bits(), std::size_t(result.bytesPerLine())),
                   {size.width(), size.height()}, 0, 0, cv::INTER_AREA);
        return result;
    }

    // What of a mask lies over the part that begins at `corner` of the photo.
    cv::Mat mask(const cv::Mat& whole, QPoint corner, QSize photo) const {
        const double across = double(whole.cols) / photo.width(), down = double(whole.rows) / photo.height();
        // Middles of points lie on each other.
        const cv::Matx23d place(scale * across, 0, (corner.x() + scale / 2.) * across - .5, //
                                0, scale * down, (corner.y() + scale / 2.) * down - .5);
        cv::Mat result;
        cv::warpAffine(whole, result, place, {size.width(), size.height()}, cv::INTER_LINEAR | cv::WARP_INVERSE_MAP,
                       cv::BORDER_REPLICATE);
        return result > 127;
    }
};

// Between four points of the small picture, as far as they lie in the hole.
cv::Vec3f between(const cv::Mat_<cv::Vec3f>& values, const cv::Mat& hole, double x, double y) {
    const int left = int(std::floor(x)), top = int(std::floor(y));
    cv::Vec3f sum;
    float weights = 0;
    for (const int row : {top, top + 1}) {
        for (const int column : {left, left + 1}) {
            if (row < 0 || column < 0 || row >= hole.rows || column >= hole.cols || !hole.at<uchar>(row, column))
                continue;
            const float weight = float((1 - std::abs(x - column)) * (1 - std::abs(y - row)));
            sum += values(row, column) * weight;
            weights += weight;
        }
    }
    return weights > 0 ? sum * (1 / weights) : sum;
}

QRgb lifted(QRgb color, const cv::Vec3f& lift) {
    const int opacity = qAlpha(color);
    const auto channel = [&](int value, float more) {
        return std::clamp(int(std::lround(float(value) + more * float(opacity) / 255)), 0, opacity);
    };
    return qRgba(channel(qRed(color), lift[2]), channel(qGreen(color), lift[1]), channel(qBlue(color), lift[0]),
                 opacity);
}

} // namespace

Ref<CGImage> withoutObject(const Ref<CGImage>& photo, const Ref<CGImage>& mask) {
    QImage result = photo->isGray() ? photo->pixels().convertToFormat(QImage::Format_RGB32) : photo->pixels();
    const cv::Mat painted = grayMatrix(mask->pixels()) > 127;
    const QRect window = surroundings(painted, result.rect());
    if (window.isEmpty()) return photo;

    const QImage before = result.copy(window);
    const Small small(window.size());
    const cv::Mat colors = opaqueColors(small.picture(before));
    const cv::Mat hole = withMissedRim(colors, small.mask(painted, window.topLeft(), result.size()));
    const cv::Mat_<cv::Point> sources = sourcesFor(colors, hole);
    cv::Mat filled;
    if (sources.empty()) {
        cv::inpaint(colors, hole, filled, 5, cv::INPAINT_TELEA);
    } else {
        filled = joinedPatches(colors, hole, sources);
    }
    // By how much the light differs between a place and where it comes from. What comes from nowhere is all light.
    const auto sourceOf = [&](int x, int y) { return sources.empty() ? cv::Point(-1, -1) : sources(y, x); };
    cv::Mat_<cv::Vec3f> lift(hole.size(), cv::Vec3f());
    for (int y = 0; y < lift.rows; ++y) {
        for (int x = 0; x < lift.cols; ++x) {
            if (!hole.at<uchar>(y, x)) continue;
            const cv::Point source = sourceOf(x, y);
            lift(y, x) = cv::Vec3f(filled.at<cv::Vec3b>(y, x)) -
                         (source.x < 0 ? cv::Vec3f() : cv::Vec3f(colors.at<cv::Vec3b>(source)));
        }
    }
    result.detach();
    if (result.isNull()) throw std::bad_alloc();
    uchar* const bits = result.bits();
    cv::parallel_for_({0, window.height()}, [&](const cv::Range& rows) {
        const int scale = small.scale;
        for (int y = rows.start; y < rows.end; ++y) {
            auto* row = reinterpret_cast<QRgb*>(bits + result.bytesPerLine() * (window.y() + y)) + window.x();
            for (int x = 0; x < window.width(); ++x) {
                if (!hole.at<uchar>(y / scale, x / scale)) continue;
                const cv::Point source = sourceOf(x / scale, y / scale);
                QRgb color = qRgb(0, 0, 0);
                if (source.x >= 0) {
                    const int fromX = std::min(source.x * scale + x % scale, before.width() - 1),
                              fromY = std::min(source.y * scale + y % scale, before.height() - 1);
                    color = reinterpret_cast<const QRgb*>(before.constScanLine(fromY))[fromX];
                }
                row[x] = lifted(color, between(lift, hole, (x + .5) / scale - .5, (y + .5) / scale - .5));
            }
        }
    });
    return make<CGImage>(result);
}
