#pragma once

#include "platform/vision/VNInstanceMaskObservation.h"

// Finds the things that stand out.
class VNGenerateForegroundInstanceMaskRequest : public VNRequest {
public:
    void perform(const Ref<CGImage>& photo) override;

    // One observation with all things, or none.
    const std::vector<Ref<VNInstanceMaskObservation>>& results() const { return results_; }

private:
    std::vector<Ref<VNInstanceMaskObservation>> results_;
};
