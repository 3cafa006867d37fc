/*
 * Holds six onboarding scenes, each a body() drawn from an observable State. A coroutine or a run
 * of delayed animations changes the published values, and the views follow; most scenes start by
 * themselves, while the cut-out waits for its button. Several stages share the height and
 * placement helpers at the top, so that their cards keep clear of the words that the scaffold lays
 * over them.
 */
#include "Vantile/onboarding/flow/MotionScenes.h"

#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/onboarding/flow/BgRemoveScreen.h"
#include "Vantile/onboarding/flow/DemoCards.h"
#include "Vantile/onboarding/flow/DriftingWall.h"
#include "Vantile/onboarding/flow/FlowStyle.h"
#include "Vantile/onboarding/flow/MotionFonts.h"
#include "Vantile/onboarding/flow/MotionScaffold.h"
#include "Vantile/onboarding/flow/PellamOnboardingTemplates.h"
#include "Vantile/onboarding/flow/TemplateWalls.h"
#include "Vantile/rendering/ElementLayers.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/columnsFor.h"

#include <array>
#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

// The radius is divided by width and height separately, since gradient points are shares of the
// area. With radius 260 on a width of 390 the end lies at 0.5 + 0.67 = 1.17, beyond the edge. The
// outer colour is the same one at opacity 0, so that the glow thins out without changing its hue.
View glow(const UIColor& color, double opacity, double radius) {
    return GeometryReader([=](CGSize size) {
               // The gradient reaches its end at the given radius, whatever the size of the screen.
               return View(GradientFill{{color.withAlphaComponent(opacity), color.withAlphaComponent(0)},
                                        {},
                                        {0.5, 0.5},
                                        {0.5 + radius / size.width, 0.5 + radius / size.height},
                                        CAGradientLayerType::radial});
           })
        .ignoresSafeArea()
        .allowsHitTesting(false);
}

View foot(const char* cta, const Action& onNext, double above) {
    return View(CTAButton{.title = localized(QString::fromLatin1(cta)), .action = onNext})
        .padding({above, flowMargin, 6, flowMargin});
}

// A card of a story, as high as the words below leave it.
constexpr double stageTop = 92, stageFoot = 360, leastStage = 240;
// A height of 844 leaves 484 for the card. From 600 downwards the result stays at 240, so on a
// very low screen the card may reach into the space of the words.
double stageHeight(double height) {
    return std::max(height - stageFoot, leastStage);
}
View onStage(CGSize size, const View& card) {
    return card.clipShape(RoundedRectangle(22)).padding({stageTop, 0, 0, 0}).frame(size.width, size.height, Top);
}

} // namespace

// Clears all four flags first, so that a second appearance plays the greeting again from the
// start. The delays count from this call, not from one another; the button comes last and is fully
// there after 2.5 s.
void MotionWelcome::State::begin() {
    for (Published<bool>* line : {&showHello, &showThx, &showSub, &showCTA})
        *line = false;
    const auto show = [](Published<bool>& line, double duration, double delay) {
        withAnimation(Animation::easeOut(duration).after(delay), [&] { line = true; });
    };
    show(showHello, 0.6, 0.4);
    show(showThx, 0.6, 1);
    show(showSub, 0.6, 1.5);
    show(showCTA, 0.5, 2);
}

