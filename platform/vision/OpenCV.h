#pragma once

// For the sources of this room: its headers, and all other rooms, know nothing of OpenCV.
#include <QImage>

#include <opencv2/core.hpp>
#include <opencv2/dnn.hpp>
#include <opencv2/imgproc.hpp>

#include <array>

// Blue, green, red. What is clear is grey, so that it looks like no thing of its own.
cv::Mat opaqueColors(const QImage& picture);

// From blue, green and red, as floats: distances are what the eye sees.
cv::Mat inLab(const cv::Mat& picture);

// One byte a pixel.
QImage grayImage(const cv::Mat& mask);
cv::Mat grayMatrix(const QImage& mask);

// Not longer than that on either side, never enlarged.
cv::Mat fitted(const cv::Mat& picture, int side);

// Three channels of floats, without what is in the hole.
cv::Mat softened(const cv::Mat& colors, const cv::Mat& hole, double softness);

// As long as that part of the picture, around a point, or beside it where the picture ends.
cv::Rect partAround(cv::Point point, double part, cv::Size picture);

// How far the innermost point of a mask lies from where that ends.
double deepest(const cv::Mat& mask);

// The connected parts of a mask that lie in a place, with more than that share of each.
cv::Mat partsIn(const cv::Mat& place, const cv::Mat& mask, double share, int connectivity = 8);

// Without a copy: a row for each point, a column for each channel.
inline cv::Mat oneRowEach(const cv::Mat& values) {
    return values.reshape(1, int(values.total()));
}

// From each point to those beside it.
inline const std::array<cv::Point, 4> neighbours{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
