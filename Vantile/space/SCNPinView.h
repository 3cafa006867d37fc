#pragma once

#include "platform/ui/UIView.h"

#include <optional>

class ARSCNView;
class SCNNode;
class UIImage;
class UIImageView;

// Points at a thing in a scene that is not in the middle of what the eye sees, or beyond its edges. The place of the
// view is the tip of the pin.
class SCNPinView final : public UIView {
public:
    SCNPinView(const Ref<UIImage>& image, CGSize size);

    Ref<SCNNode> targetEntity;
    // The pin is not needed while the thing lies in the focus area: a part, 0…1, of width and height. With 0 there is
    // no such area.
    double focusPercentage() const { return focusPart; }
    void setFocusPercentage(double part) { focusPart = std::clamp(part, 0.0, 1.0); }
    bool autoHideOnFocused = true;

    // Whether it lies there: nothing until it was measured. A reset shows and hides nothing by itself.
    const std::optional<bool>& inFocus() const { return isInFocus; }
    void resetFocus() { isInFocus.reset(); }

    // Once for each picture of the scene.
    void refreshPosition();
    void moveTip(CGPoint point);

private:
    const ARSCNView* scene() const;
    // What bars leave of the scene.
    CGRect safeRect(const ARSCNView& scene) const;

    double focusPart = 0;
    std::optional<bool> isInFocus;
    const Ref<UIImageView> pinBody;
};
