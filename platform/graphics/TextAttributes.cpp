/*
 * Lays one set of attributes over another: a copy of the first takes each value that the second
 * has set.
 */
#include "platform/graphics/TextAttributes.h"

#include "platform/graphics/UIImage.h"

TextAttributes TextAttributes::merging(const TextAttributes& others) const {
    TextAttributes merged = *this;
    const auto take = [&](auto... attribute) {
        ((others.*attribute ? void(merged.*attribute = others.*attribute) : void()), ...);
    };
    // A field missing from this list would keep its old value whatever the others set. A paragraph
    // style is replaced whole, not field by field.
    take(&TextAttributes::font, &TextAttributes::foregroundColor, &TextAttributes::backgroundColor,
         &TextAttributes::kern, &TextAttributes::baselineOffset, &TextAttributes::paragraphStyle,
         &TextAttributes::strokeWidth, &TextAttributes::strokeColor, &TextAttributes::shadow,
         &TextAttributes::underlineStyle, &TextAttributes::strikethroughStyle, &TextAttributes::strikethroughColor,
         &TextAttributes::link, &TextAttributes::attachment);
    return merged;
}
