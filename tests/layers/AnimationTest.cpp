/*
 * Checks what animated layers show at given moments, without waiting for real time. Helpers build
 * animations and valuesAt puts them on a fresh layer, takes a snapshot and asks it for the values
 * at a time; expected numbers are worked out by hand. Later tests go through whole trees and drawn
 * pictures. The last one runs a table of presets, checks where the entrances end, and collects
 * pictures of all presets in a sheet.
 */
#include "PellamFoundation/Timing.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/layers/LayerTree.h"
#include "tests/layers/Pictures.h"

#include <cmath>
#include <limits>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double pi = std::numbers::pi;
constexpr double forever = std::numeric_limits<double>::infinity();

// Returns the same type it is given, so that fields of keyframe, spring or group animations can
// still be set afterwards.
template <class Animation>
Animation timed(Animation animation, double duration, CAMediaTimingFillMode fill = CAMediaTimingFillMode::removed) {
    // A begin time of plain 0 means "now" to Core Animation; this tiny constant stands for the
    // real start of the timeline.
    animation.beginTime = AVCoreAnimationBeginTimeAtZero;
    animation.duration = duration;
    animation.fillMode = fill;
    return animation;
}

CABasicAnimation basic(const char* keyPath, const AnimationValue& from, const AnimationValue& to) {
    CABasicAnimation animation{QLatin1String(keyPath)};
    animation.fromValue = from;
    animation.toValue = to;
    return animation;
}

CAKeyframeAnimation keyframes(const char* keyPath, std::vector<AnimationValue> values, std::vector<double> times) {
    CAKeyframeAnimation animation{QLatin1String(keyPath)};
    animation.values = std::move(values);
    animation.keyTimes = std::move(times);
    return animation;
}

// What a layer of 100 x 50 looks like at a time.
LayerValues valuesAt(double time, const std::vector<const CAAnimation*>& animations) {
    // A box at the origin has its position in its center, at 50, 25. Those are the values that
    // show wherever no animation applies.
    const auto layer = box({0, 0, 100, 50});
    // Every animation gets a key of its own, as a second one under the same key would replace the
    // first. The order of the list is the order of adding, which decides who wins.
    for (std::size_t i = 0; i < animations.size(); ++i)
        layer->add(*animations[i], QString::number(i));
    return snapshot(*layer).root->valuesAt(time);
}

TEST(Animation, FillModesRepeatsAndReversesDecideWhatShowsWhen) {
    using Fill = CAMediaTimingFillMode;
    // A repeat count of 0 plays once, like 1. With autoreverses, a pass takes 4 seconds here: two
    // there and two back.
    struct Case {
        Fill fill;
        double repeatCount;
        bool autoreverses;
        double time;
        double expected;
    };
    // From 10 to 20 within two seconds, beginning at 1; the layer itself stands at 50.
    const Case cases[] = {
        {Fill::removed, 0, false, 0.5, 50},       {Fill::backwards, 0, false, 0.5, 10},
        {Fill::forwards, 0, false, 0.5, 50},      {Fill::removed, 0, false, 1, 10},
        {Fill::removed, 0, false, 2, 15},         {Fill::removed, 0, false, 3, 50},
        {Fill::forwards, 0, false, 3, 20},        {Fill::both, 0, false, 99, 20},
        {Fill::removed, 2, false, 4, 15},         {Fill::forwards, 2, false, 99, 20},
        {Fill::forwards, 1.5, false, 99, 15},     {Fill::removed, 0, true, 4, 15},
        {Fill::forwards, 0, true, 99, 10},        {Fill::removed, forever, false, 1000.5, 17.5},
        {Fill::removed, forever, true, 4002, 15},
    };
    // The start belongs to the animation and the end does not: 10 at second 1, but the layer's 50
    // at second 3 unless it is filled. Filling keeps the point where playing stopped, so 1.5
    // passes hold 15. For 1000.5 without end, 999.5 seconds have gone by, 1.5 into a pass, giving
    // 17.5. For 4002 with reversing, 4001 seconds leave 1 second of a pass of 4, giving 15.
    for (const Case& each : cases) {
        CABasicAnimation animation = basic("position.x", 10, 20);
        animation.beginTime = 1;
        animation.duration = 2;
        animation.fillMode = each.fill;
        animation.repeatCount = each.repeatCount;
        animation.autoreverses = each.autoreverses;
        EXPECT_NEAR(valuesAt(each.time, {&animation}).position.x, each.expected, 1e-9)
            << each.time << " repeated " << each.repeatCount;
    }
}