View MotionWelcome::body(const Ref<State>& s) const {
    // Hidden words are transparent but keep their place in the stack, so the picture above them
    // does not jump as the lines come in.
    const auto rising = [](const View& words, bool isShown) {
        return words.opacity(isShown ? 1 : 0).offset(0, isShown ? 0 : 10);
    };
    const QString greeting = localized("onboarding3.hello");
    constexpr MotionFonts::Face face{"Autograph-Script", true};
    View hello = Text(greeting).foreground(UIColor::white());
    // Asked before the face is used, since a translated greeting may need letters that the script
    // lacks. The plain font is much smaller, 30 instead of 78, and does without the shrinking and
    // the glow.
    if (MotionFonts::hasGlyphs(face, greeting)) {
        hello = hello.font(MotionFonts::font(face, 78))
                    .lineLimit(1)
                    .minimumScaleFactor(0.5)
                    .padding(24, 0)
                    .shadow(22, {}, flowPink().withAlphaComponent(0.35));
    } else {
        hello = hello.font(UIFont::system(30, UIFontWeight::heavy, UIFontDesign::rounded));
    }
    const View thanks = Text("onboarding3.thxforChoose")
                            .font(UIFont::system(20, UIFontWeight::semibold, UIFontDesign::rounded))
                            .foreground(UIColor::gray(1, 0.9))
                            .lineLimit(2)
                            .minimumScaleFactor(0.75)
                            .fixedSize(false, true)
                            .padding(28, 0);
    const View sub =
        flowSubtitle("pellam.v5.welcome.sub", UIFont::system(15, UIFontWeight::medium), UIColor::gray(1, 0.62))
            .padding({4, 40, 0, 40});
    const View picture = Image("App", ImageSize::resizable)
                             .scaledToFit()
                             .frame(132, 132)
                             .clipShape(RoundedRectangle(28))
                             .shadow(24, {0, 10}, flowPink().withAlphaComponent(0.35));
    const View words = VStack(10, {rising(hello, s->showHello), rising(thanks, s->showThx), rising(sub, s->showSub)})
                           .textAlignment(NSTextAlignment::center)
                           .padding({18, 0, 0, 0});
    return ZStack({View(flowInk()).ignoresSafeArea(), glow(flowPink(), 0.18, 260),
                   VStack(0, {Spacer(), picture, words, Spacer(),
                              foot("pellam.v5hero.cta", onNext, 0).opacity(s->showCTA ? 1 : 0)})})
        .onAppear([s] { s->begin(); });
}

// The phrase changes 0.23 s after a fade of 0.22 s began, so the new text, face and size are set
// while the words are invisible. A shorter sleep would let the change be seen. One round takes
// 1.33 s.
Task<> MotionHero::State::play() {
    while (true) {
        co_await Task<>::sleep(1.1);
        withAnimation(Animation::easeIn(0.22), [this] { swapping = true; });
        co_await Task<>::sleep(0.23);
        pos = pos + 1;
        withAnimation(Animation::easeOut(0.3), [this] { swapping = false; });
    }
}

// Fills lines greedily up to an even share of the length. "Make your story shine today" has 27
// characters, so one break and a target of 14: "Make your" is 9, "story" would make it 15 and
// opens the second line. The last permitted line takes all the remaining words, however long it
// gets. Phrases below 15 characters or of a single word come back unchanged.
QStringList MotionHero::lines(const QString& phrase) {
    const QStringList words = phrase.split(u' ', Qt::SkipEmptyParts);
    const auto length = phrase.size();
    if (length < 15 || words.size() < 2) return {phrase};
    const int breaks = length > 30 ? 2 : 1;
    const auto target = std::lround(double(length) / (breaks + 1));
    QStringList lines{words.front()};
    for (const QString& word : words.sliced(1)) {
        if (lines.size() <= breaks && lines.back().size() + 1 + word.size() > target) {
            lines << word;
        } else {
            lines.back() += u' ' + word;
        }
    }
    return lines;
}

