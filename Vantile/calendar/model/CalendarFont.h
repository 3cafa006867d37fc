#pragma once

#include "gradients/Gradient.h"
#include "platform/graphics/TextAttributes.h"

#include <optional>

class Font;

// The catalogue's font of that id, else its first one with outlines. Without a catalogue the system's font is shown
// until there is one.
Ref<Font> calendarFont(const QString& id, const std::optional<Gradient>& tintColor, NSTextAlignment alignment);
// The first font, in the colour that the person last gave it.
Ref<Font> defaultCalendarFont();
