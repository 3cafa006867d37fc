/*
 * Checks fitting, transitions, keyframes, timing functions and volume fades one by one, without
 * rendering a film. Pictures, moments and sound buffers are handed straight to the object under
 * test, and the result is judged by its extent, its painted pixels or its numbers. Several tests
 * walk through a table of inputs and expected results, so a new case is mostly a new row.
 */
#include "composition/AudioConfiguration.h"
#include "composition/Fitting.h"
#include "composition/Keyframes.h"
#include "composition/TimingFunctionFactory.h"
#include "composition/Transitions.h"
#include "tests/filters/Pictures.h"

#include <gtest/gtest.h>

namespace {

// Twice as wide as high, so that mixing up the two sides shows.
constexpr CGSize size{100, 50};

CMTime seconds(double time) {
    return CMTime::fromSeconds(time, 600);
}

Ref<CIImage> colored(const UIColor& color, const CGRect& rect = {{}, size}) {
    return make<CIImage>(color)->cropped(rect);
}

// One second into a clip that starts at 10 s and lasts 4 s. The start is not zero, so code that
// takes film time for clip time gives wrong results.
const VideoConfigurationEffectInfo info{
    .time = seconds(11), .renderSize = size, .timeRange = {seconds(10), seconds(4)}};

} // namespace

TEST(VideoConfiguration, PicturesAreFittedFilledAndMoved) {
    using enum BaseContentMode;
    // In the first row the scale is 1080 / 1920 = 0.5625, which makes the height 607.5. It is
    // rounded to 608 and then centred at (1920 - 608) / 2 = 656. The position is not rounded, as
    // the 7.5 in the second row shows. The uncropped fill keeps its overhang: 100 wide on a target
    // of 50 starts at -25.
    const struct {
        BaseContentMode mode;
        CGSize picture, target;
        CGRect expected;
    } cases[] = {
        {aspectFit, {1920, 1080}, {1080, 1920}, {0, 656, 1080, 608}},
        {aspectFit, {100, 50}, {30, 30}, {0, 7.5, 30, 15}},
        {aspectFill, {1920, 1080}, {1080, 1920}, {0, 0, 1080, 1920}},
        {aspectFillUncropped, {100, 50}, {50, 50}, {-25, 0, 100, 50}},
        {custom, {100, 50}, {30, 30}, {0, 0, 30, 30}},
    };
    // One object serves all rows. The custom row counts on no frame having been set yet, in which
    // case the picture takes the whole target; the frame is therefore set only after the loop.
    const auto place = make<VideoConfiguration>();
    for (const auto& [mode, picture, target, expected] : cases) {
        place->contentMode = mode;
        const CGRect found =
            place->applyEffect(colored(UIColor::white(), {{}, picture}), {.renderSize = target})->extent();
        EXPECT_NEAR(found.minX(), expected.minX(), 1e-9);
        EXPECT_NEAR(found.minY(), expected.minY(), 1e-9);
        EXPECT_NEAR(found.width(), expected.width(), 1e-9);
        EXPECT_NEAR(found.height(), expected.height(), 1e-9);
    }
    place->contentMode = custom;
    place->frame = CGRect(10, 10, 20, 20);
    // Half the render size both ways, 375 to 750 and 667 to 1334, so the view and the rendered
    // picture differ by a factor of 2.
    place->videoViewSize = {375, 667};
    place->transform = CGAffineTransform{2, 0, 0, 2, 10, 10};
    EXPECT_EQ(place->applyEffect(colored(UIColor::white()), {.renderSize = {750, 1334}})->extent(),
              CGRect(20, 20, 40, 40));
    // Frame and transform stay as they were. Half of 255 is 127.5, which is painted as 128.
    place->opacity = 0.5;
    EXPECT_EQ(
        painted(place->applyEffect(colored(UIColor::white()), {.renderSize = {750, 1334}})).pixelColor(9, 9).alpha(),
        128);
}

