#include "Vantile/calendar/CalendarTargetPills.h"

#include "Vantile/calendar/CalendarParts.h"
#include "platform/ui/UIFeedbackGenerator.h"

using namespace Qt::StringLiterals;

View CalendarTargetPills::body(const Ref<State>& s) const {
    const UIColor accent = accentColor();
    const Animation slide = Animation::easeOut(0.22);
    const auto pill = [=, *this](int index) {
        const bool isChosen = index == selection;
        const UIFont font = fontOf(Subheadline);
        const View word = Text(titles[index])
                              .font(isChosen ? UIFont::system(font.pointSize(), UIFontWeight::semibold) : font)
                              .foreground(isChosen ? accent : UIColor::gray(1, 0.55));
        const View line =
            ZStack({View(UIColor::clear()),
                    when(isChosen,
                         [&] { return Capsule().fill(accent).transition({.origin = Identity(u"underline"_s)}); })})
                .frame({}, 2);
        // As wide as the word.
        return Button(word.padding({0, 0, 8, 0}).overlay(line, Bottom),
                      [=, *this] { withAnimation(slide, [&] { choose(index); }); })
            .buttonStyle(ButtonStyle::plain)
            .id(index);
    };
    return ScrollView(Axis::horizontal, HStack(24, {ForEach(int(titles.size()), pill)}).padding(20, 4), false)
        .scrollProxy(s->scroll)
        .onChange(selection, [s, chosen = selection] {
            s->scroll.scrollTo(chosen, Center, true);
            UISelectionFeedbackGenerator().selectionChanged();
        });
}

View pillsAbove(const View& pills, const View& list) {
    const UIColor panel = UIColor::named(u"toolbarBackgroundColor"_s);
    // The first row begins below it.
    constexpr double fadeHeight = 10;
    const View fade =
        View(GradientFill{{panel, panel.withAlphaComponent(0)}}).frame({}, fadeHeight).allowsHitTesting(false);
    return VStack(
        0, {pills.padding({4, 0, 0, 0}), list.ignoresSafeArea().padding({fadeHeight, 0, 0, 0}).overlay(fade, Top)});
}
