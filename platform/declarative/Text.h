#pragma once

#include "platform/declarative/View.h"
#include "platform/graphics/NSAttributedString.h"

// A literal is a key, shown in the person's language; a QString is shown as it is.
View Text(const char* key);
View Text(const QString& text);
// Stretches with a font or colour of their own, and pictures among the letters.
View Text(const NSAttributedString& text);
