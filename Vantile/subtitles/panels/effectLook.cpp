#include "Vantile/subtitles/panels/effectLook.h"

#include "platform/foundation/Localized.h"

namespace {

struct Look {
    const char *preview, *title;
};
// In the order of the effects.
constexpr Look looks[] = {
    {"static", "static"},
    {"word", "short"},
    {"lyrics", "lyrics"},
    {"lyrics_extended", "lyrics_extended"},
    {"words", "words"},
    {"lines", "lines"},
    {"oneLine", "oneLine"},
    {"twolines", "twoLines"},
    {"twolinesleft", "twoLinesLeft"},
    {"twolinesright", "twoLinesRight"},
    {"twolinesupdown", "twoLinesUpDown"},
    {"twolinesdown", "twoLinesDown"},
    {"creep", "creep"},
};
static_assert(std::size(looks) == rawTexts(SubtitlesAnimationEffect()).size());

} // namespace

QString effectTitle(SubtitlesAnimationEffect effect) {
    return localized(QStringLiteral("editor.effect_") + QLatin1String(looks[std::size_t(effect)].title));
}

QString effectPreview(SubtitlesAnimationEffect effect) {
    return QStringLiteral("subtitles_anim_") + QLatin1String(looks[std::size_t(effect)].preview);
}
