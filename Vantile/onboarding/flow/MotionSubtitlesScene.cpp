/*
 * Plays a caption over a picture as if it were being spoken. A loop in the state moves an index
 * from word to word, and the caption paints each word by comparing its own place with that index:
 * spoken, current or still to come. Loop and caption both split the same localized text, so the
 * index fits the list. The loop also sets off the slow zoom of the picture.
 */
#include "Vantile/onboarding/flow/MotionSubtitlesScene.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "Vantile/onboarding/flow/MotionScaffold.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

QStringList captionWords() {
    return localized("pellam.v5.subs.caption").split(u' ', Qt::SkipEmptyParts);
}

View badge() {
    const View ground =
        Capsule()
            .fill(UIColor::gray(0, 0.5))
            .background(Material(UIBlurEffect::Style::systemUltraThinMaterialDark).clipShape(Capsule()));
    const View words =
        Text("pellam.v5.subs.badge").font(UIFont::system(10, UIFontWeight::bold)).foreground(UIColor::white());
    return HStack(5, {Circle().fill(flowPink()).frame(7, 7), words}).padding(11, 5).background(ground);
}

} // namespace

Task<> MotionSubtitlesScene::State::speak() {
    zoomIn = true;
    while (true) {
        active = -1;
        co_await Task<>::sleep(0.5);
        const int count = int(captionWords().size());
        for (int i = 0; i < count; ++i) {
            withAnimation(Animation::spring(0.32, 0.7), [&] { active = i; });
            co_await Task<>::sleep(0.36);
        }
        co_await Task<>::sleep(1.6);
    }
}

View MotionSubtitlesScene::body(const Ref<State>& s) const {
    const bool isLarge = s->zoomIn;
    View photo = View(UIColor()).overlay(View(FlowPicture{u"V5SubsBg"_s})).scale(isLarge ? 1.14 : 1);
    // Without this animation, under reduced motion, the change of scale still happens but shows no
    // movement.
    if (!env().reduceMotion) photo = photo.animation(Animation::easeInOut(9).repeatForever(), isLarge);
    const View shade = flowFade(UIColor::black(), {{0.45, 0}, {0.72, 0.35}, {1, 0.72}});
    const View words = live([s] { return View(FlowWords{captionWords(), s->active, 16}); });
    const View card = ZStack({photo, shade, VStack({HStack({badge(), Spacer()}).padding({12, 12, 0, 12}), Spacer()}),
                              VStack({Spacer(), words.padding({0, 16, 26, 16})})})
                          .clipped();
    return MotionScaffold(idx, total, {"pellam.v5.subs", "pellam.cta.next", onNext}, MotionCanvas(card)).task([s] {
        return s->speak();
    });
}

View FlowWords::body() const {
    // Fewer than four words stay on one line. Otherwise the first line gets the larger half: seven
    // words split into four and three.
    const int count = int(words.size()), split = count < 4 ? count : (count + 1) / 2;
    const auto word = [&](int i) {
        const View text = Text(words[i].toUpper())
                              .font(UIFont::system(size, UIFontWeight::heavy).expanded())
                              .kerning(0.3)
                              .lineLimit(1)
                              .fixedSize(true, false);
        // Four dark copies, each moved 1.6 points to one side, lie behind the word and make its
        // outline.
        const View dark = text.foreground(UIColor::gray(0, 0.75));
        constexpr double edge = 1.6;
        return text.foreground(i == active ? flowYellow() : UIColor::white())
            .background(
                ZStack({dark.offset(-edge, 0), dark.offset(edge, 0), dark.offset(0, -edge), dark.offset(0, edge)}))
            .opacity(active < i ? 0.35 : 1)
            .scale(i == active ? 1.1 : 1)
            .shadow(5, {0, 2}, UIColor::gray(0, 0.45));
    };
    const auto line = [&](int from, int to) {
        Views views;
        for (int i = from; i < to; ++i)
            views.push_back(word(i));
        return HStack(6, views).minimumScaleFactor(0.6);
    };
    return VStack(5, {line(0, split), when(split < count, [&] { return line(split, count); })});
}
