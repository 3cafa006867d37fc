#pragma once

#include <QString>

// What the tools for an element offer, each with a panel of its own.
enum class ToolbarItems {
    subtitlesStyle,
    calendarStyle,
    items,
    fonts,
    titleFont,
    weekTitleFont,
    datesFont,
    calendarFont,
    calendarAlignment,
    calendarColor,
    calendarBackground,
    calendarActiveDay,
    calendarSettings,
    stickers,
    photoStickers,
    symbolSticker,
    backdrops,
    background,
    color,
    emphasizeColor,
    fontSize,
    alignment,
    effect,
    animation,
    gifAnimation,
    textPath,
    textBackground,
    shadow,
    outline,
    alpha,
    mask,
    corners,
    blur,
    noise,
    filter,
    glass,
    compositionFilter,
    // How many there are.
    count
};

// In the person's language.
QString title(ToolbarItems item);
