#pragma once

#include "Vantile/items/TextCase.h"
#include "platform/graphics/TextAttributes.h"

class QString;
class UIImage;

// What the strip below the canvas can offer.
struct SmallToolbarType {
    enum Kind {
        // These four show a state, which is their value.
        alignment,
        textCase,
        layers,
        expand,
        add,
        copy,
        duplicate,
        delete_,
        edit,
        keyboard,
        color,
        crop,
        path,
        fontSize,
        subtitlesStyle,
        subtitlesEffect,
        effect,
        lineSpacing,
        letterSpacing,
        textBackground,
        shadow,
        outline,
        opacity,
        blur,
        noise,
        filter,
        glass,
        compositionFilter,
        metallic,
        roughness,
        mask,
        corners,
        gifAnimation,
        rotate,
        collage,
        removeBG,
        subtitles,
        calendar,
        font,
        sticker,
        photoSticker,
        symbolSticker,
        backdrop,
        drawing,
        asset,
        settings,
        duration,
        // How many there are.
        count,
    };

    SmallToolbarType(Kind kind, int value = 0)
        : kind(kind)
        , value(value) {}
    SmallToolbarType(NSTextAlignment value)
        : SmallToolbarType(alignment, int(value)) {}
    SmallToolbarType(TextCase value)
        : SmallToolbarType(textCase, int(value)) {}

    Kind kind;
    int value;

    Ref<UIImage> image() const;
    QString title() const;

    bool operator==(const SmallToolbarType&) const = default;
};
