/*
 * Carries pictures between QImage and cv::Mat, and holds small steps on colours and masks that the
 * thing finder builds on. Matrices are first laid over the bytes of a QImage without a copy, then
 * converted or cloned, so that no result points into an image that is gone. Masks are one byte a
 * point, 0 for outside.
 */
#include "platform/vision/OpenCV.h"

cv::Mat opaqueColors(const QImage& picture) {
    QImage opaque = picture;
    if (picture.format() == QImage::Format_ARGB32_Premultiplied) {
        opaque = QImage(picture.size(), QImage::Format_RGB32);
        opaque.fill(Qt::gray);
        QPainter(&opaque).drawImage(0, 0, picture);
    }
    const bool isGray = opaque.format() == QImage::Format_Grayscale8;
    const cv::Mat pixels(opaque.height(), opaque.width(), isGray ? CV_8U : CV_8UC4,
                         const_cast<uchar*>(opaque.constBits()), std::size_t(opaque.bytesPerLine()));
    cv::Mat colors;
    cv::cvtColor(pixels, colors, isGray ? cv::COLOR_GRAY2BGR : cv::COLOR_BGRA2BGR);
    return colors;
}

cv::Mat inLab(const cv::Mat& picture) {
    cv::Mat lab;
    // For floats, the conversion to Lab expects colours from 0 to 1, not to 255.
    picture.convertTo(lab, CV_32F, 1 / 255.);
    cv::cvtColor(lab, lab, cv::COLOR_BGR2Lab);
    return lab;
}

QImage grayImage(const cv::Mat& mask) {
    QImage image(mask.cols, mask.rows, QImage::Format_Grayscale8);
    if (image.isNull()) throw std::bad_alloc();
    // Size and type match, so copyTo writes into the image's own bytes. Its rows may be padded,
    // hence the stride.
    mask.copyTo(cv::Mat(mask.rows, mask.cols, CV_8U, image.bits(), std::size_t(image.bytesPerLine())));
    return image;
}

cv::Mat grayMatrix(const QImage& mask) {
    const QImage gray = mask.convertToFormat(QImage::Format_Grayscale8);
    return cv::Mat(gray.height(), gray.width(), CV_8U, const_cast<uchar*>(gray.constBits()),
                   std::size_t(gray.bytesPerLine()))
        .clone();
}

cv::Mat fitted(const cv::Mat& picture, int side) {
    const double scale = double(side) / std::max(picture.cols, picture.rows);
    // This shares its points with the argument: clone before writing to it.
    if (scale >= 1) return picture;
    cv::Mat small;
    // 4000 x 3000 with side 200 becomes 200 x 150. A very thin picture keeps at least one point.
    const cv::Size size(std::max(1, int(picture.cols * scale + .5)), std::max(1, int(picture.rows * scale + .5)));
    cv::resize(picture, small, size, 0, 0, cv::INTER_AREA);
    return small;
}

cv::Mat softened(const cv::Mat& colors, const cv::Mat& hole, double softness) {
    cv::Mat known, share, all;
    cv::Mat(~hole).convertTo(known, CV_32F, 1 / 255.);
    cv::merge(std::vector(3, known), known);
    cv::GaussianBlur(known, share, {}, softness);
    cv::GaussianBlur(colors.mul(known), all, {}, softness);
    // Dividing by the blurred share of known points undoes the darkening by the hole: where half
    // is known and of value 80, 40 / .5 is 80 again. The lower limit avoids dividing by zero deep
    // inside, where the result fades to black.
    return all / cv::max(share, 1e-3);
}

cv::Rect partAround(cv::Point point, double part, cv::Size picture) {
    const int side = std::max(1, int(part * std::max(picture.width, picture.height)));
    const cv::Size size(std::min(side, picture.width), std::min(side, picture.height));
    // In a width of 1000, a side of 250 around x = 950 would start at 825; it is moved back to
    // 750.
    return {{std::clamp(point.x - size.width / 2, 0, picture.width - size.width),
             std::clamp(point.y - size.height / 2, 0, picture.height - size.height)},
            size};
}

double deepest(const cv::Mat& mask) {
    cv::Mat depth;
    cv::distanceTransform(mask, depth, cv::DIST_L2, 5);
    double result = 0;
    cv::minMaxLoc(depth, nullptr, &result);
    return result;
}

cv::Mat partsIn(const cv::Mat& place, const cv::Mat& mask, double share, int connectivity) {
    cv::Mat_<int> parts;
    const auto count = std::size_t(cv::connectedComponents(mask, parts, connectivity));
    std::vector<int> all(count), inside(count);
    for (int y = 0; y < parts.rows; ++y) {
        for (int x = 0; x < parts.cols; ++x) {
            const auto part = std::size_t(parts(y, x));
            ++all[part];
            if (place.at<uchar>(y, x)) ++inside[part];
        }
    }
    cv::Mat result = mask.clone();
    for (int y = 0; y < parts.rows; ++y) {
        for (int x = 0; x < parts.cols; ++x) {
            const auto part = std::size_t(parts(y, x));
            // With a share of 0, one common point is enough to stay. With .5, 5 of 10 points go, 6
            // stay. Part 0 is the background, which is 0 already.
            if (inside[part] <= share * all[part]) result.at<uchar>(y, x) = 0;
        }
    }
    return result;
}
