#include "Vantile/subtitles/tool/SubtitlesToolbarPremiumView.h"

#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double ringSize = 64, ringWidth = 2, symbolSize = 80.0 / 3;

// A part of a ring that goes round and round.
struct Turning {
    struct State : ObservableObject {
        Published<double> angle = 0;
    };

    View body(const Ref<State>& s) const {
        const Shape arc([](const CGRect& room) {
            const double radius = (room.width() - ringWidth) / 2;
            CGPath path;
            path.addArc(CGPoint(room.midX(), room.midY()), radius, -std::numbers::pi / 2 + 0.3, std::numbers::pi / 6,
                        true);
            return path;
        });
        // Two halves, since who has turned by a whole circle stands as before.
        const auto turn = [s] {
            withAnimation(Animation::linear(1.4).repeatForever(false), [s] { s->angle = std::numbers::pi; });
        };
        return ZStack({Circle().strokeBorder(UIColor::gray(1, 0.16), ringWidth),
                       arc.stroke(UIColor::white(), {.lineWidth = ringWidth}).rotation(s->angle).rotation(s->angle)})
            .onAppear(turn);
    }
};

View line(const QString& text, double size, UIFontWeight weight, double opacity) {
    return Text(text)
        .font(UIFont::system(size, weight))
        .foreground(UIColor::gray(1, opacity))
        .textAlignment(NSTextAlignment::center)
        .lineLimit(2)
        .minimumScaleFactor(0.7);
}

} // namespace

View SubtitlesToolbarPremiumView::body() const {
    using enum UIFontWeight;
    const View microphone = Symbol(u"mic"_s).font(UIFont::system(symbolSize)).foreground(UIColor::white());
    const View cross = Button(Symbol(u"xmark"_s)
                                  .font(UIFont::system(20))
                                  .foreground(UIColor::white())
                                  .accessibilityLabel(localized("common.close_button"))
                                  .frame(44, 44),
                              close);
    const View said = Text(words)
                          .font(UIFont::system(15))
                          .foreground(isFailure ? UIColor::named(u"errorColor"_s) : UIColor::gray(1, 0.64))
                          .textAlignment(NSTextAlignment::center)
                          .lineLimit(2);
    const View column =
        VStack(0, {ZStack({isFailure ? View() : View(Turning()), microphone}).frame(ringSize, ringSize),
                   line(title, 24, bold, 1).padding({11, 0, 0, 0}), line(subtitle, 17, bold, 0.6).padding({2, 0, 0, 0}),
                   said.padding({22, 16, 0, 16}), Spacer(0)})
            .allowsTightening()
            .padding({22, 16, 0, 16})
            .frame({.maxWidth = HUGE_VAL, .maxHeight = HUGE_VAL});
    return column.overlay(cross.padding({8, 0, 0, 4}), TopTrailing);
}
