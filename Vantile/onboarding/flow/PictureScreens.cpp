/*
 * Lays out the pages that set words and a button on a full picture. Each page has two layouts,
 * chosen by the width of the screen: on a wide one the words stand beside the picture, otherwise
 * they lie over it with a fade between to keep them readable. The two hero pages differ only in
 * what they hand to one common layout, while the page of features builds its rows from a fixed
 * table.
 */
#include "Vantile/onboarding/flow/PictureScreens.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

#include <array>

using namespace Qt::StringLiterals;

namespace {

// Keeps words readable on whatever is behind them.
View shaded(const View& words) {
    return words.shadow(8, {0, 1}, UIColor::gray(0, 0.7));
}

// The layout that both hero pages share. Title and subtitle come as finished views, so each page
// sets its own size, colour and shadow; the button's text comes as a key and is localized here.
struct Hero {
    UIColor ground;
    GradientFill fade;
    View title, subtitle;
    const char* cta;
    Action onNext;

    View body() const {
        const View words = VStack(Leading, 0, {title, subtitle});
        const View button = CTAButton{.title = localized(cta), .action = onNext};
        // Beside the picture no fade is needed, so the wide layout leaves it out.
        if (isScreenWide()) {
            return WordsBesidePicture(
                ground, VStack(Leading, 0, {fadeUp(words), button.padding({22, 0, 0, 0})}).fillWidth(Leading),
                FullBleedImage(u"HeroBg"_s));
        }
        // The order is the depth: ground, picture, fade, words. The spacer pushes the words and
        // the button to the lower edge. Only the words fade up; the button is there from the
        // start.
        return ZStack({View(ground).ignoresSafeArea(), FullBleedImage(u"HeroBg"_s), View(fade).ignoresSafeArea(),
                       VStack(Leading, 0, {Spacer(0), fadeUp(words), button.padding({22, 0, 0, 0})})
                           .fillWidth(Leading)
                           .padding({0, flowMargin, 8, flowMargin})});
    }
};

struct Feature {
    const char* icon;
    const char* title;
    const char* sub;
};
// The order here is the order of the rows on the page. A new entry needs no other change in this
// code, but the rows are not in a scroll view and must still fit on the screen.
constexpr std::array features{
    Feature{"signature", "pellam.v4.feat.fonts.title", "pellam.v4.feat.fonts.sub"},
    Feature{"face.smiling", "pellam.v4.feat.stickers.title", "pellam.v4.feat.stickers.sub"},
    Feature{"scissors", "pellam.v4.feat.bg.title", "pellam.v4.feat.bg.sub"},
    Feature{"captions.bubble", "pellam.v4.feat.subs.title", "pellam.v4.feat.subs.sub"},
    Feature{"square.grid.2x2", "pellam.v4.feat.templates.title", "pellam.v4.feat.templates.sub"}};

View row(const Feature& feature) {
    const Shape outline = RoundedRectangle(10);
    // The frame comes before the backgrounds, so that they fill the whole tile of 34 by 34 and not
    // just the area of the symbol.
    const View tile = Symbol(QString::fromLatin1(feature.icon))
                          .font(UIFont::system(16, UIFontWeight::medium))
                          .foreground(UIColor::white())
                          .frame(34, 34)
                          .background(outline.fill(UIColor::gray(0, 0.45)))
                          .background(Material(UIBlurEffect::Style::systemUltraThinMaterialDark).clipShape(outline))
                          .overlay(outline.stroke(flowLine()));
    const View words = VStack(Leading, 1,
                              {Text(feature.title).font(bodyFont(14, UIFontWeight::bold)).foreground(UIColor::white()),
                               Text(feature.sub).font(bodyFont(12)).foreground(UIColor::gray(1, 0.74))});
    // The shadow goes to the words alone, as the tile brings its own dark ground. The spacer takes
    // up the rest of the width and keeps the rows flush on the leading side.
    return HStack(12, {tile, shaded(words), Spacer()});
}

} // namespace

View V1Hero::body() const {
    // In the stops, the place comes first and the strength second: the picture is clear up to 0.24
    // and gone from 0.78 on, where the words stand.
    return Hero{.ground = UIColor::black(),
                .fade = flowFade(
                    flowInk(), {{0, 0}, {0.24, 0}, {0.38, 0.32}, {0.48, 0.62}, {0.58, 0.85}, {0.68, 0.96}, {0.78, 1}}),
                .title = FlowTitle{localized("pellam.v1hero.title"), localized("pellam.v1hero.title.accent")}.sized(30),
                .subtitle = flowSubtitle("pellam.v1hero.sub", bodyFont(14), flowDim()).padding({12, 0, 0, 0}),
                .cta = "pellam.cta.start",
                .onNext = onNext};
}

