#pragma once

#include <QString>

#include <array>

// How one clip gives way to the next. Projects store the name; pickers show the cases in this order.
enum class ClipTransitionType {
    none, // a plain cut
    dissolve,
    pushLeft,
    pushRight,
    pushUp,
    pushDown,
    zoomIn,
    zoomOut,
    fadeLeft,
    fadeRight,
    fadeUp,
    fadeDown,
    openHorizontal,
    openVertical,
    circleIn,
    circleOut,
    swipeLeft,
    swipeRight,
    swipeUp,
    swipeDown,
    lineLeft,
    lineRight,
    lineUp,
    lineDown,
    pageLeft,
    pageRight,
    ripple,
    polkaDot,
    stripes,
    flash,
};
constexpr auto rawTexts(ClipTransitionType) {
    return std::array{
        "none",      "dissolve",   "pushLeft", "pushRight", "pushUp",         "pushDown",     "zoomIn",   "zoomOut",
        "fadeLeft",  "fadeRight",  "fadeUp",   "fadeDown",  "openHorizontal", "openVertical", "circleIn", "circleOut",
        "swipeLeft", "swipeRight", "swipeUp",  "swipeDown", "lineLeft",       "lineRight",    "lineUp",   "lineDown",
        "pageLeft",  "pageRight",  "ripple",   "polkaDot",  "stripes",        "flash",
    };
}

QString titleKey(ClipTransitionType type);
// The name of a system symbol.
QString iconName(ClipTransitionType type);