TEST(Animation, MissingEndsComeFromTheLayerAndLaterAnimationsWin) {
    // Without a start, the layer's own 50 is taken: halfway from 50 to 150 is 100.
    CABasicAnimation to = timed(basic("position.x", {}, 150), 1);
    EXPECT_EQ(valuesAt(0.5, {&to}).position.x, 100);
    // Only the distance is given. A quarter of a full turn is 90 degrees, whose sine in m12 is 1;
    // a turn reduced to its end matrix would not move at all.
    CABasicAnimation by = timed(CABasicAnimation(u"transform.rotation.z"_s), 1);
    by.byValue = 2 * pi;
    EXPECT_NEAR(valuesAt(0.25, {&by}).transform.m12, 1, 1e-9);
    CABasicAnimation nothing = timed(CABasicAnimation(u"opacity"_s), 1);
    // A distance of zero must leave the opacity at the layer's 1 and not pull it to 0.
    nothing.byValue = 0;
    EXPECT_EQ(valuesAt(0.5, {&nothing}).opacity, 1);

    CABasicAnimation slide = timed(basic("position.x", 0, 0), 1);
    // An additive animation adds to what those before it left. After slide that is 0 - 10 = -10;
    // before slide its result is replaced by 0; alone it is 50 - 10 = 40.
    CAKeyframeAnimation bounce = timed(keyframes("position.x", {0, -10, 0}, {0, 0.5, 1}), 1);
    bounce.isAdditive = true;
    EXPECT_EQ(valuesAt(0.5, {&slide, &bounce}).position.x, -10);
    EXPECT_EQ(valuesAt(0.5, {&bounce, &slide}).position.x, 0);
    EXPECT_EQ(valuesAt(0.5, {&bounce}).position.x, 40);
}

TEST(Animation, PartsOfATransformRunSideBySide) {
    CABasicAnimation turn = timed(basic("transform.rotation.z", 0, pi), 1),
                     grow = timed(basic("transform.scale", 1, 3), 1);
    CABasicAnimation move = timed(basic("transform.translation.x", 0, 40), 1);
    const CATransform3D both = valuesAt(0.5, {&turn, &grow, &move}).transform;
    // At half time the parts stand at a quarter turn, scale 2 and a shift of 20. They are added in
    // another order than they are combined here: the shift is neither turned nor scaled, so m41 is
    // 20.
    const CATransform3D expected = CATransform3D::translation(20, 0, 0).rotatedBy(pi / 2, 0, 0, 1).scaledBy(2, 2, 1);
    EXPECT_NEAR(both.m11, expected.m11, 1e-9);
    EXPECT_NEAR(both.m12, expected.m12, 1e-9);
    EXPECT_NEAR(both.m21, expected.m21, 1e-9);
    EXPECT_NEAR(both.m41, expected.m41, 1e-9);

    // Whole transforms turn the shorter way and never collapse; a mirror passes through nothing.
    CATransform3D depth;
    depth.m34 = -0.002;
    // From -162 to 162 degrees the shorter way is 36 degrees across 180, so the middle is at 180
    // and m11 is -1. The long way would pass 0 with m11 at 1, and mixing the numbers of the
    // matrices would give about -0.95.
    const CATransform3D from = depth.rotatedBy(-0.9 * pi, 0, 0, 1), to = depth.rotatedBy(0.9 * pi, 0, 0, 1);
    CABasicAnimation whole = timed(basic("transform", from, to), 1);
    const CATransform3D half = valuesAt(0.5, {&whole}).transform;
    EXPECT_NEAR(half.m11, -1, 1e-9);
    EXPECT_NEAR(half.m34, -0.002, 1e-9);
    // Here m11 runs straight from -1 to 1: a quarter of the way is -1 + 0.5 = -0.5, while m22
    // stays at 1. A turn in its place would change both.
    CABasicAnimation mirror = timed(basic("transform", CATransform3D::scale(-1, 1, 1), CATransform3D()), 1);
    EXPECT_NEAR(valuesAt(0.25, {&mirror}).transform.m11, -0.5, 1e-9);
    EXPECT_NEAR(valuesAt(0.25, {&mirror}).transform.m22, 1, 1e-9);
}

