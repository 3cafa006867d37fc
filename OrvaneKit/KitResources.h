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

// The surface and the letters of its notices.
UIColor backgorundMy();
UIColor textMy();
