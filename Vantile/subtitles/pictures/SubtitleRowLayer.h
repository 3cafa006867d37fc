#pragma once

#include "platform/layers/CALayer.h"

struct SubtitleRowAnimation {
    Ref<CAAnimation> baseAnimation;
    Ref<CAAnimation> backgroundAnimation;
};

// A row of words, on a ground that reaches a little over both ends.
class SubtitleRowLayer final : public CALayer {
public:
    SubtitleRowLayer();

    void setFrame(const CGRect& frame) override;
    // In place of all that ran before. What is missing stands still.
    void apply(const SubtitleRowAnimation& animation);

    const Ref<CALayer> backgroundLayer = make<CALayer>();
};

// The ground of words or rows: its size follows theirs.
void layoutSubtitleBackground(CALayer& background, CGSize words);
void replaceAnimation(CALayer& layer, const Ref<CAAnimation>& animation);
