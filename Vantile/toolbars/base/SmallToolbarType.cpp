/*
 * Turns a kind and its value into the image, title and panel for an action of the strip. A
 * constant table holds one row for each kind, in the order of the enum, so the kind itself is the
 * index. `image()` and `title()` go through `row()`, which brings in the state of the four kinds
 * that show one. `panel()` reads the table directly, because a panel does not depend on the value,
 * and `panelBeside()` adds answers for three more kinds.
 */
#include "Vantile/toolbars/base/SmallToolbarType.h"

#include "Vantile/toolbars/base/ToolbarItems.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace {

using enum SmallToolbarType::Kind;

struct Row {
    SmallToolbarType::Kind kind;
    // Of the program, or a symbol of the system.
    const char* image;
    // A key for `localized`, not the words themselves.
    const char* title;
    // Empty where `panel()` has nothing to answer; `panelBeside()` may still name one for that
    // kind.
    std::optional<ToolbarItems> panel = {};
};

// A new kind goes in at the same place here as in the enum, since nothing searches this table. The
// first two have no image of their own: `row()` puts one in from the value before anybody reads
// it.
constexpr auto rows = std::to_array<Row>({
    {alignment, nullptr, "smallToolbarAligment", ToolbarItems::alignment},
    {textCase, nullptr, "smallToolbarTextCase"},
    {layers, "smallToolbarLayers", "smallToolbarLayers"},
    {expand, "smallToolbarExpand", "smallToolbarCollapse"},
    {add, "smallToolbarNew", "smallToolbarAdd"},
    {copy, "smallToolbarCopy", "smallToolbarCopy"},
    {duplicate, "smallToolbarDuplicate", "smallToolbarDuplicate"},
    {delete_, "smallToolbarDelete", "smallToolbarDelete"},
    {edit, "smallToolbarEdit", "smallToolbarEdit"},
    {keyboard, "smallToolbarKeyboard", "smallToolbarKeyboard"},
    {color, "smallToolbarColor", "smallToolbarColor", ToolbarItems::color},
    {crop, "crop.rotate", "smallToolbarCrop"},
    {path, "smallToolbarLetterArc", "smallToolbarLetterArc", ToolbarItems::textPath},
    {fontSize, "smallToolbarEffects", "smallToolbarFontSize"},
    {subtitlesStyle, "smallToolbarSubtitlesStyle", "smallToolbarSubtitlesStyle", ToolbarItems::subtitlesStyle},
    {subtitlesEffect, "smallToolbarEffects", "smallToolbarSubtitlesEffect"},
    {effect, "smallToolbarAnimation", "smallToolbarEffect"},
    {lineSpacing, "smallToolbarLineSpacing", "smallToolbarLinespace", ToolbarItems::alignment},
    {letterSpacing, "smallToolbarLetterSpacing", "smallToolbarLeterSpacing", ToolbarItems::alignment},
    {textBackground, "smallToolbarTextBackground", "smallToolbarTextBackground", ToolbarItems::textBackground},
    {shadow, "smallToolbarShadow", "smallToolbarShadow", ToolbarItems::shadow},
    {outline, "smallToolbarOutline", "smallToolbarOutline", ToolbarItems::outline},
    {opacity, "smallToolbarOpacity", "smallToolbarOpacity"},
    {blur, "smallToolbarBlur", "smallToolbarBlur", ToolbarItems::blur},
    {noise, "smallToolbarNoise", "smallToolbarNoise", ToolbarItems::noise},
    {filter, "smallToolbarFilter", "smallToolbarFilter", ToolbarItems::filter},
    {glass, "smallToolbarGlassEffects", "smallToolbarGlass", ToolbarItems::glass},
    {compositionFilter, "smallToolbarCompositionFilter", "smallToolbarBlendMode", ToolbarItems::compositionFilter},
    {metallic, "smallToolbarOpacity", "smallToolbarMetallic"},
    {roughness, "smallToolbarOpacity", "smallToolbarRoughness"},
    {mask, "smallToolbarMask", "smallToolbarMask", ToolbarItems::mask},
    {corners, "smallToolbarCorners", "smallToolbarCorners", ToolbarItems::corners},
    {gifAnimation, "smallToolbarGifAnimation", "smallToolbarGifAnimation", ToolbarItems::gifAnimation},
    {rotate, "smallToolbar3DRotate", "smallToolbarRotate"},
    {collage, "smallToolbarCollage", "smallToolbarCollage"},
    {removeBG, "smallToolbarRemoveBG", "smallToolbarRemoveBG"},
    {subtitles, "smallToolbarSubtitles", "smallToolbarSubtitles"},
    {calendar, "calendar", "smallToolbarCalendar"},
    {font, "smallToolbarFonts", "smallToolbarFont", ToolbarItems::fonts},
    {sticker, "smallToolbarStickers", "smallToolbarSticker", ToolbarItems::stickers},
    {photoSticker, "smallToolbarPhotoStickers", "smallToolbarPhotoSticker", ToolbarItems::photoStickers},
    {symbolSticker, "smallToolbarSymbolStickers", "viewer.symbol", ToolbarItems::symbolSticker},
    {backdrop, "smallToolbarBackdrop", "smallToolbarBackdrop"},
    {drawing, "smallToolbarDrawings", "smallToolbarDrawing"},
    {asset, "smallToolbarAsset", "smallToolbarAsset", ToolbarItems::background},
    {settings, "smallToolbarSettings", "smallToolbarSettings"},
    {duration, "smallToolbarAnimationDuration", "smallToolbarDuration"},
    {split, "rectangle.split.2x1", "menu.split"},
    {trim, "timeline.selection", "viewer.trim_asset"},
    {speed, "speedometer", "menu.speed"},
    {move, "arrow.left.arrow.right", "menu.move"},
    {replace, "rectangle.2.swap", "viewer.change_asset"},
});
// The search looks for a neighbour that is not greater than the one before, so it catches a
// doubled row as well as a swapped one. With `copy` (5) and `duplicate` (6) exchanged, 6 comes
// before 5 and the build stops. The size alone would not show that.
static_assert(rows.size() == count && std::ranges::adjacent_find(rows, std::greater_equal(), &Row::kind) == rows.end(),
              "Each kind needs its row, in the same order.");

