/*
 * Checks the animations that makeAnimation builds for each effect. Exact numbers come from
 * applying an animation to plain LayerValues at a chosen time, without any layer. For the looks,
 * the same animations run on a small layer tree that is drawn at five moments into one picture.
 * The remaining tests cover the stored names, the shared duration and the lists of effects.
 */
#include "Vantile/items/AnimationEffect.h"

#include "platform/foundation/Coder.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/LayerValues.h"
#include "platform/layers/draw.h"
#include "tests/support/Sheet.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <numbers>
#include <set>

using namespace Qt::StringLiterals;

using enum AnimationEffect;

namespace {

// What an animation of a second makes of a layer with these bounds.
LayerValues at(double time, AnimationEffect effect, const CGRect& bounds = {0, 0, 100, 50}) {
    // The position is the middle of the bounds, so with the default bounds a layer at rest stands
    // at (50, 25).
    LayerValues values;
    values.bounds = bounds;
    values.position = {bounds.midX(), bounds.midY()};
    const auto animation = makeAnimation(effect, bounds);
    // At time 1 the animation is already over. Only the fill keeps its last values in force, so
    // without it the checks at the end would see the layer at rest.
    animation->fillMode = CAMediaTimingFillMode::both;
    animation->apply(time, values);
    return values;
}

// Takes a point measured from the middle of the layer, because the transform turns and scales
// about the position.
CGPoint corner(const LayerValues& values, CGPoint fromMiddle) {
    const CGPoint moved = applying(fromMiddle, values.transform.affine());
    return values.position + moved;
}

// A picture on a small page, five times during the second.
QImage strip(AnimationEffect effect) {
    const CGRect page{0, 0, 90, 120}, frame{20, 40, 50, 40};
    const auto root = make<CALayer>(), element = make<CALayer>(), moving = make<CALayer>();
    root->setFrame(page);
    root->setBackgroundColor(UIColor(0.16, 0.18, 0.24));
    root->setMasksToBounds(true);
    // The element holds the place on the page and only the layer inside it moves, so the animation
    // works from the same bounds that it was made for.
    element->setFrame(frame);
    moving->setFrame({{}, frame.size});
    moving->setContents(UIImage::named(u"blendmodeOverlay2"_s)->cgImage());
    moving->setShadowColor(UIColor(1, 0.2, 0.8));
    root->addSublayer(element);
    element->addSublayer(moving);
    const auto animation = makeAnimation(effect, moving->bounds());
    // A begin time of plain 0 means the moment of adding in Core Animation. This constant means
    // zero itself, so the times drawn below count from the start.
    animation->beginTime = AVCoreAnimationBeginTimeAtZero;
    moving->add(*animation, u"animation"_s);

    // Each moment is 90 wide with a gap of 4 after it, and the gaps stay transparent.
    QImage result(5 * 94, 120, QImage::Format_ARGB32_Premultiplied);
    result.fill(0);
    QPainter painter(&result);
    const LayerTree tree = snapshot(*root);
    for (int i = 0; i < 5; ++i) {
        QImage moment(90, 120, QImage::Format_ARGB32_Premultiplied);
        // The times are 0.02, 0.26, 0.5, 0.74 and 0.98. They stay inside the second because no
        // fill mode is set here.
        draw(tree, 0.02 + 0.24 * i, moment, 1, page);
        painter.drawImage(i * 94, 0, moment);
    }
    return result;
}

} // namespace

TEST(AnimationEffect, storesItsName) {
    EXPECT_EQ(casesOf<AnimationEffect>().size(), 39U);
    // The odd spelling is the stored one, and the usual spelling is refused below. Renaming the
    // case would make saved effects unreadable.
    EXPECT_EQ(encodeJSON(std::vector{stretchs}), R"(["stretchs"])");
    EXPECT_EQ(decodeJSON<std::vector<AnimationEffect>>(R"(["neonGlow"])"), std::vector{neonGlow});
    EXPECT_THROW(decodeJSON<std::vector<AnimationEffect>>(R"(["stretches"])"), DecodingError);
}

TEST(AnimationEffect, looksAsItsNameSays) {
    std::vector<Named> strips;
    for (const auto effect : casesOf<AnimationEffect>())
        strips.push_back({rawValue(effect), strip(effect)});
    sheet("animations", 3, strips);
}

TEST(AnimationEffect, entersFromOutsideAndLeavesTheSameWay) {
    struct Case {
        AnimationEffect in, out;
        CGPoint outside;
    };
    // Outside means one full width or height away from rest: 50 - 100 = -50 to the left and 25 +
    // 50 = 75 below. As y grows downwards, sliding down starts at -25.
    const Case slides[]{
        {slideLeftIn, slideLeftOut, {-50, 25}},
        {slideRightIn, slideRightOut, {150, 25}},
        {slideDownIn, slideDownOut, {50, -25}},
        {slideUpIn, slideUpOut, {50, 75}},
    };
    for (const Case& each : slides) {
        EXPECT_EQ(at(0, each.in).position, each.outside) << rawValue(each.in).toStdString();
        EXPECT_EQ(at(1, each.in).position, (CGPoint{50, 25}));
        EXPECT_EQ(at(0, each.out).position, (CGPoint{50, 25}));
        EXPECT_EQ(at(1, each.out).position, each.outside) << rawValue(each.out).toStdString();
    }

    // The layer ends at 1.2 times its size about the middle, so the corner at (50, -25) moves to
    // (60, -30), which is (110, -5) on the page.
    const LayerValues small = at(1, scale10Down);
    const CGPoint topRight = corner(small, {50, -25});
    EXPECT_NEAR(topRight.x, 50 + 50 + 10, 1e-9);
    EXPECT_NEAR(topRight.y, 25 - 25 - 5, 1e-9);
    EXPECT_EQ(at(1, scale10Up).transform, CATransform3D());
}

TEST(AnimationEffect, lastsASecondAndComesBackToRest) {
    for (const auto effect : casesOf<AnimationEffect>()) {
        const auto animation = makeAnimation(effect, {0, 0, 100, 50});
        EXPECT_EQ(animation->duration, 1) << rawValue(effect).toStdString();
        // Together with the default fill this lets the layer fall back to its own values when the
        // second is over.
        EXPECT_TRUE(animation->isRemovedOnCompletion);
        // The search skips the first entry of the list, so that one is expected to be no group.
        // All the others in the list must be groups.
        const bool isLoop = std::find(loopEffects.begin() + 1, loopEffects.end(), effect) != loopEffects.end();
        EXPECT_EQ(as<CAAnimationGroup>(animation) != nullptr, isLoop) << rawValue(effect).toStdString();
    }
    for (const auto effect : {none, fade})
        EXPECT_EQ(at(0.3, effect).opacity, 1);
    // The shake starts a twentieth of the size away: 100 / 20 = 5 and 50 / 20 = 2.5. Empty bounds
    // therefore give no shift at all.
    EXPECT_EQ(at(0, vibration).position, (CGPoint{55, 27.5}));
    EXPECT_EQ(at(0.3, vibration, {}).position, CGPoint());
    // The bounce is added to wherever the layer is.
    EXPECT_NEAR(at(0.1, bounce).position.y, 15, 1e-9);
}

TEST(AnimationEffect, isOfferedOnceInEachList) {
    // A set drops duplicates, so an effect listed twice would make the count too small.
    EXPECT_EQ(std::set(inEffects.begin(), inEffects.end()).size(), 15U);
    EXPECT_EQ(std::set(outEffects.begin(), outEffects.end()).size(), 15U);
    EXPECT_EQ(std::set(loopEffects.begin(), loopEffects.end()).size(), 12U);
}
