#include "Vantile/toolbars/base/SmallToolbarType.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

#include <array>

namespace {

struct Look {
    // Of the program, or a symbol of the system.
    const char* image;
    const char* title;
};

Look look(NSTextAlignment alignment) {
    constexpr const char* title = "smallToolbarAligment";
    switch (alignment) {
    case NSTextAlignment::left:
        return {"text.alignleft", title};
    case NSTextAlignment::center:
        return {"text.aligncenter", title};
    case NSTextAlignment::justified:
        return {"text.justify", title};
    default:
        return {"text.alignright", title};
    }
}

Look look(TextCase textCase) {
    constexpr const char* title = "smallToolbarTextCase";
    return textCase == TextCase::normal      ? Look{"smallToolbarNormalIcon", title}
           : textCase == TextCase::uppercase ? Look{"smallToolbarUppercaseIcon", title}
                                             : Look{"smallToolbarLowercaseIcon", title};
}

Look look(const SmallToolbarType& type) {
    // From `add` on. Two of the keys have a Cyrillic letter.
    static constexpr auto looks = std::to_array<Look>({
        {"smallToolbarNew", "smallToolbarAdd"},
        {"smallToolbarCopy", "smallToolbarCopy"},
        {"smallToolbarDuplicate", "smallToolbarDuplicate"},
        {"smallToolbarDelete", "smallToolbarDelete"},
        {"smallToolbarEdit", "smallToolbarEdit"},
        {"smallToolbarKeyboard", "smallToolbarKeyboard"},
        {"smallToolbarColor", "smallToolbarColor"},
        {"crop.rotate", "smallToolbarCrop"},
        {"smallToolbarLetterArc", "smallToolbarLetterArc"},
        {"smallToolbarEffects", "smallToolbarFontSize"},
        {"smallToolbarSubtitlesStyle", "smallToolbarSubtitlesStyle"},
        {"smallToolbarEffects", "smallToolbarSubtitlesEffect"},
        {"smallToolbarAnimation", "smallToolbarEffect"},
        {"smallToolbarLineSpacing", "smallToolbarLinespace"},
        {"smallToolbarLetterSpacing", "smallToolbarLeterSpacing"},
        {"smallToolbarTextBackground", "smallToolbarTextBackground"},
        {"smallToolbarShadow", "smallToolbarShadow"},
        {"smallToolbarOutline", "smallToolbarOutline"},
        {"smallToolbarOpacity", "smallToolbarOpacity"},
        {"smallToolbarBlur", "smallToolbarBlur"},
        {"smallToolbarNoise", "smallToolbarNoise"},
        {"smallToolbarFilter", "smallToolbarFilter"},
        {"smallToolbarGlassEffects", "smallToolbarGlass"},
        {"smallToolbarCompositionFilter", "smallToolbarBlendMode"},
        {"smallToolbarOpacity", "smallToolbarMetallic"},
        {"smallToolbarOpacity", "smallToolbarRoughness"},
        {"smallToolbarMask", "smallToolbarMask"},
        {"smallToolbarCorners", "smallToolbarCorners"},
        {"smallToolbarGifAnimation", "smallToolbarGifAnimation"},
        {"smallToolbar3DRotate", "smallToolbarRotate"},
        {"smallToolbarCollage", "smallToolbarCollage"},
        {"smallToolbarRemoveBG", "smallToolbarRemoveBG"},
        {"smallToolbarSubtitles", "smallToolbarSubtitles"},
        {"calendar", "smallToolbarCalendar"},
        {"smallToolbarFonts", "smallToolbarFont"},
        {"smallToolbarStickers", "smallToolbarStiсker"},
        {"smallToolbarPhotoStickers", "smallToolbarPhotoSticker"},
        {"smallToolbarSymbolStickers", "viewer.symbol"},
        {"smallToolbarBackdrop", "smallToolbarBackdrop"},
        {"smallToolbarDrawings", "smallToolbarDrawing"},
        {"smallToolbarAsset", "smallToolbarAsset"},
        {"smallToolbarSettings", "smallToolbarSettings"},
        {"smallToolbarAnimationDuration", "smallToolbarDuration"},
    });
    static_assert(looks.size() == SmallToolbarType::count - SmallToolbarType::add, "Each kind needs its look.");
    switch (type.kind) {
    case SmallToolbarType::alignment:
        return look(NSTextAlignment(type.value));
    case SmallToolbarType::textCase:
        return look(TextCase(type.value));
    case SmallToolbarType::layers:
        return type.value ? Look{"smallToolbarLayersPressed", "smallToolbarLayersClose"}
                          : Look{"smallToolbarLayers", "smallToolbarLayers"};
    case SmallToolbarType::expand:
        return type.value ? Look{"smallToolbarShrink", "smallToolbarExpand"}
                          : Look{"smallToolbarExpand", "smallToolbarСollapse"};
    default:
        return looks[std::size_t(type.kind - SmallToolbarType::add)];
    }
}

} // namespace

Ref<UIImage> SmallToolbarType::image() const {
    const QString name = QString::fromUtf8(look(*this).image);
    return name.startsWith(QStringLiteral("smallToolbar")) ? UIImage::named(name) : UIImage::system(name);
}

QString SmallToolbarType::title() const {
    return localized(QString::fromUtf8(look(*this).title));
}