// Whatever is not left, centred or justified gets the picture for right, so a number without a
// case here still yields a name and not null.
const char* image(NSTextAlignment alignment) {
    switch (alignment) {
    case NSTextAlignment::left:
        return "text.alignleft";
    case NSTextAlignment::center:
        return "text.aligncenter";
    case NSTextAlignment::justified:
        return "text.justify";
    default:
        return "text.alignright";
    }
}

// Likewise, anything but normal and uppercase counts as lowercase.
const char* image(TextCase textCase) {
    return textCase == TextCase::normal      ? "smallToolbarNormalIcon"
           : textCase == TextCase::uppercase ? "smallToolbarUppercaseIcon"
                                             : "smallToolbarLowercaseIcon";
}

// Four kinds show their value.
Row row(const SmallToolbarType& type) {
    // A copy, so that the image can be exchanged while the table stays constant. A centred
    // `alignment`, for example, starts from row 0 with a null image, receives "text.aligncenter"
    // and keeps the title of the table.
    Row row = rows[type.kind];
    if (type.kind == alignment) row.image = image(NSTextAlignment(type.value));
    if (type.kind == textCase) row.image = image(TextCase(type.value));
    // Here a value other than 0 changes both image and title, so the whole row is replaced:
    // `layers` with 0 keeps the title "smallToolbarLayers", with 1 it gets
    // "smallToolbarLayersClose". These rows name no panel, which is one more reason for `panel()`
    // to read the table itself.
    if (type.kind == layers && type.value) return {layers, "smallToolbarLayersPressed", "smallToolbarLayersClose"};
    if (type.kind == expand && type.value) return {expand, "smallToolbarShrink", "smallToolbarExpand"};
    return row;
}

} // namespace

// The beginning of the name decides where the image is looked for: "smallToolbarCrop" would be one
// of the program, "crop.rotate" is a symbol of the system. A new image of the program therefore
// needs the same beginning.
Ref<UIImage> SmallToolbarType::image() const {
    const QString name = QString::fromUtf8(row(*this).image);
    return name.startsWith(u"smallToolbar"_s) ? UIImage::named(name) : UIImage::system(name);
}

QString SmallToolbarType::title() const {
    return localized(QString::fromUtf8(row(*this).title));
}

std::optional<ToolbarItems> SmallToolbarType::panel() const {
    return rows[kind].panel;
}

// For these three kinds `panel()` is empty. `opacity`, for example, gives nothing there and
// `alpha` here, while `blur` gives the same panel in both and `metallic` gives none in either.
std::optional<ToolbarItems> SmallToolbarType::panelBeside() const {
    return kind == opacity           ? ToolbarItems::alpha
           : kind == effect          ? ToolbarItems::animation
           : kind == subtitlesEffect ? ToolbarItems::effect
                                     : panel();
}
