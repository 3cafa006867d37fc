/*
 * Supplies the accent colour, title font, row card and divider that the calendar's settings pages
 * share.
 */
#include "Vantile/calendar/CalendarParts.h"

#include "platform/declarative/declarative.h"

using namespace Qt::StringLiterals;

UIColor accentColor() {
    return UIColor::named(u"premium_subtitles"_s);
}

UIFont sectionFont() {
    return UIFont::system(fontOf(Subheadline).pointSize(), UIFontWeight::medium);
}

View sectionTitle(const char* key) {
    return Text(key).font(sectionFont()).foreground(UIColor::white());
}

View card(const View& rows) {
    return rows.background(UIColor::named(u"toolbarItemBackgroundColor"_s)).clipShape(RoundedRectangle(14));
}

View cardDivider() {
    // Only the height is fixed; the width is left open so that the line can span its card.
    return View(UIColor::gray(1, 0.06)).frame({}, 0.5).padding({0, 16, 0, 0});
}
