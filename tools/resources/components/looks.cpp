/*
 * Holds the sample texts for pairs of fonts and for single styled texts, and hands them out by
 * project type. The tables are plain data; what goes beyond font, colour and layout is an effect,
 * a function stored with the text and run later on its settings. The small makers at the top build
 * those functions, and both joins two. allLooks gathers the four tables into one list, in which
 * each type has its own looks and its served ones.
 */
#include "tools/resources/components/looks.h"

#include "PellamFoundation/HexColors.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"

namespace {

using Settings = ItemAdditionalInfo;
using Effects = std::function<void(Settings&)>;

// The radius comes before the inset here, but after it in TextBackgroundInfo. plate(ink, 0.2) thus
// gives a radius of 0.2 and leaves the inset at -0.5.
Effects plate(std::uint32_t color, double radius = 0.3, double inset = -0.5) {
    return [=](Settings& settings) {
        settings.textBackgroundInfo = TextBackgroundInfo{Gradient(rgb(color)), inset, radius};
    };
}
Effects outline(std::uint32_t color, double size) {
    return [=](Settings& settings) {
        settings.outlineColor = Gradient(rgb(color));
        settings.outlineSize = size;
        settings.outlineEnabled = true;
    };
}
// The offset makes the kind of shadow: {0, 0} with radius 22 glows on all sides, as in "neon",
// while {10, 10} with radius 0 is a hard second copy, as in "comic".
Effects shadow(std::uint32_t color, CGSize offset, double radius, double opacity = 1) {
    return [=](Settings& settings) {
        settings.shadowColor = Gradient(rgb(color));
        settings.shadowOffset = offset;
        settings.shadowRadius = radius;
        settings.shadowOpacity = opacity;
        settings.shadowEnabled = true;
    };
}
// Makes a new PathInfo each time it is applied, so texts that use the same effect do not share
// one.
Effects along(PathInfo::PathType shape, double value) {
    return [=](Settings& settings) { settings.pathInfo = make<PathInfo>(shape, value); };
}
// Runs one, then other, so the later wins where both set the same field. An outline and a shadow
// set different fields, and their order does not matter. The result is an effect again and can be
// joined with a third. Neither may be empty, as calling an empty function throws.
Effects both(const Effects& one, const Effects& other) {
    return [=](Settings& settings) {
        one(settings);
        other(settings);
    };
}

using enum PathInfo::PathType;
using enum GradientType;

// Clear letters are seen by what is around them.
constexpr std::uint32_t ink = 0x14120F;

// Each look has a key and two texts, in English and in Russian. The fields that a text names have
// to stand in the order in which the struct declares them, or the table does not compile; those
// left out take their defaults. Colour may be on either text or both: "chapter-one" colours only
// the second, "night-drive" both. The Russian words are often longer than the English ones, "BIG
// NEWS" being an exception, so a change of font or width should be looked at in both languages.
const std::vector<Look> fontPairs{
    {"slow-sunday",
     {{.english = "Slow", .russian = "Тихое", .font = "PlayfairDisplay", .color = 0xFFF4CF, .width = 0.46},
      {.english = "SUNDAY MORNING",
       .russian = "ВОСКРЕСНОЕ УТРО",
       .font = "Coco Gothic Pro",
       .width = 0.62,
       .letterSpacing = 50}}},
    {"with-love",
     {{.english = "With love", .russian = "С любовью", .font = "Autograph", .color = 0xF9C2DC, .width = 0.64},
      {.english = "FROM PARIS", .russian = "ИЗ ПАРИЖА", .font = "TenorSans", .width = 0.36, .letterSpacing = 60}}},
    {"big-news",
     {{.english = "BIG NEWS", .russian = "НОВОСТЬ", .font = "Unbounded-Black", .color = 0xFFDE54, .width = 0.72},
      {.english = "coming on Friday", .russian = "расскажем в пятницу", .font = "Caveat-Bold", .width = 0.5}}},
    {"hello-summer",
     {{.english = "SUMMER", .russian = "ЛЕТО", .font = "Oswald-Bold", .color = 0x8ADCC8, .width = 0.6},
      {.english = "hello",
       .russian = "привет",
       .font = "Pacifico",
       .width = 0.4,
       .gap = -0.45,
       .aside = -0.08,
       .turn = -6}}},
    {"chapter-one",
     {{.english = "Chapter one", .russian = "Глава первая", .font = "PlayfairDisplay-Black", .width = 0.7},
      {.english = "where it all began",
       .russian = "с чего всё началось",
       .font = "SourceSerif4",
       .color = 0xD9CBB4,
       .width = 0.5}}},
    {"night-drive",
     {{.english = "NIGHT", .russian = "НОЧНОЙ", .font = "RussoOne", .color = 0x9DF7FF, .width = 0.6},
      {.english = "drive",
       .russian = "заезд",
       .font = "MarckScript",
       .color = 0xFF7AB8,
       .width = 0.4,
       .gap = -0.35,
       .aside = 0.12,
       .turn = -7}}},
    {"fresh-coffee",
     {{.english = "Fresh coffee", .russian = "Свежий кофе", .font = "Lobster", .color = 0xF1C27D, .width = 0.68},
      {.english = "EVERY DAY FROM 8",
       .russian = "КАЖДЫЙ ДЕНЬ С 8",
       .font = "Montserrat",
       .width = 0.54,
       .letterSpacing = 30}}},
    {"golden-hour",
     {{.english = "GOLDEN",
       .russian = "ЗОЛОТОЙ",
       .font = "Forum-Regular",
       .color = 0xE8C27A,
       .width = 0.62,
       .letterSpacing = 30},
      {.english = "hour", .russian = "час", .font = "BadScript", .width = 0.26, .gap = 0.01}}},
    {"only-today",
     {{.english = "ONLY TODAY", .russian = "ТОЛЬКО СЕГОДНЯ", .font = "Jost", .width = 0.46, .letterSpacing = 50},
      {.english = "−50%",
       .russian = "−50%",
       .font = "Geologica-Black",
       .color = 0xFF7D73,
       .width = 0.62,
       .gap = 0.04}}},
    {"road-notes",
     {{.english = "Road notes", .russian = "Записки с дороги", .font = "AmaticSC-Bold", .width = 0.66},
      {.english = "day three, still no rain",
       .russian = "день третий, дождя нет",
       .font = "Neucha",
       .color = 0x8ADCC8,
       .width = 0.56}}},
    {"home",
     {{.english = "Home", .russian = "Дом", .font = "Yeseva one", .color = 0xF2BFAA, .width = 0.5},
      {.english = "is where the dog is", .russian = "там, где собака", .font = "ShantellSans", .width = 0.54}}},
    {"quiet",
     {{.english = "quiet", .russian = "тише", .font = "Comfortaa-Light", .width = 0.58},
      {.english = "THE CITY SLEEPS",
       .russian = "ГОРОД СПИТ",
       .font = "Jura",
       .color = 0xC4A7F0,
       .width = 0.44,
       .letterSpacing = 40}}},
};

// One text for each look, with the weight on colour and effects; only "yes" gives a width. A text
// names a colour or a gradient, not both, and "label", "weekend" and "sold-out" name neither and
// keep the default on their plates. "sticker" shows how effects are joined: a white outline, and a
// black shadow 6 lower at 0.4 opacity. The words of "round-trip" end with a dot between spaces,
// which keeps the last word and the first apart where they meet on the circle.
const std::vector<Look> textStyles{
    {"hello-tag",
     {{.english = "hello",
       .russian = "привет",
       .font = "Pacifico",
       .color = ink,
       .turn = -4,
       .effects = plate(0xF2994A)}}},
    {"yes",
     {{.english = "YES",
       .russian = "ДА",
       .font = "Oswald-Bold",
       .color = ink,
       .width = 0.5,
       .effects = outline(0x8ADCC8, 0.3)}}},
    {"neon",
     {{.english = "neon",
       .russian = "неон",
       .font = "Comfortaa-Bold",
       .color = 0xE9FBFF,
       .effects = shadow(0x2FD4FF, {0, 0}, 22)}}},
    {"wow", {{.english = "WOW", .russian = "ВАУ", .font = "Unbounded-Black", .gradient = juicyPeach}}},
    {"sticker",
     {{.english = "so cute",
       .russian = "милота",
       .font = "Nunito-Black",
       .color = 0x8F6BFF,
       .effects = both(outline(0xFFFFFF, 0.5), shadow(0x000000, {0, 6}, 8, 0.4))}}},
    {"label", {{.english = "new post", .russian = "новый пост", .font = "JetBrainsMono", .effects = plate(ink, 0.2)}}},
    {"comic",
     {{.english = "BOOM",
       .russian = "БУМ",
       .font = "RussoOne",
       .color = 0xFFDE54,
       .turn = -6,
       .effects = both(outline(ink, 0.25), shadow(0xFF5A4F, {10, 10}, 0))}}},
    {"round-trip",
     {{.english = "around the world and back home · ",
       .russian = "вокруг света и обратно домой · ",
       .font = "Montserrat-ExtraBold",
       .color = 0xFFF4CF,
       .effects = along(circle, 1)}}},
    {"weekend",
     {{.english = "#weekend", .russian = "#выходные", .font = "Manrope-ExtraBold", .effects = plate(0x1488FF, 0.5)}}},
    {"velvet", {{.english = "Velvet", .russian = "Бархат", .font = "PlayfairDisplay-Black", .gradient = youngPassion}}},
    {"dream",
     {{.english = "dream",
       .russian = "мечтай",
       .font = "Pacifico",
       .gradient = plumPlate,
       .effects = outline(0xFFFFFF, 0.4)}}},
    {"chalk-note",
     {{.english = "don't forget",
       .russian = "не забудь",
       .font = "Caveat-Bold",
       .color = ink,
       .turn = 3,
       .effects = plate(0xFFF1A8, 0.05)}}},
    {"sold-out",
     {{.english = "SOLD OUT",
       .russian = "ПРОДАНО",
       .font = "Oswald-Bold",
       .turn = -8,
       .effects = plate(0xE0453A, 0.1)}}},
    {"frost", {{.english = "frost", .russian = "иней", .font = "Comforter", .gradient = everlastingSky}}},
    {"arc",
     {{.english = "good morning",
       .russian = "доброе утро",
       .font = "Lobster",
       .color = 0xFFDE54,
       .effects = along(circle, 0.35)}}},
};

// Pairs like those above, two texts each, but in English only: the Russian is left empty on
// purpose of form, so code that picks a language has to be ready for an empty text here.
const std::vector<Look> servedPairs{
    {"market-day",
     {{.english = "Market day", .russian = {}, .font = "Alice", .color = 0xA5DCC3, .width = 0.64},
      {.english = "APPLES, BREAD, FLOWERS", .russian = {}, .font = "PTSans", .width = 0.54, .letterSpacing = 20}}},
    {"open-air",
     {{.english = "OPEN AIR", .russian = {}, .font = "Bebas Neue", .color = 0xFFB48A, .width = 0.6},
      {.english = "bring a blanket", .russian = {}, .font = "Sacramento", .width = 0.5, .gap = -0.1}}},
    {"dance",
     {{.english = "Dance", .russian = {}, .font = "DancingScript", .color = 0xC4A7F0, .width = 0.56},
      {.english = "LIKE NOBODY FILMS", .russian = {}, .font = "Manrope", .width = 0.5, .letterSpacing = 30}}},
};

// Single texts like textStyles, again without Russian words. The plate of "menu" has radius 0 and
// so square corners, and the shadow of "arcade" has radius 0 and so a hard edge.
const std::vector<Look> servedStyles{
    {"peach", {{.english = "peach", .russian = {}, .font = "PlaypenSans", .gradient = sunnyMorning}}},
    {"menu", {{.english = "MENU", .russian = {}, .font = "TenorSans", .color = ink, .effects = plate(0xEFE9DF, 0)}}},
    {"arcade",
     {{.english = "PLAY",
       .russian = {},
       .font = "Unbounded-Black",
       .color = 0x5CF2B0,
       .effects = shadow(0x1488FF, {8, 8}, 0)}}},
};

} // namespace

// The list is built at the first call, and later calls return the same one, so references into it
// stay good until the program ends. It copies the four tables, which are filled while the program
// starts: a call from another file's static initialiser could come too early and keep empty lists
// for good. In each entry the looks of this program come before the served ones, and both must fit
// the type: two texts for fontPair, one for component.
const std::vector<Looks>& allLooks() {
    static const std::vector<Looks> all{{V2ProjectType::fontPair, fontPairs, servedPairs},
                                        {V2ProjectType::component, textStyles, servedStyles}};
    return all;
}
