#pragma once

#include "platform/graphics/NSAttributedString.h"

// Each letter keeps its look. The text may grow: "ß" becomes "SS".
NSAttributedString uppercased(const NSAttributedString& text);
NSAttributedString lowercased(const NSAttributedString& text);

// The new letters look like the first of those in whose place they stand.
NSAttributedString replacingOccurrences(const NSAttributedString& text, const QString& of, const QString& with);

// The part of the range that lies within the text gets these attributes on top of its own.
NSAttributedString adding(const NSAttributedString& text, const TextAttributes& attributes, NSRange range);

NSAttributedString joined(const std::vector<NSAttributedString>& texts, const NSAttributedString& separator);
