/*
 * Scales a mask as a grey picture with cubic interpolation; without a mask or a positive size the
 * answer is a null image.
 */
#include "platform/vision/ResizedMask.h"

QImage resizedMask(const QImage& mask, int width, int height) {
    if (mask.isNull() || width <= 0 || height <= 0) return {};
    cv::Mat result;
    cv::resize(grayMatrix(mask), result, {width, height}, 0, 0, cv::INTER_CUBIC);
    return grayImage(result);
}