View MotionHero::body(const Ref<State>& s) const {
    static const std::array colors{flowColor(0x9BE7FF), UIColor::white(),   flowColor(0xC9A8FF), flowYellow(),
                                   flowColor(0x6FE3C2), flowPink(),         flowColor(0xFFB37A), flowColor(0xFF9CC2),
                                   flowColor(0xA8C6FF), flowColor(0xFFD98A)};
    constexpr int phrases = 10;
    const int pos = s->pos;
    // Ten colours and ten phrases run in step, so a phrase keeps its colour. There are sixteen
    // faces, so the first phrase has face 0 at pos 0 but face 10 at pos 10; the pairs repeat after
    // 80 steps. Changing the length of any of the three lists shifts this pattern.
    const UIColor color = colors[std::size_t(pos) % colors.size()];
    const MotionFonts::Face& face = MotionFonts::showcase[std::size_t(pos) % MotionFonts::showcase.size()];
    const QString phrase = localized(u"pellam.v5hero.phrase.%1"_s.arg(pos % phrases));
    const auto length = phrase.size();
    // Longer phrases get smaller letters, measured on the whole phrase before it is split. Twelve
    // characters in a script face give 60 * 1.18 = 70.8.
    const double size = (length <= 9 ? 74 : length <= 15 ? 60 : length <= 23 ? 48 : 40) * (face.script ? 1.18 : 1);

    Views lines;
    for (const QString& text : MotionHero::lines(phrase))
        lines.push_back(Text(text).font(MotionFonts::font(face, size)).lineLimit(1).minimumScaleFactor(0.4));
    // Negative spacing pulls the lines together in proportion to the letters, by about 30 points
    // for a script at 70.8. The fixed height of 210 keeps the rest of the page still when the
    // number of lines changes.
    const View words = VStack(-size * (face.script ? 0.42 : 0.16), lines)
                           .foreground(color)
                           .padding(26, 0)
                           .shadow(30, {}, color.withAlphaComponent(0.4))
                           .opacity(s->swapping ? 0 : 1)
                           .scale(s->swapping ? 0.94 : 1)
                           .frame({}, 210);
    const FlowTitle title{.title = localized("pellam.v5hero.title"), .alignment = NSTextAlignment::center};
    // The extra line depends on the whole list of preferred languages, not just on the first.
    const View sub = VStack({Text("pellam.v5hero.word")
                                 .font(UIFont::system(15.5, UIFontWeight::medium))
                                 .foreground(UIColor::gray(1, 0.82)),
                             when(preferredLanguages().join(u' ').contains(u"ru"),
                                  [] {
                                      return Text("pellam.v5hero.cyrillic")
                                          .font(UIFont::system(13.5, UIFontWeight::medium))
                                          .foreground(UIColor::gray(1, 0.55));
                                  })})
                         .textAlignment(NSTextAlignment::center)
                         .fillWidth()
                         .padding(26, 0);
    return ZStack({View(flowInk()).ignoresSafeArea(), glow(color, 0.22, 300).animation(Animation::easeInOut(0.6), pos),
                   VStack(0, {fadeUp(title.sized(27)).padding({16, 26, 0, 26}), Spacer(), words, Spacer(), sub,
                              foot("pellam.v5hero.cta", onNext, 18)})})
        .task([s] { return s->play(); });
}

Task<> MotionTextScene::State::play() {
    while (true) {
        for (int next = 0; next < int(demoCards().size()); ++next) {
            // Both values change together. If the card changed first, the new one would be built
            // for a moment with the last step of the old one.
            withAnimation(Animation::easeInOut(0.4), [&] {
                step = 0;
                tpl = next;
            });
            // Runs up to and including the number of steps, since step 0 is the bare beginning. A
            // card with four steps takes 4 * 0.65 + 2.8 = 5.4 s.
            for (int i = 1; i <= demoCards()[std::size_t(next)].steps; ++i) {
                co_await Task<>::sleep(0.65);
                withAnimation(Animation::spring(0.45, 0.7), [&] { step = i; });
            }
            co_await Task<>::sleep(2.8);
        }
    }
}

View MotionTextScene::body(const Ref<State>& s) const {
    const View stage = GeometryReader([s](CGSize size) {
        // The cards are built for 272 × 484 and scaled as a whole, so their inner measures hold.
        // The tighter side decides: on 430 × 932 the height allows 572 / 484 = 1.18 and the width
        // 1.58, so 1.18 is used. The frame after the scaling gives the card its visible size in
        // the layout.
        const double scale = std::min(stageHeight(size.height) / 484, size.width / 272);
        const int tpl = s->tpl;
        const View card = demoCards()[std::size_t(tpl)].build(s->step).scale(scale).frame(272 * scale, 484 * scale);
        return ZStack({View(flowColor(0x15151B)), onStage(size, card).id(tpl).transition(Transition::fade())});
    });
    return MotionFullBleedScaffold(idx, total, {"pellam.v5.text", "pellam.cta.next", onNext}, stage).task([s] {
        return s->play();
    });
}

