#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"

using namespace Qt::StringLiterals;

class MLModel;
class UIImage;

// Takes things out of photos, one after the other.
class LaMaImageInpenting final : public Object {
public:
    using Completion = std::function<void(const Ref<UIImage>& image, const std::optional<Error>& error)>;

    // The mask is white where something has to go, `spared` where something stays in any case. `original` is the photo
    // before anything went. Both may be nothing. Answers on the main queue.
    void inpaint(const Ref<UIImage>& image, const Ref<UIImage>& mask, const Ref<UIImage>& spared,
                 const Ref<UIImage>& original, Completion completion);

    // What the model is called in the bundle.
    static QString modelName() { return u"LaMaFP16_1024"_s; }

private:
    const Ref<MLModel>& model();

    const DispatchQueue workQueue{"LaMaImageInpenting"};
    // For the work queue alone.
    Ref<MLModel> loaded;
};
