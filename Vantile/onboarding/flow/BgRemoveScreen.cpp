/*
 * Shows two prepared pictures on top of each other and lets the upper one fade, as if its ground
 * were being removed. The button calls removeGround, which changes three published flags over
 * time, and body derives the rest from them: the light line, the pill, the opacity of the upper
 * picture and the role of the button. Once done is set it stays set, and the button then runs
 * onNext. Wide screens put the words beside the picture, others over it.
 */
#include "Vantile/onboarding/flow/BgRemoveScreen.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/CGContext.h"

using namespace Qt::StringLiterals;

View CheckerboardView() {
    return Canvas([](CGContext& context, CGSize size) {
        constexpr double square = 14;
        context.fill({0, 0, size.width, size.height}, flowColor(0x17171C));
        for (int row = 0; row * square < size.height; ++row) {
            // The dark ground is already filled, so just every second square is painted. Odd rows
            // begin at column 1: row 0 has squares at x = 0, 28, 56 and row 1 at x = 14, 42, 70.
            // The last ones may reach past the edge.
            for (int column = row % 2; column * square < size.width; column += 2)
                context.fill({column * square, row * square, square, square}, flowColor(0x23232A));
        }
    });
}

View groundPill(bool isGone) {
    const View ground =
        isGone ? Capsule().fill(flowYellow())
               : Capsule()
                     .fill(UIColor::gray(0, 0.5))
                     .background(Material(UIBlurEffect::Style::systemUltraThinMaterialDark).clipShape(Capsule()));
    return Text(isGone ? "pellam.bg.after" : "pellam.bg.before")
        .font(bodyFont(10, UIFontWeight::heavy))
        .kerning(1)
        .foreground(isGone ? flowColor(0x0C0908) : UIColor::white())
        .padding(11, 5)
        .background(ground)
        .animation(Animation::easeInOut(0.3), isGone);
}

Task<> BgRemoveScreen::State::removeGround(bool isStill) {
    // A second tap, during the sweep or after it, must not start the sequence again.
    if (scanning || done) co_return;
    // With reduced motion there is no line and no wait, only the fade.
    if (isStill) {
        withAnimation(Animation::easeInOut(0.4), [this] { done = true; });
        co_return;
    }
    scanning = true;
    withAnimation(Animation::easeInOut(0.8), [this] { scanAtBottom = true; });
    // The sweep takes 0.8 seconds and the wait 0.76, so the upper picture begins to fade just
    // before the line arrives.
    co_await Task<>::sleepQuietly(0.76);
    withAnimation(Animation::easeInOut(0.55), [this] { done = true; });
    scanning = false;
    scanAtBottom = false;
}

View BgRemoveScreen::body(const Ref<State>& s) const {
    const bool isDone = s->done, isScanning = s->scanning;
    // The line is 5 points high. It starts at -6, just above its area, and ends 6 below the
    // height, so it enters and leaves out of sight.
    const View line = when(isScanning, [&] {
        return GeometryReader([s](CGSize size) {
                   const UIColor light = flowColor(0x38D2FF);
                   return View(light)
                       .frame(size.width, 5)
                       .shadow(12, {}, light.withAlphaComponent(0.75))
                       .shadow(22, {}, light.withAlphaComponent(0.6))
                       .offset(0, s->scanAtBottom ? size.height + 6 : -6)
                       .frame(size.width, size.height, Top);
               })
            .ignoresSafeArea()
            .allowsHitTesting(false);
    });
    const View bar =
        VStack(0, {HStack({Dots{total, idx}, Spacer(), groundPill(isDone)}).padding({8, flowMargin, 0, flowMargin}),
                   Spacer()});

    // A missing key gives an empty text, which adds nothing to the headline.
    const auto optional = [](const char* key) { return key ? localized(QString::fromUtf8(key)) : QString(); };
    Views words;
    if (kicker) {
        words.push_back(Text(kicker)
                            .font(displayFont(11, UIFontWeight::semibold))
                            .kerning(1.32)
                            .upperCase()
                            .foreground(flowYellow())
                            .padding({0, 0, 9, 0}));
    }
    words.push_back(FlowTitle{localized(title), optional(titleAccent)}.sized(27));
    words.push_back(flowSubtitle(sub, bodyFont(13.5), UIColor::gray(1, 0.72)).padding({9, 0, 0, 0}));
    if (foot) {
        words.push_back(
            HStack(8, {Text(u"✓"_s).foreground(flowColor(0x4ED17F)), Text(foot).foreground(UIColor::gray(1, 0.62))})
                .font(bodyFont(12.5))
                .padding({10, 0, 0, 0}));
    }
    const CTAButton next{.title = localized("pellam.cta.next"), .action = onNext};
    const CTAButton start{.title = isScanning ? localized("pellam.bg.removing") : localized(tryTitle),
                          .action = [s, isStill = env().reduceMotion] { return s->removeGround(isStill); }};
    words.push_back(View(isDone ? next : start).disabled(isScanning && !isDone).padding({18, 0, 0, 0}));

    if (isScreenWide()) {
        const View picture = ZStack({CheckerboardView(), FullBleedImage(u"After2"_s),
                                     FullBleedImage(u"Before2"_s).opacity(isDone ? 0 : 1), line})
                                 .overlay(groundPill(isDone).padding(14), TopTrailing);
        // The bar is not used in this layout, so the dots go in front of the words gathered so
        // far.
        words.insert(words.begin(), View(Dots{total, idx}).padding({0, 0, 24, 0}));
        return WordsBesidePicture(flowInk(), VStack(Leading, 0, words).fillWidth(Leading), picture);
    }
    return ZStack(
        {CheckerboardView().ignoresSafeArea(), FullBleedImage(u"After2"_s),
         FullBleedImage(u"Before2"_s).opacity(isDone ? 0 : 1), line,
         View(bottomScrim()).opacity(0.92).ignoresSafeArea().allowsHitTesting(false), bar,
         VStack(0, {Spacer(0), VStack(Leading, 0, words).fillWidth(Leading)}).padding({0, flowMargin, 4, flowMargin})});
}
