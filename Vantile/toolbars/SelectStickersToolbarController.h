#pragma once

#include "Vantile/toolbars/BaseEditToolbarController.h"

class StickerModel;
struct StickerURL;

class SelectStickersToolbarDelegate {
public:
    // One of the catalogue, or a picture of the person's own.
    virtual void selectStickersToolbarDidSelect(const Ref<StickerModel>& sticker) = 0;
    virtual void selectStickersToolbarDidSelect(const StickerURL& picture) = 0;

protected:
    ~SelectStickersToolbarDelegate() = default;
};

// Stickers, photos and symbols for a new element.
class SelectStickersToolbarController final : public BaseEditToolbarController {
public:
    // Over a film, stickers may move.
    SelectStickersToolbarController(bool showAnimated, const Ref<UIImage>& copiedImage);
    ~SelectStickersToolbarController() override;

    Weak<SelectStickersToolbarDelegate> selectionDelegate;

protected:
    void setupControls() override;

private:
    const bool showAnimated;
    const Ref<UIImage> copiedImage;
};
