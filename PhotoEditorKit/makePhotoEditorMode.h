#pragma once

#include "PhotoEditorKit/PhotoEditorMode.h"

// What the toolbar offers, from left to right.
std::vector<ModeToolbar::Mode> photoEditorModes();
Ref<PhotoEditorMode> makePhotoEditorMode(ModeToolbar::Mode mode, PhotoEditorViewController& screen);
