#include "platform/vision/VNInstanceMaskObservation.h"

#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/TouchingParts.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr int labelSide = 512;
constexpr int mostInstances = 200;

// All four channels at once.
QRgb multiplied(QRgb color, uint part) {
    const auto two = [part](uint channels) {
        const uint product = channels * part + 0x800080;
        return ((product + ((product >> 8) & 0xff00ff)) >> 8) & 0xff00ff;
    };
    return two(color & 0xff00ff) | two((color >> 8) & 0xff00ff) << 8;
}

// A number for each thing, from 1 on.
int numberThings(const cv::Mat& there, cv::Mat& things) {
    cv::Mat stats, centers;
    const int separate = cv::connectedComponentsWithStats(there, things, stats, centers, 8);
    constexpr int leastToPart = 2000;
    constexpr double narrowing = 1.5;
    int count = separate;
    for (int thing = 1; thing < separate; ++thing) {
        if (stats.at<int>(thing, cv::CC_STAT_AREA) < leastToPart) continue;
        const cv::Mat parts = partsThatTouch(things == thing, narrowing);
        if (parts.empty()) continue;
        double last = 0;
        cv::minMaxLoc(parts, nullptr, &last);
        for (int part = 2; part <= int(last); ++part)
            things.setTo(count++, parts == part);
    }
    return count;
}

} // namespace

VNInstanceMaskObservation::VNInstanceMaskObservation(const Ref<CGImage>& mask)
    : mask(mask) {
    const cv::Mat there = fitted(grayMatrix(mask->pixels()), labelSide) > 127;
    cv::Mat parts;
    const int count = numberThings(there, parts);
    std::vector<int> areas(std::size_t(count), 0);
    for (int y = 0; y < parts.rows; ++y)
        for (int x = 0; x < parts.cols; ++x)
            ++areas[std::size_t(parts.at<int>(y, x))];
    const int largest = std::max(1, count > 1 ? *std::max_element(areas.begin() + 1, areas.end()) : 1);

    // Crumbs are no things of their own: they go with the nearest one.
    std::vector<uchar> numbers(std::size_t(count), 0);
    for (int part = 1; part < count && int(instances.size()) < mostInstances; ++part) {
        if (areas[std::size_t(part)] * 50 < largest) continue;
        numbers[std::size_t(part)] = uchar(instances.size() + 1);
        instances.insert(int(instances.size()) + 1);
    }
    cv::Mat numbered(there.size(), CV_8U);
    for (int y = 0; y < there.rows; ++y)
        for (int x = 0; x < there.cols; ++x)
            numbered.at<uchar>(y, x) = numbers[std::size_t(parts.at<int>(y, x))];

    cv::Mat distances, regions, owners(there.size(), CV_8U, cv::Scalar(0));
    cv::distanceTransform(numbered == 0, distances, regions, cv::DIST_L2, 5, cv::DIST_LABEL_CCOMP);
    std::vector<uchar> owner(there.total() + 1, 0);
    for (int y = 0; y < there.rows; ++y)
        for (int x = 0; x < there.cols; ++x)
            if (const uchar number = numbered.at<uchar>(y, x)) owner[std::size_t(regions.at<int>(y, x))] = number;
    for (int y = 0; y < there.rows; ++y)
        for (int x = 0; x < there.cols; ++x)
            owners.at<uchar>(y, x) = owner[std::size_t(regions.at<int>(y, x))];

    nearest = grayImage(owners);
    owners.setTo(0, ~there);
    labels = make<CVPixelBuffer>(grayImage(owners));
}

Ref<CGImage> VNInstanceMaskObservation::maskOf(const std::set<int>& wanted) const {
    if (wanted == instances) return mask;
    QImage result = mask->pixels().copy();
    for (int y = 0; y < result.height(); ++y) {
        const uchar* owners = nearest.constScanLine(int(qint64(y) * nearest.height() / result.height()));
        uchar* row = result.scanLine(y);
        for (int x = 0; x < result.width(); ++x) {
            if (row[x] && !wanted.contains(owners[qint64(x) * nearest.width() / result.width()])) row[x] = 0;
        }
    }
    return make<CGImage>(result);
}

Ref<CVPixelBuffer> VNInstanceMaskObservation::scaledMask(const std::set<int>& wanted,
                                                         const VNImageRequestHandler&) const {
    return make<CVPixelBuffer>(maskOf(wanted)->pixels());
}

Ref<CVPixelBuffer> VNInstanceMaskObservation::maskedImage(const std::set<int>& wanted,
                                                          const VNImageRequestHandler& handler, bool isCropped) const {
    const auto shown = maskOf(wanted);
    QImage image = handler.photo()->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        const uchar* covers = shown->pixels().constScanLine(y);
        for (int x = 0; x < image.width(); ++x)
            row[x] = multiplied(row[x], covers[x]);
    }
    if (isCropped) {
        const cv::Rect extent = cv::boundingRect(grayMatrix(shown->pixels()));
        image = image.copy(extent.x, extent.y, std::max(1, extent.width), std::max(1, extent.height));
    }
    return make<CVPixelBuffer>(image);
}
