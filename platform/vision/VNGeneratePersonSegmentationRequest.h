/*
 * Declares a request that looks for people and the observation that carries their mask. `perform`
 * replaces the results of the run before.
 */
#pragma once

#include "platform/vision/VNImageRequestHandler.h"

class CVPixelBuffer;

class VNPixelBufferObservation : public Object {
public:
    explicit VNPixelBufferObservation(const Ref<CVPixelBuffer>& pixelBuffer)
        : pixelBuffer(pixelBuffer) {}

    const Ref<CVPixelBuffer> pixelBuffer;
};

// Finds all people together: one byte a pixel, 255 is a person.
class VNGeneratePersonSegmentationRequest : public VNRequest {
public:
    void perform(const Ref<CGImage>& photo) override;

    // Refers to the request's own list, which the next `perform` changes.
    const std::vector<Ref<VNPixelBufferObservation>>& results() const { return results_; }

private:
    std::vector<Ref<VNPixelBufferObservation>> results_;
};
