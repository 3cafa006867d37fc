#pragma once

#include "PhotoEditorKit/MetalImageView.h"

class CADisplayLink;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;

// How near a person looks at the photo, and which part of it they see.
class PhotoZoom final : public Object {
public:
    explicit PhotoZoom(const Ref<MetalImageView>& photo);
    ~PhotoZoom() override;

    // What is told: fingers have begun or ended; the photo lies elsewhere now.
    std::function<void(bool isGesturing)> onGesture;
    std::function<void()> onChange;

    // One finger moves the photo, unless it has something else to do.
    void setFingersToMove(int count);

    bool isGesturing() const { return gesturing; }
    bool isZoomed() const { return zoomed; }
    void reset();
    // What lies over the photo for good. Every part of it can be moved out from under that.
    UIEdgeInsets covered;
    // The room for the photo is so many times as large: what was seen stays in sight.
    void roomGrew(double factor);
    // Shows the whole photo, and then goes on.
    void zoomOut(std::function<void()> completion);
    bool isZoomingOut() const { return link != nullptr; }

private:
    void pinched(UIPinchGestureRecognizer& recognizer);
    void panned(UIPanGestureRecognizer& recognizer);
    void wheeled(CGPoint way);
    void setGesturing(bool isGesturing);
    void apply(double scale, CGPoint pan);

    const Ref<MetalImageView> photo;
    const Ref<UIPinchGestureRecognizer> pinch;
    const Ref<UIPanGestureRecognizer> pan;
    double startScale = 1;
    // Where the fingers would have it. A photo that has room stays in the middle until it has grown.
    CGPoint wantedPan;
    bool isPinching = false, isPanning = false;
    bool gesturing = false;
    bool zoomed = false;
    Ref<CADisplayLink> link;
};
