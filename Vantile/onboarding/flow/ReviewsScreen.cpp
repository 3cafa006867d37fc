/*
 * Shows a rating, a wall of review cards that drifts below it and, over the lower end of both, a
 * footer with the button. The reviews are read once, when the state is made, and stay constant, so
 * rebuilding the page doesn't read the resource again. Each review becomes a card, and its place
 * in the list picks the card's avatar.
 */
#include "Vantile/onboarding/flow/ReviewsScreen.h"

#include "Vantile/onboarding/flow/DriftingWall.h"
#include "Vantile/onboarding/flow/FlowStyle.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

#include <array>

using namespace Qt::StringLiterals;

namespace {

// Always five full stars; the rating itself is shown as text and has no effect on them.
View stars(double size, double tracking) {
    return Text(u"★★★★★"_s).font(UIFont::system(size)).kerning(tracking).foreground(flowYellow());
}

View avatar(std::size_t seed) {
    struct Look {
        unsigned from, to;
        const char* symbol;
    };
    constexpr std::array looks{Look{0xFF6FA5, 0xFFC94D, "face.smiling.inverse"},
                               Look{0x7E63E8, 0xFF6FA5, "cat.fill"},
                               Look{0x43C683, 0x38D2FF, "heart.fill"},
                               Look{0xFFC94D, 0xFF8A4D, "sparkles"},
                               Look{0x38D2FF, 0x7E63E8, "star.fill"},
                               Look{0xFF8A4D, 0xFF6FA5, "crown.fill"},
                               Look{0xFF6FA5, 0x7E63E8, "flame.fill"},
                               Look{0x5BE0C8, 0x43C683, "sun.max.fill"}};
    // The place in the list decides, so a review keeps its look when the page is rebuilt. With
    // eight looks, the review at index 8 gets the same one as that at index 0.
    const Look& look = looks[seed % looks.size()];
    const View symbol = SymbolOrImage(QString::fromLatin1(look.symbol))
                            .font(UIFont::system(16, UIFontWeight::bold))
                            .foreground(UIColor::gray(1, 0.95))
                            .shadow(1, {0, 0.5}, UIColor::gray(0, 0.15));
    // The gradient runs from corner to corner, from {0, 0} to {1, 1}.
    return Circle()
        .fill(GradientFill{{flowColor(look.from), flowColor(look.to)}, {}, {0, 0}, {1, 1}})
        .overlay(symbol)
        .frame(36, 36);
}

struct ReviewCard {
    PellamReviews::Item review;
    std::size_t seed;

    bool operator==(const ReviewCard&) const = default;
    View body() const {
        const View name = Text(review.name).font(UIFont::system(14, UIFontWeight::semibold)).lineLimit(1);
        // Fixed in height but not in width: the text wraps at the card's edge and is shown in
        // full, so cards differ in height. The name above is held to one line instead.
        const View text = Text(review.text)
                              .font(UIFont::system(14))
                              .foreground(UIColor::gray(1, 0.85))
                              .lineSpacing(2.5)
                              .fixedSize(false, true);
        const View header =
            HStack(10, {avatar(seed), VStack(Leading, 1, {name.foreground(UIColor::white()), stars(10, 1)}), Spacer()});
        const Shape outline = RoundedRectangle(16);
        return VStack(Leading, 9, {header, text})
            .padding(15)
            .fillWidth(Leading)
            .background(outline.fill(UIColor::gray(1, 0.065)).overlay(outline.stroke(flowLine())));
    }
};

// There is one picture for both sides; a horizontal scale of -1 flips it for the trailing one.
View laurel(bool isMirrored) {
    return SymbolOrImage(u"laurel.leading"_s)
        .font(UIFont::system(44))
        .foreground(flowYellow().withAlphaComponent(0.9))
        .scale(isMirrored ? -1 : 1, 1);
}

} // namespace

View ReviewsScreen::body(const Ref<State>& s) const {
    const View rating =
        VStack(3, {Text(s->reviews.rating).font(displayFont(38, UIFontWeight::heavy)).foreground(UIColor::white()),
                   stars(15, 2)});
    const View header =
        VStack(6, {HStack(10, {laurel(false), rating, laurel(true)}),
                   Text("pellam.reviews.rating").font(bodyFont(12, UIFontWeight::semibold)).foreground(flowDim())})
            .fillWidth()
            .padding({26, 0, 0, 0});

    Views cards;
    // Without reviews the wall is just empty, and the header and the footer stay.
    for (std::size_t i = 0; i < s->reviews.items.size(); ++i)
        cards.push_back(ReviewCard{s->reviews.items[i], i});
    // The gap goes both to the stack and to the wall that moves it, so the two must get the same
    // value. At 16 points a second, 800 points take 50 seconds.
    constexpr double gap = 11, pointsPerSecond = 16;
    // In a mask only the opacity counts, not the black. Cards come in over the first 5 percent and
    // go out over the last 8.
    const View wall = View(DriftingWall{VStack(gap, cards).padding(20, 0), gap, pointsPerSecond})
                          .mask(flowFade(UIColor::black(), {{0, 0}, {0.05, 1}, {0.92, 1}, {1, 0}}))
                          .frame({.maxWidth = 600})
                          .padding({18, 0, 0, 0});

    const FlowTitle title{.title = localized("pellam.reviews.footer"),
                          .accent = localized("pellam.reviews.footer.accent"),
                          .alignment = NSTextAlignment::center};
    const View button = CTAButton{.title = localized(QString::fromLatin1(cta)), .action = onNext};
    // Begins 34 points above the footer and is clear there, so the cards sink into the ground
    // without a hard edge. Touches pass through it.
    const View ground = View(flowFade(flowInk(), {{0, 0}, {0.5, 1}, {1, 1}})).padding({-34, 0, 0, 0}).ignoresSafeArea();
    const View footer = VStack(0, {title.sized(23), button.padding({16, 0, 0, 0})})
                            .fillWidth()
                            .padding({26, flowMargin, 12, flowMargin})
                            .background(ground.allowsHitTesting(false));

    // The footer lies on top at the bottom. The 150 points keep the header and the wall above that
    // strip, so they have to grow if the footer gets much taller.
    return ZStack(Bottom,
                  {View(flowInk()).ignoresSafeArea(), VStack(0, {header, wall}).padding({0, 0, 150, 0}), footer});
}
