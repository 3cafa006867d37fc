#include "Vantile/catalogue/model/CollageItem.h"

#include "platform/foundation/Coder.h"

void CollageOutline::fields(Coder& c) {
    c.required("svgPath", svgPath);
}

void CollageItem::fields(Coder& c) {
    c.required("id", id);
    c.required("placeholders", placeholders);
    c.required("dividers", dividers);
}
