/*
 * Answers a model's prediction with the subject mask: the normalised input becomes an ordinary
 * picture again, `subjectMask` finds what stands out, and its bytes go back as chances from 0 to 1
 * in the input's height and width. Input of the wrong shape and a picture without a subject both
 * end in an Error, told apart by code.
 */
#include "platform/vision/SubjectModel.h"

#include "platform/foundation/Error.h"
#include "platform/graphics/CGImage.h"
#include "platform/vision/MLMultiArray.h"
#include "platform/vision/SubjectMask.h"

#include <array>

using namespace Qt::StringLiterals;

Ref<MLFeatureProvider> subjectModel(const MLFeatureProvider& input) {
    constexpr std::array means{123.675f, 116.28f, 103.53f}, deviations{58.395f, 57.12f, 57.375f};
    const auto array = input.featureValue(u"input1"_s).multiArray;
    // Without an array the shape stays empty, so the size test below fails first and neither
    // `shape[0]` nor `array` is touched.
    const auto shape = array ? array->shape() : std::vector<int>();
    if (shape.size() != 4 || shape[0] != 1 || shape[1] != 3 || array->count() == 0)
        throw Error(u"MLModel"_s, 1, u"The model needs a picture as \"input1\"."_s);

    const int height = shape[2], width = shape[3];
    const std::size_t plane = std::size_t(width) * std::size_t(height);
    QImage picture(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y) {
        auto* row = reinterpret_cast<QRgb*>(picture.scanLine(y));
        for (int x = 0; x < width; ++x) {
            // Channels lie in whole planes, red first: a pixel's green is `plane` floats after its
            // red.
            const float* sample = array->data() + std::size_t(y) * std::size_t(width) + std::size_t(x);
            const auto channel = [&](std::size_t i) {
                // Rounds and clamps: a red sample of 0 gives 124, one of 3 gives 298.86 and stays
                // at 255.
                return cv::saturate_cast<uchar>(sample[i * plane] * deviations[i] + means[i]);
            };
            row[x] = qRgb(channel(0), channel(1), channel(2));
        }
    }
    const auto mask = subjectMask(make<CGImage>(picture));
    if (!mask) throw Error(u"MLModel"_s, 2, u"Nothing stands out in this picture."_s);

    const auto answer = make<MLMultiArray>(std::vector{1, 1, height, width});
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            answer->data()[std::size_t(y) * std::size_t(width) + std::size_t(x)] =
                float(mask->pixels().constScanLine(y)[x]) / 255;
    return make<MLDictionaryFeatureProvider>(
        std::map<QString, MLFeatureValue>{{u"2169"_s, {.multiArray = answer, .imageBuffer = {}}}});
}
