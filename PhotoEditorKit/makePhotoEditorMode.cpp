#include "PhotoEditorKit/makePhotoEditorMode.h"

#include "PhotoEditorKit/AdjustMode.h"
#include "PhotoEditorKit/CropMode.h"
#include "PhotoEditorKit/MaskMode.h"

std::vector<ModeToolbar::Mode> photoEditorModes() {
    using enum ModeToolbar::Mode;
    return {adjust, mask, crop};
}

Ref<PhotoEditorMode> makePhotoEditorMode(ModeToolbar::Mode mode, PhotoEditorViewController& screen) {
    switch (mode) {
    case ModeToolbar::Mode::mask:
        return make<MaskMode>(screen);
    case ModeToolbar::Mode::crop:
        return make<CropMode>(screen);
    default:
        return make<AdjustMode>(screen);
    }
}
