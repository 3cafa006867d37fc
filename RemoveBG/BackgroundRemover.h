#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

class MLMultiArray;
class UIImage;

// Finds what a photo is about. A mask is opaque and grey: white is to be kept, black to be cut away, edges are soft.
// Whoever uses it turns its brightness into alpha and stretches it over the photo.
class BackgroundRemover {
public:
    class RemoverError : public Error {
    public:
        enum Kind { badImage, objectNotFound, badResponse };

        explicit RemoverError(Kind kind);
    };

    // `output` are the numbers of the model, or none where no model was asked.
    using Completion = std::function<void(const Ref<UIImage>& mask, const Ref<MLMultiArray>& output)>;

    // The following three work on the caller's thread and call the completion once, before they return; or they throw,
    // and never call it. The mask has a pixel for each point of the photo.
    static void removeBackgroundWithModel(const Ref<UIImage>& image, const Completion& completion);
    static void removeBackground(const Ref<UIImage>& image, const Completion& completion);
    static void segmentPerson(const Ref<UIImage>& image, const Completion& completion);

    // For the main loop, which goes on meanwhile.
    static Task<Ref<UIImage>> liftSubjectMask(Ref<UIImage> image);
};
