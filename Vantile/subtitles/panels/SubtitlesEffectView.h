#pragma once

#include "Vantile/subtitles/model/SubtitlesAnimationEffect.h"
#include "Vantile/toolbars/base/ToolbarView.h"

class EffectSamples;
class UIImage;
class UILabel;

// How the words of subtitles appear. Each way plays over a picture of the film.
class SubtitlesEffectView final : public ToolbarView {
public:
    SubtitlesEffectView();

    // Called by the person's choice.
    std::function<void(SubtitlesAnimationEffect)> effectChanged;
    void show(SubtitlesAnimationEffect current, const Ref<UIImage>& videoImage);

    double preferredHeight() const override { return 310; }
    void layoutSubviews() override;

private:
    const Ref<EffectSamples> samples;
    const Ref<UILabel> title;
};
