/*
 * Builds the panel that picks the typeface for one text of the calendar. body settles on a target
 * that the style shows and hands its font to the font list, together with the action that replaces
 * it.
 */
#include "Vantile/calendar/CalendarFontTabView.h"

#include "Vantile/calendar/CalendarTargetPills.h"
#include "Vantile/calendar/ControlBridges.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/toolbars/FontsView.h"

View CalendarFontTabView::body(const Ref<State>& s) const {
    const Ref<CalendarStyleInfo> style = calendar->style;
    const std::vector<CalendarFontTarget> shown = availableTargets(*style);
    const CalendarFontTarget target = chosenOf(shown, s->target);
    // Only the face changes.
    const auto choose = [style, target](const Ref<FontModel>& chosen) {
        auto& font = fontOf(*style, target);
        const Ref<Font> old = font;
        // A new Font is assigned instead of altering the old one, so the change goes through the
        // style's own Published member. Tint, alignment and spacings are carried over, which keeps
        // what was set in the alignment tab.
        font = make<Font>(chosen, old->tintColor, old->alignment, old->lineSpacing, old->letterSpacing);
    };
    return pillsAbove(targetPills(shown, s->target, localizedTitle),
                      FontsViewRepresentable{fontsView, fontOf(*style, target), {}, choose});
}
