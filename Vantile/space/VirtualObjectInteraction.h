#pragma once

#include "platform/ui/UIGestureRecognizer.h"

#include <optional>

class AREditorView;
class ARSCNView;
class SCNPreviewView;
class ThresholdPanGesture;
class UIPinchGestureRecognizer;
class UIRotationGestureRecognizer;
class UITapGestureRecognizer;

// What fingers do in the room. On a thing they move, turn and size it; beside all things they move the eye: one finger
// turns it, two walk.
class VirtualObjectInteraction final : public Object, public UIGestureRecognizerDelegate {
public:
    VirtualObjectInteraction(const Ref<ARSCNView>& sceneView, AREditorView& editorView);

    // The one that is selected.
    Ref<SCNPreviewView> selectedObject;
    // The one that is in hand.
    const Ref<SCNPreviewView>& trackedObject() const { return tracked; }

    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }

private:
    void didPan(ThresholdPanGesture& pan);
    void didRotate(UIRotationGestureRecognizer& rotation);
    void didPinch(UIPinchGestureRecognizer& pinch);
    void didTap(UITapGestureRecognizer& tap);
    void didDoubleTap(UITapGestureRecognizer& tap);

    void pickUp(const UIGestureRecognizer& gesture, CGPoint moved = {});
    void putDown();
    CGPoint nextTrackingPosition(const ThresholdPanGesture& pan);
    void moveTracked(CGPoint point);
    void finishMove(CGPoint point);
    void moveEye(ThresholdPanGesture& pan);

    const Weak<ARSCNView> sceneView;
    const Weak<AREditorView> editorView;
    Ref<SCNPreviewView> tracked;
    // Where the thing in hand follows the finger to.
    std::optional<CGPoint> currentTrackingPosition;
    // A thing may be turned and sized at once.
    int gestures = 0;
};
