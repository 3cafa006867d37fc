#pragma once

#include "platform/declarative/View.h"

class UIImage;

// A picture in its own size, or as large as there is room.
enum class ImageSize { own, resizable };

// A symbol of the system, in the size and weight of the font and the colour of the text.
View Symbol(const QString& name);
// Of a name that may be a symbol or a picture of the asset catalogue.
View SymbolOrImage(const QString& name);
// From the asset catalogue. A name that it does not know shows nothing.
View Image(const char* asset, ImageSize size = ImageSize::own);
// A template takes the colour of the text.
View Image(const Ref<UIImage>& image, ImageSize size = ImageSize::own);
