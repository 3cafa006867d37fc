/*
 * Builds a tree of layers and hands them their animations in the constructor, each with its own
 * delay, so the play runs without timers or callbacks. The bands share a holder that moves and
 * fades as a whole, while the sign and the word lie directly on the view. The size of the screen
 * is read during construction; afterwards `setMiddle` can correct where the sign and the word
 * stand.
 */
#include "Vantile/onboarding/OnboardingBackgroundView.h"

#include "Vantile/onboarding/LayerMoves.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIScreen.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize whole{1594.619847, 3653.30343};

constexpr CGSize bandSize{1500, 1260};
// Downward shift for each point to the right. Over the 1500 of a band's width that makes 1500 *
// 0.84 = 1260, which is the height in `bandSize`; a change to one needs the other.
constexpr double bandSlope = 0.84;

struct Band {
    CGPoint place;
    // When it comes, and when it flies off to the right and downwards.
    double delay, xBegin, yBegin;
};
// The delays fall by about 0.1125 from row to row, so the bands come in from the end of the table
// to its beginning.
constexpr Band bands[]{
    {{0, 630}, 0.787548, 1.870407, 1.870407},  {{0, 730}, 0.675041, 1.870407, 1.870407},
    {{0, 829}, 0.562534, 1.870407, 1.870407},  {{0, 930}, 0.450028, 1.870407, 1.870407},
    {{0, 1027}, 0.337521, 1.853122, 1.869626}, {{20, 1125}, 0.225014, 1.853024, 1.86986},
    {{0, 1214}, 0.112508, 1.851657, 1.848473}, {{0, 1313}, 0.000001, 1.851657, 1.848473},
};

// Empty without the picture.
Ref<CALayer> pictureLayer(const char* name, CGSize size, CGPoint place) {
    const auto layer = make<CALayer>();
    layer->name = QString::fromLatin1(name);
    layer->setBounds({{}, size});
    layer->setPosition(place);
    layer->setContentsGravity(ContentsGravity::resizeAspect);
    if (const auto picture = UIImage::named(layer->name)) layer->setContents(picture->cgImage());
    return layer;
}

} // namespace

OnboardingBackgroundView::OnboardingBackgroundView()
    : UIView({{}, whole}) {
    const CGSize screen = UIScreen::main().bounds().size;
    // Later sublayers are drawn in front, so the sign and the word pass over the bands.
    addBands();
    addSign(screen);
    addWord(screen);
}

void OnboardingBackgroundView::setMiddle(double x) {
    // The animations of these two work on transform and opacity, not on position, so a new width
    // can be applied in the middle of the play without disturbing them.
    for (const Ref<CALayer>& layer : {sign, word})
        layer->setPosition({x, layer->position().y});
}

void OnboardingBackgroundView::addBands() {
    const auto holder = make<CALayer>();
    holder->name = u"SLASH"_s;
    holder->setBounds({{}, whole});
    holder->setPosition({-223.690077, 871.651715});
    // It was drawn for a screen of this width.
    const double scale = 414 / UIScreen::main().bounds().width();
    holder->setTransform(CATransform3D::scale(scale, scale, 1));
    spring(*holder,
           {.keyPath = "position.x",
            .from = 0,
            .to = 400,
            .delay = 1.838303,
            .duration = 1.003596,
            .stiffness = 113.599998},
           "moving");
    // They do not leave a wide screen by themselves, and any screen may become one.
    ease(*holder, {.keyPath = "opacity", .from = 1, .to = 0, .delay = 2.5, .duration = 0.3}, "fading");
    for (const Band& band : bands) {
        const auto layer = make<CALayer>();
        layer->setBounds({{}, bandSize});
        layer->setPosition(band.place);
        // Makes `place` the middle of the left edge, and that edge the pivot of both rotations.
        // The band at {0, 630} thus reaches from 0 to 1260 in height before it turns.
        layer->setAnchorPoint({0, 0.5});
        // The picture lies level, since one that holds the whole slope is empty for the most part and slow to turn.
        const auto slash = pictureLayer("Slash", {bandSize.width, 108}, {bandSize.width / 2, bandSize.height / 2});
        // Shears instead of rotating: x stays and y grows by 0.84 * x, measured from the middle.
        // The left end, at -750, goes up by 630 and the right end goes down by as much.
        slash->setTransform(CATransform3D::from({1, bandSlope, 0, 1, 0, 0}));
        slash->setOpacity(0);
        layer->addSublayer(slash);
        spring(*layer,
               {.keyPath = "transform.rotation.z",
                .from = 3,
                .to = 0,
                .delay = band.delay,
                .duration = 0.771857,
                .speed = 1.286781},
               "swinging in");
        ease(*slash, {.keyPath = "opacity", .from = 0, .to = 1, .delay = band.delay, .duration = 0.225013},
             "appearing");
        constexpr double duration = 1.009745, stiffness = 90.199997;
        // This rotation uses the same key path as the swing above, so it has to start after it.
        // The latest band begins to swing at 0.787548 with a duration of 0.771857, well before
        // 1.872555.
        spring(*layer, {"transform.rotation.z", 0, 1.5, 1.872555, duration, stiffness}, "turning");
        spring(*layer, {"transform.translation.x", 0, 832, band.xBegin, duration, stiffness}, "leaving");
        spring(*layer, {"transform.translation.y", 0, 800, band.yBegin, duration, stiffness}, "falling");
        holder->addSublayer(layer);
    }
    layer()->addSublayer(holder);
}

void OnboardingBackgroundView::addSign(CGSize screen) {
    sign = pictureLayer("s", {199, 149}, {screen.width / 2, screen.height / 2});
    sign->setOpacity(0);
    spring(*sign, {.keyPath = "transform.rotation.z", .from = 3, .to = 0, .delay = 0.342903}, "turning");
    ease(*sign, {.keyPath = "opacity", .from = 0, .to = 1, .delay = 0.355635, .duration = 0.169297}, "appearing");
    spring(*sign, {.keyPath = "transform.scale.xy", .from = 1, .to = 0, .delay = 1.724276}, "shrinking");
    layer()->addSublayer(sign);
}

void OnboardingBackgroundView::addWord(CGSize screen) {
    constexpr double first = 1.869752, second = 2.186573, pi = std::numbers::pi;
    word = pictureLayer("VARNEL", {145, 14}, {screen.width / 2, screen.height - 50});
    spring(*word, {.keyPath = "transform.rotation.z", .from = 0, .to = pi, .delay = first}, "turning over");
    spring(*word, {.keyPath = "transform.rotation.z", .from = pi, .to = 0, .delay = second}, "turning back");
    spring(*word, {.keyPath = "transform.translation.y", .from = 0, .to = 100, .delay = first}, "falling");
    // The word stands at height - 50, so a shift of 100 - height brings its middle to 50 below the
    // top on a screen of any height. With 844 that is 794 - 744 = 50.
    spring(*word, {.keyPath = "transform.translation.y", .from = 0, .to = 100 - screen.height, .delay = second},
           "rising");
    layer()->addSublayer(word);
}
