/*
 * Finds the title of a panel in a constant table that follows the order of the enum, so the item
 * serves as the index and nothing is searched. The check below the table keeps the two in step
 * when the program is built.
 */
#include "Vantile/toolbars/base/ToolbarItems.h"

#include "platform/foundation/Localized.h"

#include <algorithm>
#include <array>

namespace {

using enum ToolbarItems;

struct Row {
    ToolbarItems item;
    const char* title;
};

// The keys that begin with "smallToolbar" are also titles in `SmallToolbarType.cpp`, so a new
// wording for one of them shows in both places.
constexpr auto rows = std::to_array<Row>({
    {subtitlesStyle, "viewer.subtitles_style"},
    {calendarStyle, "viewer.calendar_style"},
    {items, "viewer.fonts_items"},
    {fonts, "viewer.fonts_fonts"},
    {titleFont, "viewer.calendar_title_fonts"},
    {weekTitleFont, "viewer.calendar_weekTitle_fonts"},
    {datesFont, "viewer.calendar_dates_fonts"},
    {calendarFont, "calendar.tab.font"},
    {calendarAlignment, "calendar.tab.format"},
    {calendarColor, "calendar.tab.color"},
    {calendarBackground, "calendar.tab.background"},
    {calendarActiveDay, "calendar.tab.active_day"},
    {calendarSettings, "calendar.tab.accents"},
    {stickers, "viewer.fonts_stickers"},
    {photoStickers, "viewer.fonts_photoStickers"},
    {symbolSticker, "viewer.fonts_symbolStickers"},
    {backdrops, "viewer.fonts_backdrops"},
    {background, "editor.background"},
    {color, "viewer.fonts_color"},
    {emphasizeColor, "viewer.emphasize_color"},
    {fontSize, "viewer.font_size"},
    {alignment, "viewer.fonts_alignment"},
    {effect, "viewer.fonts_effect"},
    {animation, "smallToolbarEffect"},
    {gifAnimation, "viewer.fonts_animation"},
    {textPath, "viewer.fonts_arc"},
    {textBackground, "viewer.fonts_background"},
    {shadow, "viewer.fonts_shadow"},
    {outline, "viewer.fonts_outline"},
    {alpha, "viewer.fonts_alpha"},
    {mask, "viewer.fonts_mask"},
    {corners, "viewer.corners"},
    {blur, "smallToolbarBlur"},
    {noise, "smallToolbarNoise"},
    {filter, "smallToolbarFilter"},
    {glass, "smallToolbarGlass"},
    {compositionFilter, "viewer.blend_mode"},
});
// The size finds a row too few or too many; the comparison of neighbours finds rows that are
// swapped or doubled, which would give a panel the title of another.
static_assert(rows.size() == std::size_t(count) &&
                  std::ranges::adjacent_find(rows, std::greater_equal(), &Row::item) == rows.end(),
              "Each panel needs its row, in the same order.");

} // namespace

// `count` must not be passed: it has no row, and as an index it lies just past the end.
QString title(ToolbarItems item) {
    return localized(QString::fromUtf8(rows[std::size_t(item)].title));
}
