/*
 * Builds the surroundings that the scenes share: dots or another view at the top, localized words
 * and a button at the foot. Both scaffolds take the same MotionCopy and differ in the stage, which
 * either stands between the two rows or lies beneath them. The copy carries a key prefix, and its
 * body looks the single texts up when it is built.
 */
#include "Vantile/onboarding/flow/MotionScaffold.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

namespace {

// Only the headlines that need them have the other parts.
QString part(const char* texts, const char* name) {
    // A lookup that gives back its own key counts as missing and becomes empty. Without this, a
    // headline with no accent would show the raw key ending in ".title.accent".
    const QString key = QString::fromLatin1(texts) + QString::fromLatin1(name), text = localized(key);
    return text == key ? QString() : text;
}

View topRow(std::optional<int> idx, int total, const View& trailing) {
    return HStack({when(idx.has_value(), [&] { return View(Dots{total, *idx}); }), Spacer(), trailing})
        .padding({8, flowMargin, 0, flowMargin});
}

View foot(const MotionCopy& copy) {
    return View(copy).padding({0, flowMargin, 6, flowMargin});
}

} // namespace

View MotionCopy::body() const {
    const View title =
        FlowTitle{part(texts, ".title"), part(texts, ".title.accent"), part(texts, ".title.tail")}.sized(27);
    const View sub = Text(part(texts, ".sub"))
                         .font(UIFont::system(15.5, UIFontWeight::medium))
                         .foreground(UIColor::gray(1, 0.82))
                         .lineSpacing(3)
                         .fixedSize(false, true)
                         .padding({9, 0, 0, 0});
    const View button = CTAButton{.title = localized(QString::fromLatin1(cta)), .action = onNext};
    return VStack(Leading, 0, {fadeUp(VStack(Leading, 0, {title, sub})), button.padding({18, 0, 0, 0})})
        .fillWidth(Leading);
}

View MotionCanvas(const View& content) {
    const Shape outline = RoundedRectangle(26);
    // The order matters: the outline is laid on after the clipping, so its outer half is not cut
    // off, and the shadow comes last to follow the rounded card.
    return content.frame(272, 484)
        .background(View(flowColor(0x15151B)))
        .clipShape(outline)
        .overlay(outline.stroke(flowLine()).allowsHitTesting(false))
        .shadow(30, {0, 18}, UIColor::gray(0, 0.55));
}

View MotionScaffold(int idx, int total, const MotionCopy& copy, const View& stage) {
    return ZStack({View(flowInk()).ignoresSafeArea(),
                   VStack(0, {topRow(idx, total, {}), Spacer(0), stage, Spacer(0), foot(copy)})});
}

View MotionFullBleedScaffold(std::optional<int> idx, int total, const MotionCopy& copy, const View& stage,
                             const View& topTrailing) {
    // The inner frame fixes the height of the fade, the outer one pins it to its edge of the
    // screen. It lets touches through to the stage.
    const auto scrim = [](const GradientFill& fade, double height, const Alignment& edge) {
        return View(fade)
            .frame({}, height)
            .frame({.maxHeight = std::numeric_limits<double>::infinity()}, edge)
            .ignoresSafeArea()
            .allowsHitTesting(false);
    };
    // Later entries lie on top, so the fades dim the stage but not the words. The lower fade is
    // solid from 0.62 of its 380 points, which leaves about 144 points of plain ground behind the
    // foot.
    return ZStack(Bottom,
                  {View(flowInk()).ignoresSafeArea(), stage.ignoresSafeArea(),
                   scrim(flowFade(flowInk(), {{0, 0}, {0.3, 0.75}, {0.5, 0.97}, {0.62, 1}, {1, 1}}), 380, Bottom),
                   scrim(flowFade(flowInk(), {{0, 1}, {0.55, 0.92}, {1, 0}}), 150, Top),
                   VStack(0, {when(idx || topTrailing, [&] { return topRow(idx, total, topTrailing); }), Spacer(0),
                              foot(copy)})});
}
