#pragma once

#include "platform/foundation/Bundle.h"
#include "platform/graphics/UIColor.h"

// What the kit brings along. Its texts are found by `localized`.
const Bundle& kitResourceBundle();

// The paths of its moving drawings. Empty where there is none.
namespace SharedResource {
QString catWithComp();
QString noInternet();
} // namespace SharedResource

// Its colours: the surface and the letters of its notices, those of pages and rows of settings, and some to stress.
UIColor backgorundMy();
UIColor textMy();
UIColor settingsBackgroundMy();
UIColor settingsCellMy();
UIColor searchTextFieldMy();
UIColor pellamAccentMy();
UIColor grayMy();
UIColor redMy();
UIColor greenMy();
UIColor lightBlueMy();
