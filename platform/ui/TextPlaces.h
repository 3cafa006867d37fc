#pragma once

#include "platform/foundation/NSRange.h"

#include <QString>

// Where a caret stops on its way through a text, and what belongs together.

bool isLineBreak(QChar unit);

// What a reader takes for one letter is never parted: "é" in two parts, a family of emoji.
qsizetype letterAfter(const QString& text, qsizetype index);
qsizetype letterBefore(const QString& text, qsizetype index);
qsizetype endOfNextWord(const QString& text, qsizetype index);
qsizetype startOfPreviousWord(const QString& text, qsizetype index);

// The word, the spaces or the sign at the index.
NSRange wordAt(const QString& text, qsizetype index);
// All between two line breaks.
NSRange paragraphAt(const QString& text, qsizetype index);
