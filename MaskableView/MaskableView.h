#pragma once

#include "MaskableView/MaskStroke.h"
#include "MaskableView/MaskWindow.h"
#include "platform/foundation/Latest.h"
#include "platform/ui/UIView.h"

#include <array>

using namespace Qt::StringLiterals;

class CAShapeLayer;
class KeyBrush;
class MagnifyingGlassLayer;
class Timer;
class TouchDownPanGestureRecognizer;
class UIImage;

// A photo whose ground is cut away by a mask, and a brush with which a person changes that mask. Masks have one byte a
// pixel, 255 is kept; usually they are as large as the photo. The screen shows no more of them than can be seen, but a
// stroke changes the whole mask as finely as it is.
class MaskableView final : public UIView {
public:
    enum class BrushKind { soft, smart, color, hard, airbrush };
    static constexpr std::array brushKinds{BrushKind::soft, BrushKind::smart, BrushKind::color, BrushKind::hard,
                                           BrushKind::airbrush};
    static QString title(BrushKind kind);

    explicit MaskableView(const CGRect& frame = {});
    ~MaskableView() override;

    // What lies under the cut-out: the photo out of focus, or squares.
    void setShowBlurImage(bool isBlurred);
    void setHighResOriginalImage(const Ref<UIImage>& photo);

    // What is cut away can be seen faintly, for who wants to bring it back.
    void setShowsRemoved(bool isShown);

    // The mask, also that of a step back.
    void setMask(const Ref<CGImage>& mask);
    const Ref<CGImage>& currentMask() const { return highResMask; }
    void invertMask();
    // What the smart brush takes for the subject.
    void setSmartReferenceMask(const Ref<CGImage>& mask) { smartReferenceMask = mask; }
    // The photo blows away behind the cut-out.
    void playDustEffect();

    // The next stroke. Size is in points of the screen, however near the photo is; strength is 0…1.
    DrawingAction drawingAction = DrawingAction::erase;
    BrushKind brushKind = BrushKind::soft;
    double brushSize() const { return size; }
    void setBrushSize(double size);
    double brushStrength() const { return strength; }
    void setBrushStrength(double strength);
    const UIColor& brushColor() const { return color; }
    void setBrushColor(const UIColor& color);
    // A ring in the middle of what is seen, as large as the brush.
    void setShowBrushArea(bool isShown);

    // Strokes may also begin beside the photo, in the view that has it in it.
    void takeStrokesFrom(UIView& around) { around.addGestureRecognizer(brush); }

    // False until a person may paint.
    bool maskingAvailable = false;
    // Neither is told of a stroke that a second finger has cancelled, but for its beginning.
    std::function<void()> willBeginStroke, didCommitStroke;
    // While somebody waits for a colour, a finger takes that of the photo and does not paint.
    std::function<void(const UIColor&)> colorTaken;

    // A stroke is under way; the mask doesn't have it yet.
    bool isPainting() const { return stroke.has_value(); }

    // How much the owner enlarges the view. Values that make no sense change nothing.
    double canvasScale() const { return zoom; }
    void setCanvasScale(double scale);
    // Another part of the view can be seen: sharpens the mask there.
    void updatePreviewMask();

    void layoutSubviews() override;

private:
    void panned(TouchDownPanGestureRecognizer& pan);
    void takeColor(const TouchDownPanGestureRecognizer& pan, CGPoint point);
    void touch(CGPoint point);
    void beginStroke(CGPoint point);
    void addStrokePoint(CGPoint point);
    void paint(const std::vector<CGPoint>& dabs);
    void endStroke(bool isKept);
    void startAirbrush();
    std::optional<StrokeGuide> guide();

    // From points of the view to pixels of the mask.
    CGAffineTransform toMask() const;
    CGRect visiblePart() const;
    MaskWindow seen(const CGRect& part, double pixelsPerPoint) const;
    CGRect place(const MaskWindow& window) const;
    void showMask();
    void refreshRim();
    void updateGlass(CGPoint point);
    void updateRing();

    const Ref<CALayer> blurLayer, removedLayer, imageLayer, rimLayer, maskLayer;
    const Ref<CAShapeLayer> brushAreaLayer;
    const Ref<MagnifyingGlassLayer> magnifierLayer;
    const Ref<KeyBrush> keyBrush;
    const Ref<UIGestureRecognizer> brush;

    Ref<CGImage> photo;
    Ref<CGImage> highResMask, smartReferenceMask;
    // How much of the photo has the colour of the brush; worked out when it is needed.
    std::optional<QImage> colorMap;
    MaskWindow preview;
    // Whether another one is being worked out, and whether there is a newer mask by now.
    Latest<bool> rims;

    std::optional<MaskStroke> stroke;
    bool hasReachedPhoto = false;
    CGPoint lastDab, finger;
    CGSize laidOut;
    Ref<Timer> airbrushTimer;

    double size = 20, strength = 1, zoom = 1;
    UIColor color = UIColor::named(u"systemBlue"_s);
    bool isBlurred = true;
};
