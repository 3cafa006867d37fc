#pragma once

#include "platform/graphics/UIImage.h"

class QString;

// The symbol in white, as large as stickers are and cut to what is visible. An unknown one is an empty picture.
Ref<UIImage> renderSymbolStickerImage(const QString& name, UIImageSymbolWeight weight);

// "Bold", in the person's language.
QString title(UIImageSymbolWeight weight);
