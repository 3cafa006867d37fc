#pragma once

#include "Vantile/toolbars/CarryingToolbarController.h"

class StickerModel;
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
    virtual void selectStickersToolbarDidDrop(const StickerURL& picture, const CGRect& frame, double angle) = 0;

protected:
    ~SelectStickersToolbarDelegate() = default;
};

// Stickers, photos and symbols for a new element.
class SelectStickersToolbarController final : public CarryingToolbarController {
public:
    // Over a film, stickers may move.
    SelectStickersToolbarController(bool showAnimated, const Ref<UIImage>& copiedImage);
    ~SelectStickersToolbarController() override;

    Weak<SelectStickersToolbarDelegate> selectionDelegate;

protected:
    void setupControls() override;

private:
    bool showCarried(const CGRect& frame) override;
    void drop(const Ref<Object>& thing, const CGRect& frame, double angle) override;

    const bool showAnimated;
    const Ref<UIImage> copiedImage;
    Ref<StickersView> stickersView;
};
