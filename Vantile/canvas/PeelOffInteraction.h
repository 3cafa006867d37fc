#pragma once

#include "Vantile/canvas/Magnet.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIInteraction.h"

class PeelOffInteraction;
class StickerView;
class UIImage;
class UILongPressGestureRecognizer;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;
class UIRotationGestureRecognizer;

// Frames are those in the window, before the sticker is turned around its middle.
class PeelOffInteractionDelegate {
public:
    virtual void peelOffInteractionDidBegin(PeelOffInteraction&) {}
    virtual void peelOffInteractionDidMove(const CGRect& frame) = 0;
    // Otherwise the sticker goes back to where it came from.
    virtual bool peelOffInteractionMayDrop() const { return true; }
    // It goes back in any case.
    virtual void peelOffInteractionWasCancelled() {}
    // The sticker lies flat again, where it was let go. The angle is in degrees.
    virtual void peelOffInteractionDidEnd(const Ref<Object>& thing, const CGRect& frame, double angle) = 0;

protected:
    ~PeelOffInteractionDelegate() = default;
};

// A sticker in a list can be peeled off: held, it comes up and follows the finger all over the screen. Two fingers more
// size and turn it meanwhile. In a wide window the mouse need not wait.
class PeelOffInteraction final : public UIInteraction, public UIGestureRecognizerDelegate {
public:
    struct Sticker {
        // A sticker of the catalogue, or whatever else the delegate knows.
        Ref<Object> model;
        Ref<UIImage> image;
    };
    // The function tells what the view shows at that moment. Without an image nothing can be peeled off.
    explicit PeelOffInteraction(std::function<Sticker()> sticker);
    ~PeelOffInteraction() override;

    Weak<PeelOffInteractionDelegate> delegate;
    // A slow click takes no sticker anywhere: it was meant as a click.
    std::function<void()> clicked;
    // Whether a finger has a sticker up.
    bool isHolding() const;
    // Of that sticker.
    CGRect frame() const;

    void willMoveToView(UIView* view) override;
    void didMoveToView(UIView* view) override;
    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }
    bool shouldReceiveTouch(const UIGestureRecognizer& own, const UITouch& touch) override;
    // A list scrolls when nobody holds a sticker.
    bool shouldBeRequiredToFailBy(const UIGestureRecognizer& own, const UIGestureRecognizer& other) override;

private:
    void held(UILongPressGestureRecognizer& press);
    void dragged(UIPanGestureRecognizer& pan);
    void follow(const UIGestureRecognizer& gesture, CGPoint pressed);
    void peelOff(CGPoint pressed);
    void layDown(bool isCancelled);
    void goBack();
    void release();
    void pinchGesture(UIPinchGestureRecognizer& pinch);
    void rotationGesture(UIRotationGestureRecognizer& rotation);
    void place();

    const std::function<Sticker()> sticker;
    const Ref<UILongPressGestureRecognizer> gestureRecognizer;
    const Ref<UIPanGestureRecognizer> mouseDrag;
    // On the window, as long as a sticker is up.
    const Ref<UIPinchGestureRecognizer> pinchGestureRecognizer;
    const Ref<UIRotationGestureRecognizer> rotationGestureRecognizer;
    Sticker peeled;
    Ref<StickerView> stickerView;
    // From the middle of the sticker to the finger.
    CGPoint offset;
    double scale = 1, angle = 0;
    // Until the sticker is moved: when it was taken.
    std::optional<double> taken;
    Magnet angleMagnet{Magnet::longestTurn};
};
