#include "platform/vision/RemovalModel.h"

#include "platform/foundation/Error.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/ObjectRemoval.h"

Ref<MLFeatureProvider> removalModel(const MLFeatureProvider& input) {
    const auto image = input.featureValue(QStringLiteral("image")).imageBuffer,
               mask = input.featureValue(QStringLiteral("mask")).imageBuffer;
    if (!image || !mask)
        throw Error(QStringLiteral("MLModel"), 1, QStringLiteral("The model needs an \"image\" and a \"mask\"."));
    const auto output = make<CVPixelBuffer>(withoutObject(image->image(), mask->image())->pixels());
    return make<MLDictionaryFeatureProvider>(
        std::map<QString, MLFeatureValue>{{QStringLiteral("output"), {.multiArray = {}, .imageBuffer = output}}});
}
