#pragma once

#include "Vantile/toolbars/base/ToolbarController.h"

class CameraButton;
class UIButton;

class ARExportToolbarDelegate {
public:
    virtual void takePhoto() = 0;
    virtual void startVideoRecording() = 0;
    virtual void stopVideoRecording() = 0;

protected:
    ~ARExportToolbarDelegate() = default;
};

// The shutter of the room: for photos, or to begin and end a film. It stands at the foot, or at the right of a wide
// screen.
class ARExportToolbarController final : public BasePullUpSheetController {
public:
    static constexpr double height = 98;

    ARExportToolbarController();
    ~ARExportToolbarController() override;

    Weak<ARExportToolbarDelegate> delegate;
    const Ref<CameraButton> cameraButton;

    CGSize preferredSize() const override;
    // What it takes of a wide screen, and what of the foot of others.
    static double roomBeside();
    static double roomBelow();
    // As the shutter does: takes a photo, begins a film or ends it.
    void capture();
    // Ends a film that is being recorded.
    void setVideoCapturing(bool isVideo);

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;
    CGRect frameAt(double height) const override;

private:
    void updateMode();

    const Ref<UIButton> photoButton, videoButton;
    // Under the chosen one.
    const Ref<UIView> indicatorView;
    bool videoCapturing = true;
};
