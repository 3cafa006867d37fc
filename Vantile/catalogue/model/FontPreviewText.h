#pragma once

#include <QString>

// What the lists of fonts write in each font: the text that was typed last.
const QString& fontPreviewText();
void setFontPreviewText(const QString& text);
