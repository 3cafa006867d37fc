#pragma once

#include "platform/foundation/Task.h"
#include "platform/vision/VNInstanceMaskObservation.h"

class UIImage;

// What was learnt about a photo.
class ImageAnalysis : public Object {
public:
    ImageAnalysis(const Ref<VNImageRequestHandler>& handler, const Ref<VNInstanceMaskObservation>& subjects)
        : handler(handler)
        , subjects(subjects) {}

    const Ref<VNImageRequestHandler> handler;
    // Nothing when nothing stands out.
    const Ref<VNInstanceMaskObservation> subjects;
};

// Looks at photos in the background, for screens that wait on the main loop.
class ImageAnalyzer : public Object {
public:
    Task<Ref<ImageAnalysis>> analyze(Ref<UIImage> image) const;
};

// Hands out the subjects of an analysed photo, which has some.
class ImageAnalysisInteraction : public Object {
public:
    Ref<ImageAnalysis> analysis;

    // Them alone, each at its place: as large as the photo and clear around them.
    Task<Ref<UIImage>> image() const;
};