TEST(VideoTransition, TheOldPictureGivesWayToTheNewOne) {
    const auto incoming = colored(UIColor(0, 0, 1)), outgoing = colored(UIColor(1, 0, 0));
    const QColor red = Qt::red, blue = Qt::blue, nothing = Qt::transparent;
    const auto duration = seconds(1);
    // Half way, on the left, on the right, above and below.
    const struct {
        Ref<VideoTransition> transition;
        // An invalid colour, written {}, leaves its spot unchecked. Half way through a push the
        // seam runs down the middle, where the top and bottom spots lie; with the upward one it
        // runs across the left and right spots.
        QColor left, right, top, bottom;
    } cases[] = {
        {make<CrossDissolveTransition>(duration), {188, 0, 188}, {188, 0, 188}, {188, 0, 188}, {188, 0, 188}},
        {make<PushTransition>(duration), blue, red, {}, {}},
        {make<BoundingUpTransition>(duration), {}, {}, red, blue},
        {make<FadeTransition>(duration), nothing, nothing, nothing, nothing},
        {make<NoneTransition>(duration), blue, blue, blue, blue},
    };
    for (const auto& [transition, left, right, top, bottom] : cases) {
        // Painted within the fixed size, so whatever a transition has moved outside is cut off
        // before comparing.
        const auto at = [&](double tween) {
            return painted(transition->renderImage(incoming, outgoing, tween, size), {{}, size});
        };
        const char* name = qPrintable(transition->identifier());
        // NoneTransition shows the new picture from the start, so it can't match the old one at 0.
        // The class name is compared as well, so that a type derived from it would still be
        // checked.
        if (!as<NoneTransition>(transition) || transition->className() != u"NoneTransition")
            EXPECT_EQ(difference(at(0), painted(outgoing)), 0) << name;
        EXPECT_EQ(difference(at(1), painted(incoming)), 0) << name;
        const QImage middle = at(0.5);
        const std::pair<QColor, QPoint> spots[] = {
            {left, {5, 25}}, {right, {95, 25}}, {top, {50, 5}}, {bottom, {50, 45}}};
        for (const auto& [color, spot] : spots) {
            if (color.isValid())
                EXPECT_EQ(middle.pixelColor(spot).rgba(), color.rgba()) << name << spot.x() << spot.y();
        }
    }
    // Behind a soft edge, so that there is something of both.
    const QImage swipe =
        painted(make<SwipeTransition>(duration)->renderImage(incoming, outgoing, 0.5, size), {{}, size});
    // Only the direction is checked: the new, blue picture comes in from the left.
    EXPECT_GT(swipe.pixelColor(5, 25).blue(), swipe.pixelColor(95, 25).blue() + 50);
}

