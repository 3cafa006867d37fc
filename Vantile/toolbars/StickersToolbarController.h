#pragma once

#include "Vantile/toolbars/EditToolbarController.h"

class Sticker;
class StickerModel;

// The tools of a sticker - another one in its place, how a moving one plays - and those of the photo behind a page.
class StickersToolbarController final : public EditToolbarController {
public:
    using EditToolbarController::EditToolbarController;

protected:
    Ref<ToolbarView> makePanel(ToolbarItems item) override;
    void markChosen() override;

private:
    Ref<ToolbarView> makeStickers();
    Ref<ToolbarView> makePhoto();
    Ref<ToolbarView> makeBackground();
    Ref<ToolbarView> makeSymbol();
    Ref<ToolbarView> makeAnimation();

    Ref<Sticker> sticker() const;
    // In the place and the colour of the former one.
    void replace(const Ref<Sticker>& next);
    // Another kind of sticker has other tools.
    void updateAvailableControls();
};
