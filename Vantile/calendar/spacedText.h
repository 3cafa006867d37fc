#pragma once

#include "platform/graphics/NSAttributedString.h"

// With `kern` points between the letters but none behind the last one, which would push a centred text aside.
NSAttributedString spacedText(const QString& text, const TextAttributes& attributes, double kern);
