#pragma once

#include "Vantile/items/TextCase.h"
#include "platform/graphics/TextAttributes.h"

#include <optional>

class QString;
class UIImage;
enum class ToolbarItems;

// What the strip below the canvas can offer. Each kind has a row in `SmallToolbarType.cpp`.
struct SmallToolbarType {
    enum Kind {
        // The first four show a state, which is their value.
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
        // Of a clip
        split,
        trim,
        speed,
        move,
        replace,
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
    // The panel of the element's toolbar that it opens, if it does no more than that.
    std::optional<ToolbarItems> panel() const;
    // Beside the page there is also one for what the strip otherwise does in its own place.
    std::optional<ToolbarItems> panelBeside() const;

    bool operator==(const SmallToolbarType&) const = default;
};