// The outline is worked out once here, not while drawing. It stays null if the picture is missing
// or no outline comes back, and outlineTrace() then draws nothing. It takes the scale of the
// cut-out, so that the sizes of both can be compared.
MotionBgScene::State::State()
    : cut(UIImage::named(u"V5BgBagCut"_s)) {
    constexpr double rim = 0.22 * outlineWidth;
    if (!cut) return;
    if (const auto shape = outlineImage(cut, UIColor::white(), rim)) outline = make<UIImage>(shape, cut->scale());
}

Task<> MotionBgScene::State::removeGround() {
    // A second tap during the run, or after it, ends here; otherwise two runs would write the same
    // flags. Nothing resets the flag, so each State plays this once.
    if (std::exchange(started, true)) co_return;
    scanning = true;
    withAnimation(Animation::linear(1.1), [this] { scanAtBottom = true; });
    co_await Task<>::sleepQuietly(1.1);
    // From here on the button leads onwards, although the outline is still to come: it appears a
    // second later and takes 1.4 s to close.
    withAnimation(Animation::easeInOut(0.55), [this] { done = true; });
    scanning = false;
    co_await Task<>::sleepQuietly(1);
    withAnimation(Animation::easeIn(0.2), [this] { outlineVisible = true; });
    withAnimation(Animation::easeInOut(1.4), [this] { traceProgress = 1; });
}

namespace {

// Shows the outline from the top on, clockwise, with a soft front.
View outlineTrace(const MotionBgScene::State& s, CGSize size) {
    if (!s.outline) return {};
    const CGSize cut = s.cut->size(), whole = s.outline->size();
    const double part = s.traceProgress;
    const auto sector = [part](double behind) {
        // The progress comes in as an argument instead of being captured, so the sector can be
        // drawn for the values between 0 and 1 while the animation runs.
        return Shape(part, [behind](const CGRect& area, double progress) {
            const CGPoint center{area.midX(), area.midY()};
            // The full diagonal is twice the way to a corner, so the sectors also cover the parts
            // of the outline that stick out beyond the card.
            const double radius = std::hypot(area.size.width, area.size.height), top = -std::numbers::pi / 2;
            // The whole circle, once the front is through.
            const double turn = progress < 1 ? progress - behind : 1;
            CGPath path;
            path.move(center);
            // A sector that lags behind the start would have a negative angle: progress 0.02 less
            // 0.035 is -0.015. The floor of 0.0001 turns it into an invisible sliver.
            path.addArc(center, radius, top, top + 2 * std::numbers::pi * std::max(turn, 0.0001), true);
            path.closeSubpath();
            return path;
        });
    };
    constexpr int steps = 8;
    constexpr double front = 0.04;
    Views sectors;
    // Sector i ends 0.005 * i of a turn behind the front. The fills of 1/8, 1/7 and so on up to 1
    // lie over each other and add up evenly: the first alone gives 1/8, the first two 1 - 7/8 *
    // 6/7 = 2/8, all eight full cover. Equal fills would give an uneven edge.
    for (int i = 0; i < steps; ++i)
        sectors.push_back(sector(front * i / steps).fill(UIColor::gray(0, 1.0 / (steps - i))));
    // The outline picture is larger than the cut-out, so it is enlarged by the same ratio to line
    // up. With a cut-out 300 wide, an outline 330 wide and a card of 270, it is drawn at 297 and
    // hangs over by 13.5 on each side. The second frame restores the size of the card for the
    // layout.
    return Image(s.outline, ImageSize::resizable)
        .frame(size.width * whole.width / cut.width, size.height * whole.height / cut.height)
        .frame(size.width, size.height)
        .mask(ZStack(sectors));
}

} // namespace

