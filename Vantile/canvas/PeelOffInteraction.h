#pragma once

#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIInteraction.h"

class PeelOffInteraction;
class StickerModel;
class StickerView;
class UIImage;
class UILongPressGestureRecognizer;

// Frames are those in the window.
class PeelOffInteractionDelegate {
public:
    virtual void peelOffInteractionDidBegin(PeelOffInteraction&) {}
    virtual void peelOffInteractionDidMove(const CGRect& frame) = 0;
    // The sticker lies flat again, where it was let go.
    virtual void peelOffInteractionDidEnd(const Ref<StickerModel>& sticker, const CGRect& frame) = 0;

protected:
    ~PeelOffInteractionDelegate() = default;
};

// A sticker in a list can be peeled off: held, it comes up and follows the finger all over the screen.
class PeelOffInteraction final : public UIInteraction, public UIGestureRecognizerDelegate {
public:
    struct Sticker {
        Ref<StickerModel> model;
        Ref<UIImage> image;
    };
    // The function tells what the view shows at that moment. Without an image nothing can be peeled off.
    explicit PeelOffInteraction(std::function<Sticker()> sticker);

    Weak<PeelOffInteractionDelegate> delegate;

    void willMoveToView(UIView* view) override;
    void didMoveToView(UIView* view) override;
    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }
    // A list scrolls when nobody holds a sticker.
    bool shouldBeRequiredToFailBy(const UIGestureRecognizer& own, const UIGestureRecognizer& other) override;

private:
    void held(UILongPressGestureRecognizer& press);
    void peelOff(const UILongPressGestureRecognizer& press);
    void layDown();

    const std::function<Sticker()> sticker;
    const Ref<UILongPressGestureRecognizer> gestureRecognizer;
    Sticker peeled;
    Ref<StickerView> stickerView;
    // Of the finger within the sticker.
    CGPoint offset;
};
