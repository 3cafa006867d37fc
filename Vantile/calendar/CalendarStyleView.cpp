#include "Vantile/calendar/CalendarStyleView.h"

#include "Vantile/calendar/CalendarStyleRow.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

void report(const char* action, const QString& style) {
    reportEvent(u"Calendar"_s, {{QString::fromLatin1(action), style}});
}

View roundButton(const char* symbol, const char* name, const Action& action) {
    return Button(Symbol(QString::fromLatin1(symbol))
                      .font(UIFont::system(18, UIFontWeight::medium))
                      .foreground(UIColor::white())
                      .frame(50, 50)
                      .background(Circle().fill(UIColor::named(u"menuButtonColor"_s)))
                      .overlay(Circle().strokeBorder(UIColor::gray(1, 0.12), 0.5)),
                  action)
        .buttonStyle(ButtonStyle::plain)
        .accessibilityLabel(localized(QString::fromLatin1(name)))
        .shadow(12, {0, 8}, UIColor::gray(0, 0.35));
}

} // namespace

// The calendar gets a copy, so that what is changed in it changes no other one.
void CalendarStyleView::applyStyle(const CalendarStyleInfo& style) const {
    report("Apply Style", style.name);
    calendar->style = style.copyToWear();
}

void CalendarStyleView::addStyle() const {
    report("Add Style", QString());
    const Ref<CalendarStyleInfo> added = calendar->style->copy();
    added->name = u"Custom"_s;
    CalendarStyleManager::shared()->addStyle(added);
    applyStyle(*added);
}

void CalendarStyleView::deleteStyle() const {
    const auto& manager = CalendarStyleManager::shared();
    const Ref<CalendarStyleInfo> worn = calendar->style;
    report("Delete Style", worn->name);
    manager->deleteStyle(*worn);
    applyStyle(*manager->styles->front());
}

View CalendarStyleView::body() const {
    const auto& manager = CalendarStyleManager::shared();
    const auto card = [view = *this](const Ref<CalendarStyleInfo>& style) {
        const bool isWorn = view.calendar->style->id == style->id;
        return Button(View(CalendarStyleRow{style, view.calendar, isWorn}).scaledToFit(1),
                      [view, style] { view.applyStyle(*style); })
            .buttonStyle(ButtonStyle::plain);
    };
    const View buttons = VStack(12, {when(manager->isOwn(*calendar->style.get()),
                                          [this] {
                                              return roundButton("calendar.badge.minus", "calendar.delete_style",
                                                                 [view = *this] { view.deleteStyle(); });
                                          }),
                                     roundButton("plus", "calendar.save_style", [view = *this] { view.addStyle(); })});
    // Two on a phone and in the narrowest panel.
    constexpr double narrowest = 126;
    return ScrollView(LazyVGrid({GridItem::adaptive(narrowest)}, 16,
                                {ForEach(manager->styles.get(), &CalendarStyleInfo::id, card)})
                          .padding(16, 8))
        .overlay(buttons.padding(), BottomTrailing);
}