TEST(Animation, KeyTimesMayRepeatFallBackAndPassTheEnd) {
    struct Case {
        std::vector<double> times;
        double time;
        double expected;
    };
    const Case cases[] = {
        {{0, 0.5, 1}, 0.25, 5},    {{0.4, 0.5, 1}, 0.2, 0},  {{0, 0.5, 0.5}, 0.5, 30}, {{0, 0.5, 0.2}, 0.6, 30},
        {{0, 0.5, 1.5}, 0.75, 15}, {{0, 0.5, 0.8}, 0.9, 30}, {{}, 0.75, 20},           {{0, 0.5}, 0.9, 10},
    };
    // Before the first key time the first value holds, and of two equal times the later value
    // wins. An end at 1.5 is never reached: at 0.75 a quarter of the last stretch is done, 10 + 20
    // / 4 = 15. Without times the values are spread evenly, and a value that has no time is left
    // out, so {0, 0.5} stays at 10.
    for (const Case& each : cases) {
        const CAKeyframeAnimation animation = timed(keyframes("position.y", {0, 10, 30}, each.times), 1);
        EXPECT_NEAR(valuesAt(each.time, {&animation}).position.y, each.expected, 1e-9) << each.time;
    }
    CAKeyframeAnimation eased = timed(keyframes("position.y", {0, 10, 30}, {0, 0.5, 1}), 1);
    // Three values have two stretches, so the last two functions have nothing to shape. In the
    // second stretch easeIn must lag behind: half time would give 20 if linear, and also with a
    // curve that is symmetric, hence the limit of 18.
    eased.timingFunctions = {CAMediaTimingFunction::linear(), CAMediaTimingFunction::easeIn(), easeInOutQuad,
                             easeInOutQuad};
    EXPECT_NEAR(valuesAt(0.25, {&eased}).position.y, 5, 1e-9);
    EXPECT_LT(valuesAt(0.75, {&eased}).position.y, 18);
}

// An element that shows from second 2 until second 5 of its page.
TEST(Animation, AGateOpensAndShutsOnTheVeryFrame) {
    CAKeyframeAnimation gate =
        timed(keyframes("opacity", {0, 1, 0, 0}, {0, 2.0 / 305, 5.0 / 305, 1}), 305, CAMediaTimingFillMode::forwards);
    // Discrete values hold from their own key time to the next without blending, so opacity is 1
    // from 2 / 305 up to, but not including, 5 / 305. At 400 the forwards fill keeps the last 0;
    // without it the layer's own 1 would show again.
    gate.calculationMode = CAAnimationCalculationMode::discrete;
    const std::pair<double, double> expected[] = {{0, 0}, {1.99, 0}, {2, 1}, {4.99, 1}, {5, 0}, {400, 0}};
    for (const auto& [time, opacity] : expected)
        EXPECT_EQ(valuesAt(time, {&gate}).opacity, opacity) << time;
}

TEST(Animation, EveryPictureOfAStickerShowsForItsTime) {
    const std::vector<Ref<CGImage>> frames{photo(4, 4), photo(5, 5), photo(6, 6)};
    // Key times are the ends of the pictures: 0.1, 0.3 and 0.1 seconds.
    CAKeyframeAnimation film = timed(keyframes("contents", {frames[0], frames[1], frames[2]}, {0.2, 0.8, 1}), 0.5);
    film.repeatCount = forever;
    const std::pair<double, int> expected[] = {{0, 0},    {0.09, 0}, {0.11, 1}, {0.39, 1},
                                               {0.41, 2}, {0.49, 2}, {0.51, 0}, {10.45, 2}};
    for (const auto& [time, frame] : expected)
        EXPECT_EQ(valuesAt(time, {&film}).contents, frames[std::size_t(frame)]) << time;
}

TEST(Animation, GroupsCutTheirMembersAndTimeRunsThroughTheTree) {
    CAAnimationGroup group = timed(CAAnimationGroup(), 2, CAMediaTimingFillMode::forwards);
    group.animations = {basic("position.x", 0, 10).copy(), basic("opacity", 0, 1).copy()};
    // Members count from the start of their group. This one would need 10 seconds but is cut after
    // 2, so the filled group holds 2 instead of 10. The opacity begins at second 1, and before
    // that the layer's own 1 shows.
    group.animations[0]->duration = 10;
    group.animations[1]->beginTime = 1;
    group.animations[1]->duration = 1;
    EXPECT_NEAR(valuesAt(1.5, {&group}).position.x, 1.5, 1e-9);
    EXPECT_NEAR(valuesAt(1.5, {&group}).opacity, 0.5, 1e-9);
    EXPECT_NEAR(valuesAt(5, {&group}).position.x, 2, 1e-9);
    EXPECT_EQ(valuesAt(0.5, {&group}).opacity, 1);

    // The canvas stands still and is set to the page's time; the content counts from its own start.
    const auto page = box({0, 0, 20, 20}), element = box({0, 0, 20, 20}, UIColor::black());
    page->addSublayer(element);
    // At speed 0 the time passed to drawn, 77, has no effect and the offset alone is the page's
    // time. The element's offset takes 3 away: page time 4 is second 1 of 2, half opaque, 128 of
    // 255. At 5 the animation is over and the layer's full opacity shows.
    page->setSpeed(0);
    element->setTimeOffset(-3);
    element->add(timed(basic("opacity", 0, 1), 2), QString());
    for (const auto& [pageTime, opacity] : {std::pair(3.0, 0), std::pair(4.0, 128), std::pair(5.0, 255)}) {
        page->setTimeOffset(pageTime);
        EXPECT_NEAR(qAlpha(drawn(*page, 1, 77).pixel(10, 10)), opacity, 1) << pageTime;
    }
}

