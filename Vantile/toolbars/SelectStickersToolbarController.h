#pragma once

#include "Vantile/canvas/PeelOffInteraction.h"
#include "Vantile/toolbars/BaseEditToolbarController.h"

class StickersView;
struct StickerURL;

class SelectStickersToolbarDelegate {
public:
    // One of the catalogue, or a picture of the person's own.
    virtual void selectStickersToolbarDidSelect(const Ref<StickerModel>& sticker) = 0;
    virtual void selectStickersToolbarDidSelect(const StickerURL& picture) = 0;
    // A finger carries one about, and drops it on the page. Frames are those in the window, the angle is in degrees.
    // Whether it is over the page:
    virtual bool selectStickersToolbarDidMove(const CGRect& frame) = 0;
    virtual void selectStickersToolbarDidDrop(const Ref<StickerModel>& sticker, const CGRect& frame, double angle) = 0;

protected:
    ~SelectStickersToolbarDelegate() = default;
};

// Stickers, photos and symbols for a new element. While a sticker is carried to the page, the toolbar makes room.
class SelectStickersToolbarController final : public BaseEditToolbarController, public PeelOffInteractionDelegate {
public:
    // Over a film, stickers may move.
    SelectStickersToolbarController(bool showAnimated, const Ref<UIImage>& copiedImage);
    ~SelectStickersToolbarController() override;

    Weak<SelectStickersToolbarDelegate> selectionDelegate;

protected:
    void setupControls() override;

private:
    void peelOffInteractionDidBegin(PeelOffInteraction& interaction) override;
    void peelOffInteractionDidMove(const CGRect& frame) override;
    bool peelOffInteractionMayDrop() const override { return isOverPage; }
    void peelOffInteractionWasCancelled() override;
    void peelOffInteractionDidEnd(const Ref<StickerModel>& sticker, const CGRect& frame, double angle) override;
    void setPeelStarted(bool hasStarted);

    const bool showAnimated;
    const Ref<UIImage> copiedImage;
    Ref<StickersView> stickersView;
    bool peelStarted = false;
    bool isOverPage = false;
};