View V4Hero::body() const {
    const FlowTitle title{.title = localized("pellam.v4hero.title"),
                          .accent = localized("pellam.v4hero.title.accent"),
                          .accentColor = flowGreen()};
    // Fractional sizes such as 14.5 are meant as they are; the frame below limits the width to 290
    // and keeps the text on the leading side.
    const View subtitle = flowSubtitle("pellam.v4hero.sub", bodyFont(14.5), UIColor::gray(1, 0.86), 4);
    return Hero{.ground = flowInkGreen(),
                .fade = flowFade(flowInkGreen(),
                                 {{0, 0.25}, {0.24, 0}, {0.44, 0.4}, {0.57, 0.72}, {0.7, 0.9}, {0.84, 0.98}, {1, 1}}),
                .title = shaded(title.sized(34)),
                .subtitle = shaded(subtitle.frame({.maxWidth = 290}, Leading).padding({14, 0, 0, 0})),
                .cta = "pellam.v4hero.cta",
                .onNext = onNext};
}

View FullShotScreen::body() const {
    const View words = VStack(Leading, 8,
                              {FlowTitle{localized(title), localized(titleAccent)}.sized(26),
                               flowSubtitle(sub, bodyFont(13.5), UIColor::gray(1, 0.78)),
                               View(CTAButton{.title = localized(cta), .action = onNext}).padding({18, 0, 0, 0})});
    // The same words serve both layouts; only the one with the picture behind them needs the
    // scrim.
    if (isScreenWide()) return WordsBesidePicture(UIColor::black(), words.fillWidth(Leading), FullBleedImage(image));
    return ZStack({View(UIColor::black()).ignoresSafeArea(), FullBleedImage(image),
                   View(bottomScrim()).ignoresSafeArea(),
                   VStack(Leading, 0, {Spacer(0), words.fillWidth(Leading)}).padding({0, flowMargin, 4, flowMargin})});
}

View V4Value::body() const {
    const View heading = shaded(FlowTitle{localized("pellam.v4.value.title")}.sized(27));
    const View about = shaded(flowSubtitle("pellam.v4.value.sub", bodyFont(13.5), UIColor::gray(1, 0.86)));
    Views rows;
    for (const Feature& feature : features)
        rows.push_back(row(feature));
    // The negative padding lets the shade reach past the card, by 160 above, 60 at the sides and
    // 28 below, so its blurred edge lies outside the words. As it is larger than the card, it must
    // not take touches meant for what lies around it.
    const View shade = View(flowFade(UIColor::black(), {{0, 0.58}, {0.6, 0.52}, {0.85, 0.3}, {1, 0}}))
                           .blur(14)
                           .padding({-160, -60, -28, -60})
                           .allowsHitTesting(false);
    const View card =
        VStack(Leading, 0, {heading, about.padding({9, 0, 0, 0}), VStack(Leading, 11, rows).padding({18, 0, 0, 0})})
            .fillWidth(Leading)
            .background(shade);
    const View button = CTAButton{.title = localized("pellam.cta.next"), .action = onNext};
    if (isScreenWide()) {
        // Put together anew rather than taken from the card, because the shade has no use beside
        // the picture. The button belongs to the words here, with 24 points above it, and so fades
        // up with them.
        const View words =
            VStack(Leading, 0,
                   {heading, about.padding({9, 0, 0, 0}), VStack(Leading, 11, rows).padding({18, 0, 24, 0}), button});
        return WordsBesidePicture(flowInkGreen(), fadeUp(words.fillWidth(Leading)),
                                  FullBleedImage(u"FeatureB"_s, Bottom));
    }
    // The card is held at the top and the button at the bottom by the spacer between them. The
    // fade follows this: strong at the top, nothing from 0.62 to 0.8 where the picture shows, and
    // 0.55 at the lower edge under the button.
    return ZStack(Top,
                  {View(flowInkGreen()).ignoresSafeArea(), FullBleedImage(u"FeatureB"_s),
                   View(flowFade(flowInkGreen(),
                                 {{0, 0.92}, {0.2, 0.8}, {0.36, 0.5}, {0.5, 0.15}, {0.62, 0}, {0.8, 0}, {1, 0.55}}))
                       .ignoresSafeArea(),
                   VStack(Leading, 0, {fadeUp(card), Spacer(), button})
                       .fillWidth(Leading)
                       .padding({8, flowMargin, 8, flowMargin})});
}