View MotionBgScene::body(const Ref<State>& s) const {
    const bool isDone = s->done;
    const View stage = GeometryReader([s](CGSize size) {
        // The card is 9:16 unless the screen is too narrow: a height of 484 asks for a width of
        // 272.25.
        const double height = stageHeight(size.height), width = std::min(height * 9 / 16, size.width);
        const bool isGone = s->done;
        const UIColor light = flowColor(0x38D2FF);
        const View scan = View(light)
                              .frame(width, 3)
                              .shadow(14, {}, light.withAlphaComponent(0.8))
                              .offset(0, s->scanAtBottom ? height : 0)
                              .frame(width, height, Top)
                              .opacity(s->scanning ? 1 : 0);
        // The photo hides the checkerboard until it fades. The outline lies below the cut-out, so
        // that just the rim around the bag shows, and the light bar runs above everything.
        const View card =
            ZStack({CheckerboardView(),
                    View(UIColor()).overlay(View(FlowPicture{u"V5BgBag"_s})).clipped().opacity(isGone ? 0 : 1),
                    outlineTrace(*s, {width, height}).opacity(s->outlineVisible ? 1 : 0),
                    Image(s->cut, ImageSize::resizable).opacity(isGone ? 1 : 0), scan});
        return ZStack({View(flowInk()), onStage(size, card.frame(width, height))});
    });
    // One button serves both stages: it starts the removal until `done` is set, then it leaves the
    // scene. body() runs again at that change and so picks up the other action and label.
    const Action act = isDone ? onNext : Action([s] { return s->removeGround(); });
    return MotionFullBleedScaffold(idx, total, {"pellam.v5.bg", isDone ? "pellam.cta.next" : "pellam.v5.bg.try", act},
                                   stage, groundPill(isDone));
}

// The wall is first built with an empty list of projects, and gets the shared ones after 0.35 s.
Task<> MotionTemplateScene::State::wait() {
    co_await Task<>::sleepQuietly(0.35);
    showServer = true;
}

View MotionTemplateScene::body(const Ref<State>& s) const {
    const View stage = GeometryReader([s](CGSize size) {
        constexpr double gap = 8, side = 10, secondsPerLoop = 40, usualCard = 240;
        // Three columns give 9 rows; four would give 7, which is raised to 8, so that wide screens
        // still have a wall tall enough to drift.
        const int columns = columnsFor(size.width, 3, usualCard), rowCount = std::max(28 / columns, 8);
        // The two sides and the gaps come off first: 390 points in three columns leave (390 - 20 -
        // 16) / 3 = 118 for each card, and 209.8 for its height.
        const double width = (size.width - 2 * side - gap * (columns - 1)) / columns, height = width * 16 / 9;
        const std::vector<TemplateProject> projects =
            s->showServer ? PellamOnboardingTemplates::shared()->projects.get() : std::vector<TemplateProject>();
        Views rows;
        for (int row = 0; row < rowCount; ++row) {
            Views cards;
            for (int i = row * columns; i < (row + 1) * columns; ++i)
                cards.push_back(View(TemplatePreviewCard{i, projects}).frame(width, height));
            rows.push_back(HStack(gap, cards));
        }
        // The rows with one gap after each make up the length of a loop, divided by 40 s. Nine
        // rows of 209.8 give about 49 points per second, and a loop takes the same time on any
        // screen.
        return View(DriftingWall{VStack(gap, rows), gap, (gap + height) * rowCount / secondsPerLoop})
            .padding({8, 0, 0, 0})
            .mask(flowFade(UIColor::black(), {{0, 0}, {0.1, 1}, {0.84, 1}, {1, 0}}));
    });
    return MotionFullBleedScaffold(idx, total, {"pellam.v5.tpl", "pellam.cta.next", onNext}, stage)
        .onAppear([s]() -> Task<> { return s->wait(); });
}

