#pragma once

#include "Vantile/items/TextCase.h"
#include "platform/graphics/NSAttributedString.h"

class Font;
class ImageCreator;
class ItemAdditionalInfo;

// The text of an element in its fonts and colours, in the case in which it was typed.

// Of the whole text. A gradient runs once over all of it.
TextAttributes textAttributes(const ItemAdditionalInfo& settings, ImageCreator& creator, double fontSize);
// With the parts that have a font or a colour of their own.
NSAttributedString attributedText(const ItemAdditionalInfo& settings, ImageCreator& creator, double fontSize);
// Takes as much room as what is shown, in its case, but has no colours.
NSAttributedString measuringText(const ItemAdditionalInfo& settings, const Font& font, double fontSize);

NSAttributedString cased(const NSAttributedString& text, TextCase textCase);
// Where a part of the text as shown lies in the text as typed: "ß" is shown as "SS", though not yet in the moment in
// which it is typed.
NSRange typedRange(const QString& typed, TextCase textCase, const QString& text, NSRange shown);
