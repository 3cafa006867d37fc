#include "PhotoEditorKit/makePhotoEditorMode.h"

#include "PhotoEditorKit/AdjustMode.h"
#include "PhotoEditorKit/MaskMode.h"

std::vector<ModeToolbar::Mode> photoEditorModes() {
    using enum ModeToolbar::Mode;
    return {adjust, mask};
}

Ref<PhotoEditorMode> makePhotoEditorMode(ModeToolbar::Mode mode, PhotoEditorViewController& screen) {
    switch (mode) {
    case ModeToolbar::Mode::mask:
        return make<MaskMode>(screen);
    default:
        return make<AdjustMode>(screen);
    }
}