// Adds up three font lists once, when the State is made; fonts that join later do not change the
// total.
MotionExportScene::State::State()
    : fontTotal([] {
        const auto& items = *ItemsManager::shared()->items.get();
        return int(items.staticFonts.size() + items.animatedFonts.size() + items.textFonts.size());
    }()) {}

Task<> MotionExportScene::State::play() {
    shown = 0;
    constexpr int ticks = 46;
    // Counts fast at first and slows towards the end, in about 1.6 s. With 200 fonts, tick 23 of
    // 46 shows 200 * (1 - 0.25) = 150. At the last tick the power is 0, so the exact total is
    // reached despite the rounding down.
    for (int i = 1; i <= ticks; ++i) {
        co_await Task<>::sleep(0.035);
        shown = int(fontTotal * (1 - std::pow(1 - double(i) / ticks, 2)));
    }
    co_await Task<>::sleep(0.55);
    withAnimation(Animation::spring(0.75, 0.82), [this] { parked = true; });
    co_await Task<>::sleep(0.32);
    while (true) {
        withAnimation(Animation::easeOut(0.4), [this] { rowsIn = true; });
        co_await Task<>::sleep(2);
        withAnimation(Animation::easeIn(0.28), [this] { rowsIn = false; });
        co_await Task<>::sleep(0.3);
        // Moves on once the rows have faded for 0.28 s of the 0.3 s wait, so that the texts and
        // faces are exchanged unseen.
        reel = reel + 1;
    }
}

View MotionExportScene::body(const Ref<State>& s) const {
    const View stage = GeometryReader([s](CGSize size) {
        const bool isParked = s->parked;
        // The number that changes with each tick is read inside live(), apart from the larger
        // views of the stage.
        const View count = live([s] {
            return Text(QString::number(s->shown) + u'+')
                .font(displayFont(76, UIFontWeight::black))
                .foreground(UIColor::white())
                .lineLimit(1)
                .minimumScaleFactor(0.5)
                .frame(280)
                .shadow(26, {}, flowPink().withAlphaComponent(0.35));
        });
        // The counter stands in the middle while it counts, then shrinks and moves up to make room
        // for the samples.
        const View counter =
            VStack(2, {count,
                       Text("pellam.v5.export.fonts").font(displayFont(18, UIFontWeight::bold)).foreground(flowPink())})
                .scale(isParked ? 0.56 : 1)
                .position(size.width / 2, isParked ? 168 : size.height * 0.36);

        constexpr int rowCount = 3, samples = 8;
        const std::array colors{flowYellow(), flowColor(0x9BE7FF), flowColor(0xFF9CC2)};
        Views rows;
        for (int row = 0; row < rowCount; ++row) {
            // Each reel takes the next three entries: reel 1 shows 3, 4 and 5. With sixteen faces
            // and eight samples, a face meets the same sample each time, as entries 3 and 19 both
            // give face 3 and sample 3. The colour belongs to the row, not to the entry.
            const int entry = row + s->reel * rowCount;
            const MotionFonts::Face& face = MotionFonts::showcase[std::size_t(entry) % MotionFonts::showcase.size()];
            const UIColor color = colors[std::size_t(row)];
            rows.push_back(Text(localized(u"pellam.v5.export.sample.%1"_s.arg(entry % samples)))
                               .font(MotionFonts::font(face, face.script ? 46 : 34))
                               .foreground(color)
                               .lineLimit(1)
                               .minimumScaleFactor(0.5)
                               .padding(26, 0)
                               .shadow(22, {}, color.withAlphaComponent(0.28)));
        }
        return ZStack({View(flowInk()), glow(flowPink(), 0.2, 300), counter,
                       VStack(26, rows)
                           .frame(size.width)
                           .position(size.width / 2, size.height * 0.4)
                           .opacity(s->rowsIn ? 1 : 0)});
    });
    // With neither an index nor a trailing view, the scaffold leaves out the top row, so the total
    // of 0 is not used.
    return MotionFullBleedScaffold({}, 0, {"pellam.v5.export", "pellam.v5.export.cta", onNext}, stage).task([s] {
        return s->play();
    });
}
