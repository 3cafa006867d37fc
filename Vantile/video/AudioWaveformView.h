#pragma once

#include "Vantile/video/AudioPeaks.h"
#include "Vantile/video/model/StripSegment.h"
#include "platform/ui/UIView.h"

class CAGradientLayer;
class CAShapeLayer;

// How loud clips that follow each other are, as a band along their pictures. Only what is in sight is drawn, however
// long they are.
class AudioWaveformView final : public UIView {
public:
    AudioWaveformView();

    // Hides when none of them has any sound.
    void load(const std::vector<StripSegment>& clips);
    // How far the clips have been moved, and how wide all of them are.
    void updateLayout(double offset, double width);

    void layoutSubviews() override;

private:
    struct Clip {
        StripSegment segment;
        // None before they are read, and of clips without sound.
        AudioPeaks peaks;
    };

    // 0…1, at a place of the whole width.
    double loudness(double x) const;
    void updateShape();

    const Ref<CAGradientLayer> scrimLayer, waveGradient;
    const Ref<CAShapeLayer> waveShape;
    std::vector<Clip> clips;
    double totalSeconds = 0;
    double offsetX = 0, totalWidth = 0;
    // Grows with each change of the clips: later answers belong to nobody.
    int generation = 0;
};
