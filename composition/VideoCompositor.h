#pragma once

#include "platform/media/AVVideoComposition.h"

// Makes the pictures of a film that follows `VideoCompositionInstruction`s. It keeps nothing and answers on the thread
// that asks, so that an export has as many pictures under way as it has threads.
class VideoCompositor final : public AVVideoCompositing {
public:
    void startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) override;
};