TEST(Animation, SpringsSwingCreepOrSettleAsTheirWeightsSay) {
    CASpringAnimation spring = timed(CASpringAnimation(u"position.x"_s), 3);
    spring.fromValue = 0;
    spring.toValue = 100;
    // Captures the spring by reference, so each call measures it with the weights it has then.
    // Steps of 0.01 are fine enough to find the top within the 0.1 allowed below.
    const auto highest = [&] {
        double result = 0;
        for (double time = 0; time < 3; time += 0.01)
            result = std::max(result, valuesAt(time, {&spring}).position.x);
        return result;
    };
    // The first swing passes the end by exp(-pi z / sqrt(1 - z^2)) for the damping ratio z.
    spring.mass = 0.7;
    spring.stiffness = 200;
    // Below 1 the spring swings past its end. With a damping of 10 the ratio is 10 / 23.66, about
    // 0.42, and the top is near 123.
    const double ratio = spring.damping / (2 * std::sqrt(spring.mass * spring.stiffness));
    EXPECT_NEAR(highest(), 100 + 100 * std::exp(-pi * ratio / std::sqrt(1 - ratio * ratio)), 0.1);
    // The first damping is exactly critical, the quickest without passing the end; 60 creeps but
    // still arrives within 3 seconds. At 5000 the spring covers only about 11 of the 100 in that
    // time, hence the lower limit.
    for (const double damping : {2 * std::sqrt(spring.mass * spring.stiffness), 60.0, 5000.0}) {
        spring.damping = damping;
        EXPECT_LE(highest(), 100);
        EXPECT_GT(highest(), damping > 1000 ? 5 : 99);
    }
}

// The entrances, exits and loops that people choose from, each at five moments.
struct Preset {
    const char* name;
    // Gets the size of the element, since slides start and end at positions that depend on it.
    std::function<Ref<CAAnimation>(double width, double height)> make;
};

// The shift comes before the scaling and so keeps its full length. With 50, -25 on an element of
// 100 x 50, the small copy is centered on the top right corner.
CATransform3D fifth(double x, double y) {
    return CATransform3D::translation(x, y, 0).scaledBy(0.2, 0.2, 1);
}

// The members repeat without end, so the group's duration decides when they stop; the test sets it
// to 1 second. They are changed before the move, which leaves the list empty.
Ref<CAAnimation> looped(std::vector<Ref<CAAnimation>> members) {
    const auto group = make<CAAnimationGroup>();
    for (const auto& member : members)
        member->repeatCount = forever;
    group->animations = std::move(members);
    group->fillMode = CAMediaTimingFillMode::forwards;
    return group;
}

// The duration is that of one direction: 0.5 with autoreverses makes a round of 1 second. The copy
// outlives the temporary that is passed in.
Ref<CAAnimation> lasting(CAPropertyAnimation&& animation, double duration, bool autoreverses = false) {
    animation.duration = duration;
    animation.autoreverses = autoreverses;
    return animation.copy();
}