TEST(Keyframes, PicturesMoveAndFadeBetweenThem) {
    const auto way = make<KeyframeVideoConfiguration<TransformKeyframeValue>>();
    using Moved = KeyframeVideoConfiguration<TransformKeyframeValue>::Keyframe;
    // Time counts from the start of the clip, hence the 10 added. The picture is 100 wide, so the
    // width found is the scale in per cent.
    const auto widthAt = [&](double time) {
        VideoConfigurationEffectInfo then = info;
        then.time = seconds(10 + time);
        return way->applyEffect(colored(UIColor::white()), then)->extent().width();
    };
    EXPECT_EQ(widthAt(1), 100);
    // The later keyframe goes in first on purpose: insert() has to keep them in order of time, and
    // back() below relies on that.
    way->insert(make<Moved>(seconds(2), TransformKeyframeValue{.scale = 2}));
    const auto first = make<Moved>(CMTime::zero, TransformKeyframeValue{.scale = 1});
    way->insert(first);
    // Half way between the scales 1 and 2, so 1.5 times 100.
    EXPECT_NEAR(widthAt(1), 150, 1e-9);
    EXPECT_NEAR(widthAt(3), 200, 1e-9) << "stays";
    // The function of a keyframe shapes the way that leads to it. Half way the eased share is 0.5
    // * 0.5 = 0.25, so the scale is 1.25. The copy must keep the function too.
    way->keyframes().back()->timingFunction = TimingFunctionFactory::quadraticEaseIn;
    EXPECT_NEAR(widthAt(1), 125, 1e-9);
    EXPECT_NEAR(way->copy()->applyEffect(colored(UIColor::white()), info)->extent().width(), 125, 1e-9);
    way->remove(first);
    // The range starts at 1 s and lasts 2 s, so it takes in the keyframe at 2 s, the only one
    // left.
    way->removeKeyframes({seconds(1), seconds(2)});
    EXPECT_TRUE(way->keyframes().empty());

    // With a single keyframe the way starts from full opacity. One of two seconds on it is at a
    // half, painted as 128.
    const auto fading = make<KeyframeVideoConfiguration<OpacityKeyframeValue>>();
    fading->insert(
        make<KeyframeVideoConfiguration<OpacityKeyframeValue>::Keyframe>(seconds(2), OpacityKeyframeValue{0}));
    EXPECT_EQ(painted(fading->applyEffect(colored(UIColor::white()), info)).pixelColor(5, 5).alpha(), 128)
        << "from what it is by itself";
}

TEST(TimingFunctionFactory, WaysLeadFromZeroToOne) {
    using namespace TimingFunctionFactory;
    // The quarters follow from the formulas: 0.25 squared is 0.0625, and the cubic way out gives 1
    // - 0.75 cubed = 0.578125. Negative values are right for the elastic and back curves, which
    // first swing below zero.
    const struct {
        TimingFunction ease;
        // At a quarter of the time.
        double quarter;
    } cases[] = {
        {quadraticEaseIn, 0.0625},   {quadraticEaseOut, 0.4375},     {quadraticEaseInOut, 0.125},
        {cubicEaseOut, 0.578125},    {quarticEaseInOut, 0.03125},    {quinticEaseIn, 0.0009765625},
        {sineEaseOut, 0.3826834},    {circularEaseInOut, 0.0669873}, {exponentialEaseOut, 0.8232233},
        {elasticEaseIn, -0.0051029}, {backEaseIn, -0.1611517},       {bounceEaseOut, 0.47265625},
    };
    for (const auto& [ease, quarter] : cases) {
        EXPECT_NEAR(ease(0), 0, 1e-6);
        EXPECT_NEAR(ease(1), 1, 1e-6);
        EXPECT_NEAR(ease(0.25), quarter, 1e-6);
    }
    // Checked apart from the table, at two points of its own: full height at a third of the time,
    // a third of the height at five sixths.
    EXPECT_NEAR(doubleHop(1 / 3.0), 1, 1e-9);
    EXPECT_NEAR(doubleHop(5 / 6.0), 1 / 3.0, 1e-9);
}

TEST(VolumeAudioConfiguration, AFadeLeavesTheRestAlone) {
    // The volume falls from 1 to 0 between 9 and 10 s.
    const auto fade = make<VolumeAudioConfiguration>(CMTimeRange{seconds(9), seconds(1)}, 1, 0);
    // Three blocks of 0.4 s: one ends before the fade, one half way through it, and one runs from
    // 9.9 s past its end, where the volume must stay at 0.
    for (const auto& [end, expected] : {std::pair(8.5, 1.0F), {9.5, 0.5F}, {10.3, 0.0F}}) {
        std::vector<float> sound(8, 1);
        // process() changes the samples in place, so the result is read from the same vector. Its
        // last sample has the volume of the block's end.
        AudioBufferList buffers{sound, {}};
        fade->process({seconds(end - 0.4), seconds(0.4)}, buffers);
        EXPECT_NEAR(sound.back(), expected, 1e-6) << end;
    }
}
