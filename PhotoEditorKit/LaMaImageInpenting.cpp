/*
 * Sends a photo and its masks through a model from the bundle, away from the main thread, and
 * hands the new photo back on the main queue. Inputs go by name, and those that are nothing are
 * left out.
 */
#include "PhotoEditorKit/LaMaImageInpenting.h"

#include "platform/foundation/Bundle.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/MLModel.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

MLFeatureValue buffer(const Ref<UIImage>& image) {
    return {.multiArray = {}, .imageBuffer = make<CVPixelBuffer>(image->cgImage()->pixels())};
}

} // namespace

// A model that was missing may have come meanwhile.
const Ref<MLModel>& LaMaImageInpenting::model() {
    // Only success is remembered, so each call after a failure tries again. An error from loading
    // is replaced by the one below.
    if (loaded) return loaded;
    const auto url = Bundle::main().url(modelName(), u"mlmodelc"_s);
    try {
        if (url) loaded = MLModel::load(*url);
    } catch (const Error&) {
    }
    if (!loaded) throw Error(u"Inpaint"_s, -3, u"LaMa model failed to load"_s);
    return loaded;
}

void LaMaImageInpenting::inpaint(const Ref<UIImage>& image, const Ref<UIImage>& mask, const Ref<UIImage>& spared,
                                 const Ref<UIImage>& original, Completion completion) {
    // Holding itself keeps the object and its model alive until the work is through, even if the
    // caller lets go.
    workQueue.async([=, self = Ref(this), completion = std::move(completion)] {
        // Stays null on any failure, while the error is set only for an Error. So the completion
        // has to look at the image to know how it went.
        Ref<UIImage> result;
        std::optional<Error> failure;
        try {
            std::map<QString, MLFeatureValue> values{{u"image"_s, buffer(image)}, {u"mask"_s, buffer(mask)}};
            if (spared) values.emplace(u"spared"_s, buffer(spared));
            if (original) values.emplace(u"original"_s, buffer(original));
            const auto input = make<MLDictionaryFeatureProvider>(std::move(values));
            const auto output = self->model()->prediction(input)->featureValue(u"output"_s);
            result = make<UIImage>(output.imageBuffer->image());
        } catch (const Error& error) {
            failure = error;
        } catch (const std::exception&) {
            // Memory does not hold the photo once more. Whoever asked has words for that.
        }
        DispatchQueue::main().async([=] { completion(result, failure); });
    });
}
