#pragma once

#include "Vantile/imports/PickedAsset.h"

class UIViewController;

// A new project with this film, which opens at its captions above the screen. The film may have to be trimmed first.
void newSubtitlesProject(const Ref<UIViewController>& screen, const PickedAsset& film);
