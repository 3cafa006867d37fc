// Writes the subtitle styles that the program ships: make-subtitle-styles resources/SubtitleStyles.json

#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "platform/foundation/Coder.h"

#include <QFile>
#include <QGuiApplication>

namespace {

using Effect = SubtitlesAnimationEffect;
using Material = GlassinessInfo::MaterialType;

// Colours are 0xRRGGBB. Without one of its own the spoken word looks like the others.
struct Look {
    QString name;
    QString font;
    // Also stands in for `active` where a look has none.
    std::uint32_t base;
    std::uint32_t emphasis;
    std::optional<std::uint32_t> active = {};
    // Without a value the style is told that there is no background and gets an empty Gradient,
    // not the base colour.
    std::optional<std::uint32_t> activeBackground = {};
    Effect effect = Effect::none;
    TextCase textCase = TextCase::normal;
    bool hasShadow = false;
    Material glass = Material::none;
};

// Designated initializers must keep the order of the fields in Look; what is left out keeps its
// default. The order of the looks is that of the styles in the file. `font` is an id by which
// style() asks the catalogue.
const Look looks[]{
    {.name = "Classic", .font = "Montserrat-ExtraBold", .base = 0xFFFFFF, .emphasis = 0xFFD84D, .hasShadow = true},
    {.name = "Karaoke",
     .font = "Inter-Black",
     .base = 0xFFFFFF,
     .emphasis = 0xFF8A5C,
     .active = 0x5CF2B0,
     .effect = Effect::lyrics,
     .hasShadow = true},
    {.name = "Marker",
     .font = "Manrope-ExtraBold",
     .base = 0xFFFFFF,
     .emphasis = 0xFFE066,
     .active = 0x1B1B1F,
     .activeBackground = 0xFFE066,
     .effect = Effect::line,
     .hasShadow = true},
    {.name = "Headline",
     .font = "Oswald-Bold",
     .base = 0xFFFFFF,
     .emphasis = 0xFF4D4D,
     .effect = Effect::word,
     .textCase = TextCase::uppercase,
     .hasShadow = true},
    {.name = "Pop",
     .font = "Unbounded-Black",
     .base = 0xFFF3F8,
     .emphasis = 0x8CF5FF,
     .active = 0xFF5CA8,
     .effect = Effect::words,
     .hasShadow = true},
    {.name = "Glass",
     .font = "Nunito-Black",
     .base = 0xFFFFFF,
     .emphasis = 0xBFE6FF,
     .effect = Effect::twoLines,
     .glass = Material::materialDark},
    {.name = "Cinema",
     .font = "TenorSans",
     .base = 0xF6EFDD,
     .emphasis = 0xE8B75A,
     .effect = Effect::oneLine,
     .hasShadow = true},
    {.name = "Diary",
     .font = "Caveat-Bold",
     .base = 0xFFFFFF,
     .emphasis = 0xFFC2D4,
     .effect = Effect::lyrics_extended,
     .hasShadow = true},
    {.name = "Night bus",
     .font = "RussoOne",
     .base = 0x9DF7FF,
     .emphasis = 0xFFF36B,
     .active = 0x101426,
     .activeBackground = 0x9DF7FF,
     .effect = Effect::twoLinesUpDown,
     .textCase = TextCase::uppercase,
     .hasShadow = true},
    {.name = "Terminal",
     .font = "JetBrainsMono",
     .base = 0x8DFF9A,
     .emphasis = 0xFFFFFF,
     .effect = Effect::creepingLine,
     .textCase = TextCase::lowercase,
     .glass = Material::materialDark},
    {.name = "Love letter",
     .font = "Lobster",
     .base = 0xFFE9EC,
     .emphasis = 0xFF6F88,
     .effect = Effect::twoLinesLeft,
     .hasShadow = true},
    {.name = "Evening",
     .font = "PlayfairDisplay-Black",
     .base = 0xFFFFFF,
     .emphasis = 0xD8B4FE,
     .effect = Effect::twoLinesDown,
     .hasShadow = true},
};

Ref<SubtitleStyleInfo> style(const Look& look) {
    // Falls back to the base colour, which suits the spoken word. For a background it would put a
    // box in the colour of the letters behind them, so the call below tests `activeBackground`
    // itself before using this.
    const auto color = [&](std::optional<std::uint32_t> number) { return Gradient(rgb(number.value_or(look.base))); };
    auto style = make<SubtitleStyleInfo>(look.name, color(look.base), color(look.emphasis), look.active.has_value(),
                                         color(look.active), look.activeBackground.has_value(),
                                         look.activeBackground ? color(look.activeBackground) : Gradient());
    // The look's id becomes a model of the catalogue first, and the Font is made from that model.
    style->font = make<Font>(as<FontModel>(ItemsManager::shared()->item(look.font)));
    style->animationEffect = look.effect;
    style->textCase = look.textCase;
    style->shadowEnabled = look.hasShadow;
    // Offset and radius are the same for every look, even one without a shadow; `shadowEnabled`
    // alone makes the difference.
    style->shadowOffset = CGSize{0, 3};
    style->shadowRadius = 8;
    // Set for every look, so one without glass carries an info with Material::none.
    style->glassinessInfo = make<GlassinessInfo>(look.glass);
    return style;
}

} // namespace

int main(int argc, char** argv) {
    const QGuiApplication application(argc, argv);
    std::vector<Ref<SubtitleStyleInfo>> styles;
    // All styles are built before the file is opened. Opening for writing empties the file, so a
    // failure while building leaves the former one as it was.
    for (const Look& look : looks)
        styles.push_back(style(look));
    // value(1) gives a null string when the argument is missing, where at(1) would be out of
    // range. QFile can't open a file without a name, so the program then ends with 1.
    QFile file(application.arguments().value(1));
    if (!file.open(QIODevice::WriteOnly)) return 1;
    file.write(encodeJSON(styles, JSONStyle::pretty));
    return 0;
}
