#pragma once

#include "platform/ui/UIButton.h"

class CAShapeLayer;
struct AnimationValue;

// The shutter: a white disc for photos, a red one for films, which becomes a square while one is being recorded.
class CameraButton final : public UIButton {
public:
    CameraButton();

    bool isInProgress() const { return inProgress; }
    void setInProgress(bool isInProgress);
    bool isVideoCapturing() const { return videoCapturing; }
    // Also ends the look of recording, at once.
    void setVideoCapturing(bool isVideoCapturing);

    CGSize intrinsicContentSize() const override;
    QString accessibilityLabel() const override;

protected:
    void stateDidChange() override;

private:
    void showShape();
    void animateFrom(const AnimationValue& before, const QString& keyPath);

    const Ref<CAShapeLayer> ring, inside;
    bool inProgress = false;
    bool videoCapturing = false;
};
