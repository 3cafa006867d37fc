/*
 * Shows a pile of picture cards that can be dragged away one by one. The pile's state counts how
 * many cards have gone and holds the current pull; gestures change these values, and each card
 * works out its place, size and turn from them. Only three cards are built at a time, and their
 * titles and colours repeat from a fixed list.
 */
#include "tests/declarative/Samples.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

struct Card {
    const char* title;
    UIColor from, to;
};

// Built on the first call and never destroyed, so references to the cards hold until the program
// ends.
const std::array<Card, 5>& cards() {
    static const auto& all = *new std::array<Card, 5>{{{"Evening by the sea", {0.95, 0.45, 0.3}, {0.35, 0.15, 0.4}},
                                                       {"First snow", {0.75, 0.85, 0.95}, {0.25, 0.4, 0.6}},
                                                       {"Market day", {0.95, 0.75, 0.3}, {0.6, 0.25, 0.1}},
                                                       {"Night drive", {0.3, 0.25, 0.7}, {0.05, 0.05, 0.15}},
                                                       {"Old garden", {0.5, 0.75, 0.4}, {0.1, 0.3, 0.25}}}};
    return all;
}

// Cards on a pile. A drag throws the first one away, a tap turns a heart on.
struct Pile {
    struct State : ObservableObject {
        Published<int> first = 0;
        Published<CGPoint> pull;
        Published<bool> isLiked = false;
        Published<bool> hasAppeared = false;

        // Decides by where the drag is predicted to end, and only sideways: (100, 500) springs
        // back, while 160 or more to either side throws the card away.
        void release(CGPoint way) {
            if (std::abs(way.x) < 160) return withAnimation(Animation::spring(0.4, 0.7), [this] { pull = CGPoint(); });
            // The heart and the pull belong to whichever card is first, so they must be cleared
            // together with the step to the next card, or that one would inherit them.
            withAnimation(Animation::easeOut(0.25), [this] {
                isLiked = false;
                pull = CGPoint();
                first = first + 1;
            });
        }
    };

    View card(const Ref<State>& s, int number) const {
        // Numbers grow without end while the list has five cards, so they wrap: number 7 shows the
        // card at index 2, "Market day".
        const Card& shown = cards()[std::size_t(number) % cards().size()];
        const int depth = number - s->first;
        const bool isFirst = depth == 0;
        // Only the front card follows the finger; those behind stay in place.
        const CGPoint pull = isFirst ? s->pull.get() : CGPoint();
        // Depth sets how far back a card looks: depth 1 is scaled to 0.94 and raised by 28, depth
        // 2 to 0.88 and 56. The rear card also fades in first, since the delays are 0, 0.08 and
        // 0.16 from back to front.
        return Rectangle()
            .fill(GradientFill{.colors = {shown.from, shown.to}, .end = {1, 1}})
            .overlay(Text(QString::fromUtf8(shown.title)).font(Title).foreground(UIColor::white()).padding(20),
                     BottomLeading)
            .overlay(Symbol(isFirst && s->isLiked ? u"heart.fill"_s : u"heart"_s)
                         .font(UIFont::system(22))
                         .foreground(UIColor::white())
                         .scale(isFirst && s->isLiked ? 1.3 : 1)
                         .padding(18),
                     TopTrailing)
            .frame(300, 420)
            .clipShape(RoundedRectangle(20))
            .shadow(16, {0, 12}, UIColor::gray(0, 0.45))
            .rotation(pull.x / 1200)
            .scale(1 - 0.06 * depth)
            .offset(pull.x, pull.y - 28 * depth)
            .opacity(s->hasAppeared ? 1 : 0)
            .animation(Animation::easeOut(0.4).after(0.08 * (2 - depth)), s->hasAppeared)
            .transition(isFirst ? Transition::move(Trailing).combined(Transition::fade()) : Transition::fade());
    }

    View body(const Ref<State>& s) const {
        // The farthest card comes first, because later views in a ZStack lie on top. The number is
        // each card's identity: when first goes from 0 to 1, cards 1 and 2 move up, 3 comes in and
        // 0 leaves. Adding 0 turns the published value into a plain int like the other two.
        return ZStack({ForEach(
                          std::vector{s->first + 2, s->first + 1, s->first + 0}, [](int number) { return number; },
                          [this, s](int number) { return card(s, number); })})
            .frame(390, 560)
            .onTapGesture([s] { withAnimation(Animation::spring(0.3, 0.5), [s] { s->isLiked = !s->isLiked; }); })
            .gesture({.onChanged = [s](const DragGesture::Value& value) { s->pull = value.translation; },
                      .onEnded = [s](const DragGesture::Value& value) { s->release(value.predictedEndTranslation); }})
            .onAppear([s] { s->hasAppeared = true; });
    }
};

} // namespace

// Only the background runs on under the safe area; the text and the pile stay within it.
View SampleCards::body() const {
    return VStack(12, {Text(u"What are you in the mood for?"_s).font(Title2), Pile()})
        .fillWidth()
        .background(View(UIColor::named(u"editorVCBackgroundColor"_s)).ignoresSafeArea());
}
