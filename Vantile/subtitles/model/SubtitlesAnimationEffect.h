#pragma once

#include "platform/foundation/RawValue.h"

// How the words of subtitles appear.
enum class SubtitlesAnimationEffect : unsigned char {
    none,
    word,
    lyrics,
    lyrics_extended,
    words,
    line,
    oneLine,
    twoLines,
    twoLinesLeft,
    twoLinesRight,
    twoLinesUpDown,
    twoLinesDown,
    creepingLine,
};
constexpr auto rawTexts(SubtitlesAnimationEffect) {
    return std::array{"none",           "word",         "lyrics",      "lyrics_extended", "words",
                      "line",           "oneLine",      "twoLines",    "twoLinesLeft",    "twoLinesRight",
                      "twoLinesUpDown", "twoLinesDown", "creepingLine"};
}
