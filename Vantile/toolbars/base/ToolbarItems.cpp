#include "Vantile/toolbars/base/ToolbarItems.h"

#include "platform/foundation/Localized.h"

#include <array>

QString title(ToolbarItems item) {
    static constexpr std::array keys{
        "viewer.subtitles_style",
        "viewer.calendar_style",
        "viewer.fonts_items",
        "viewer.fonts_fonts",
        "viewer.calendar_title_fonts",
        "viewer.calendar_weekTitle_fonts",
        "viewer.calendar_dates_fonts",
        "calendar.tab.font",
        "calendar.tab.format",
        "calendar.tab.color",
        "calendar.tab.background",
        "calendar.tab.active_day",
        "calendar.tab.accents",
        "viewer.fonts_stickers",
        "viewer.fonts_photoStickers",
        "viewer.fonts_symbolStickers",
        "viewer.fonts_backdrops",
        "editor.background",
        "viewer.fonts_color",
        "viewer.emphasize_color",
        "viewer.font_size",
        "viewer.fonts_alignment",
        "viewer.fonts_effect",
        "viewer.fonts_animation",
        "viewer.fonts_arc",
        "viewer.fonts_background",
        "viewer.fonts_shadow",
        "viewer.fonts_outline",
        "viewer.fonts_alpha",
        "viewer.fonts_mask",
        "viewer.corners",
        "smallToolbarBlur",
        "smallToolbarNoise",
        "smallToolbarFilter",
        "smallToolbarGlass",
        "viewer.blend_mode",
    };
    static_assert(keys.size() == std::size_t(ToolbarItems::count), "Each panel needs its title.");
    return localized(QString::fromUtf8(keys[std::size_t(item)]));
}
