#pragma once

#include "platform/foundation/Bundle.h"

using namespace Qt::StringLiterals;

// The photo editor has a table of texts of its own, by their English words.
inline QString photoEditorText(const QString& words) {
    return Bundle::main().localizedString(words, u"photo-editor"_s);
}
