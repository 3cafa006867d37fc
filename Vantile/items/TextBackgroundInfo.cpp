#include "Vantile/items/TextBackgroundInfo.h"

#include "platform/foundation/Coder.h"

void TextBackgroundInfo::fields(Coder& c) {
    c.required("color", color);
    c.required("inset", inset);
    c.required("radius", radius);
}
