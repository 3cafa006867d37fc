/*
 * Unpacks the pictures of a request, has withoutObject() take the object out, and wraps what comes
 * back as the feature "output".
 */
#include "platform/vision/RemovalModel.h"

#include "platform/foundation/Error.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/ObjectRemoval.h"

using namespace Qt::StringLiterals;

Ref<MLFeatureProvider> removalModel(const MLFeatureProvider& input) {
    const auto image = input.featureValue(u"image"_s).imageBuffer, mask = input.featureValue(u"mask"_s).imageBuffer;
    // Both are dereferenced below, so they are checked first; the other two pictures may be
    // missing.
    if (!image || !mask) throw Error(u"MLModel"_s, 1, u"The model needs an \"image\" and a \"mask\"."_s);
    const auto picture = [&](const QString& name) {
        const auto buffer = input.featureValue(name).imageBuffer;
        // A feature without a picture is passed on as null.
        return buffer ? buffer->image() : nullptr;
    };
    const auto output = make<CVPixelBuffer>(
        withoutObject(image->image(), mask->image(), picture(u"spared"_s), picture(u"original"_s))->pixels());
    return make<MLDictionaryFeatureProvider>(
        std::map<QString, MLFeatureValue>{{u"output"_s, {.multiArray = {}, .imageBuffer = output}}});
}
