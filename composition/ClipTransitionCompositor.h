#pragma once

#include "platform/media/AVVideoComposition.h"

// Makes the pictures of a film that follows `ClipTransitionInstruction`s. It keeps nothing and answers on the thread
// that asks, so that an export has as many pictures under way as it has threads.
class ClipTransitionCompositor final : public AVVideoCompositing {
public:
    // Errors of the domain "ClipTransitionCompositor".
    enum ErrorCode { foreignInstruction = -1, noPixelBuffer = -2 };

    void startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) override;
};
