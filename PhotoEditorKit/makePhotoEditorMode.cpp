/*
 * Lists the editor's modes for the toolbar and makes the object behind each of them. A mode
 * without a case of its own becomes an AdjustMode, so a new one needs both a place in the list and
 * a case.
 */
#include "PhotoEditorKit/makePhotoEditorMode.h"

#include "PhotoEditorKit/AdjustMode.h"
#include "PhotoEditorKit/CropMode.h"
#include "PhotoEditorKit/EraseMode.h"
#include "PhotoEditorKit/MaskMode.h"

std::vector<ModeToolbar::Mode> photoEditorModes() {
    using enum ModeToolbar::Mode;
    return {adjust, mask, crop, erase};
}

Ref<PhotoEditorMode> makePhotoEditorMode(ModeToolbar::Mode mode, PhotoEditorViewController& screen) {
    switch (mode) {
    case ModeToolbar::Mode::mask:
        return make<MaskMode>(screen);
    case ModeToolbar::Mode::crop:
        return make<CropMode>(screen);
    case ModeToolbar::Mode::erase:
        return make<EraseMode>(screen);
    default:
        return make<AdjustMode>(screen);
    }
}
