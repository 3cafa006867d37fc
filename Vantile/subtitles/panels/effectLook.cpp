/*
 * Turns an animation effect into its localized title and the name of its preview film, both read
 * from one constant table, so the two stay side by side for each effect.
 */
#include "Vantile/subtitles/panels/effectLook.h"

#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using enum SubtitlesAnimationEffect;

// Only the endings are kept here; the functions below put the prefixes in front.
struct Look {
    const char *preview, *title;
};
// Spelled out because the endings do not follow from the enumerators: word has the title short,
// and twoLines keeps its capital in the title but loses it in the preview.
constexpr CaseTable<SubtitlesAnimationEffect, Look> looks{{none, {"static", "static"}},
                                                          {word, {"word", "short"}},
                                                          {lyrics, {"lyrics", "lyrics"}},
                                                          {lyrics_extended, {"lyrics_extended", "lyrics_extended"}},
                                                          {words, {"words", "words"}},
                                                          {line, {"lines", "lines"}},
                                                          {oneLine, {"oneLine", "oneLine"}},
                                                          {twoLines, {"twolines", "twoLines"}},
                                                          {twoLinesLeft, {"twolinesleft", "twoLinesLeft"}},
                                                          {twoLinesRight, {"twolinesright", "twoLinesRight"}},
                                                          {twoLinesUpDown, {"twolinesupdown", "twoLinesUpDown"}},
                                                          {twoLinesDown, {"twolinesdown", "twoLinesDown"}},
                                                          {creepingLine, {"creep", "creep"}}};

} // namespace

QString effectTitle(SubtitlesAnimationEffect effect) {
    // For word the key that is looked up is editor.effect_short.
    return localized(u"editor.effect_"_s + QLatin1String(looks[effect].title));
}

// Not translated: word gives subtitles_anim_word in whatever language.
QString effectPreview(SubtitlesAnimationEffect effect) {
    return u"subtitles_anim_"_s + QLatin1String(looks[effect].preview);
}
