#pragma once

#include "platform/graphics/UIColor.h"

#include <QString>

#include <optional>

// Colours written as texts.

// "#ff8000" or "ff8000", with the alpha from the caller. A text of another length gives opaque red, so that a mistake
// in a catalogue is seen.
UIColor colorFromHex(const QString& text, double alpha = 1);

// "#ff8000" or "#ff800080", whose last two digits are the alpha. Nothing for any other form.
std::optional<UIColor> hexColor(const QString& text);
UIColor hexColorOrClear(const QString& text);

// "#ff8000", "#80ff8000", whose first two digits are the alpha, or "#f80"; the # may be missing. Black for any other
// form.
UIColor argbColor(const QString& text);

// "#ff8000". A pattern counts as black.
QString hexString(const UIColor& color);
// "#ff800080". Empty for a pattern.
QString hexStringWithAlpha(const UIColor& color);