const Preset presets[] = {
    {"fadeIn", [](double, double) { return basic("opacity", 0.1, 1).copy(); }},
    {"slideRightIn", [](double w, double) { return basic("position.x", w * 1.5, w / 2).copy(); }},
    {"slideUpIn", [](double, double h) { return basic("position.y", h * 1.5, h / 2).copy(); }},
    {"scaleCenterUp", [](double, double) { return basic("transform", fifth(0, 0), CATransform3D()).copy(); }},
    {"scale10Up", [](double w, double h) { return basic("transform", fifth(w / 2, -h / 2), CATransform3D()).copy(); }},
    {"rotateHorizontalIn", [](double, double) { return basic("transform.rotation.x", pi / 2, 0).copy(); }},
    {"rotateVerticalIn", [](double, double) { return basic("transform.rotation.y", pi / 2, 0).copy(); }},
    {"rotateZIn", [](double, double) { return basic("transform.rotation.z", 2 * pi, 0).copy(); }},
    {"blink", [](double, double) { return looped({lasting(basic("opacity", 0, 1), 0.25)}); }},
    {"beat",
     [](double, double) {
         return looped({lasting(
             basic("transform", CATransform3D::scale(0.8, 0.8, 1), CATransform3D::scale(1.2, 1.2, 1)), 0.5, true)});
     }},
    {"shake",
     [](double, double) {
         // Starts away from its place, at -10. A pass takes half a second, so the picture at 0.2
         // is 0.4 into it, halfway between -8 and 8, and shows no shift.
         return looped({lasting(
             keyframes("transform.translation.x", {-10, 10, -8, 8, -5, 5, 0}, {0, 0.16, 0.32, 0.48, 0.64, 0.8, 1}),
             0.5)});
     }},
    {"heartbeat",
     [](double, double) {
         return looped({lasting(keyframes("transform.scale", {1, 1.15, 1, 1.15, 1}, {0, 0.3, 0.6, 0.9, 1}), 1)});
     }},
    {"bounce",
     [](double, double) {
         auto bounce = keyframes("position.y", {0, -10, 0, -5, 0}, {0, 0.2, 0.5, 0.75, 1});
         // The values are distances from the resting place. Without this they would be taken as
         // positions and throw the element from 25 up to around 0.
         bounce.isAdditive = true;
         return looped({lasting(std::move(bounce), 0.5)});
     }},
    {"stretchs",
     [](double, double) {
         return looped({lasting(keyframes("transform.scale.x", {1, 1.2, 0.8, 1.1, 1}, {0, 0.25, 0.5, 0.75, 1}), 1)});
     }},
    {"neonGlow",
     [](double, double) {
         // A round takes 1.6 seconds, so at second 1 the glow is on its way back: the radius is 9
         // - 5 / 4 = 7.75.
         return looped(
             {lasting(basic("shadowRadius", 4, 9), 0.8, true), lasting(basic("shadowOpacity", 1, 0.6), 0.8, true)});
     }},
};

TEST(Animation, PresetsAtFiveMoments) {
    std::vector<QImage> strips;
    for (const Preset& preset : presets) {
        const auto page = box({0, 0, 160, 90}, UIColor::white());
        // A gray plate of the element's size, centered on the page, marks the resting place in the
        // pictures. The element lies in it at 50, 25, just where the slides end for a size of 100
        // x 50.
        const auto place = box({30, 20, 100, 50}, UIColor(0.9, 0.9, 0.9));
        const auto element = picture({0, 0, 100, 50}, photo(200, 100));
        // The shadow's opacity is 0 by default, so the color shows only where a preset animates
        // that opacity.
        element->setShadowColor(UIColor(0, 0.6, 1));
        page->addSublayer(place);
        place->addSublayer(element);
        const Ref<CAAnimation> animation = preset.make(100, 50);
        animation->beginTime = AVCoreAnimationBeginTimeAtZero;
        animation->duration = 1;
        // Filling on both sides makes second 1 show the last value; otherwise the layer's own
        // values would be back and the checks of the end would prove nothing.
        animation->fillMode = CAMediaTimingFillMode::both;
        element->add(*animation, QString());
        const LayerValues start = snapshot(*element).root->valuesAt(0), end = snapshot(*element).root->valuesAt(1);
        if (qstrcmp(preset.name, "slideRightIn") == 0) {
            EXPECT_EQ(start.position.x, 150);
            EXPECT_EQ(end.position.x, 50);
        }
        // The ending of the name picks the entrances, which must leave the element as it is
        // without animation. Loops may end anywhere, so their names must not end like this.
        if (QByteArray(preset.name).endsWith("In") || QByteArray(preset.name).endsWith("Up")) {
            EXPECT_EQ(end.position, element->position()) << preset.name;
            EXPECT_EQ(end.opacity, 1) << preset.name;
            EXPECT_NEAR(end.transform.m11, 1, 1e-9) << preset.name;
        }
        for (const double time : {0.0, 0.2, 0.45, 0.7, 1.0})
            strips.push_back(drawn(*page, 1, time));
    }
    sheet("presets", 10, strips);
}

} // namespace
