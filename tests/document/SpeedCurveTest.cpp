/*
 * Checks the speed read from a curve's points, the playing time that follows from it, and the
 * lookup of presets by name.
 */
#include "Vantile/video/model/CurveSpeedPreset.h"
#include "platform/foundation/RawValue.h"

#include <cmath>

TEST(SpeedCurve, SpeedAndDurationFollowThePoints) {
    const auto points = [](const char* id) { return CurveSpeedPreset::preset(QString(id))->points; };
    EXPECT_EQ(speedCurveSpeed({}, 0.3), 1);
    // A lone point gives its speed everywhere, here held to the upper limit of 5.
    EXPECT_EQ(speedCurveSpeed({{0.5, 9}}, 0.3), 5);
    EXPECT_EQ(speedCurveSpeed(points("jump"), 0.5), 5);
    EXPECT_EQ(speedCurveSpeed(points("montage"), 0.42), 3.2);
    EXPECT_EQ(speedCurveSpeed(points("flashIn"), -1), 0.5);
    EXPECT_EQ(speedCurveSpeed(points("flashIn"), 2), 4.5);
    // Where two points share a position, the earlier one counts.
    EXPECT_EQ(speedCurveSpeed({{0, 1}, {0.5, 2}, {0.5, 4}, {1, 3}}, 0.5), 2);
    EXPECT_EQ(speedCurveSpeed({{0, NAN}, {1, NAN}}, 0.5), 0.1);
    // Within a segment the curve keeps the direction in which its neighbours lie.
    EXPECT_NEAR(speedCurveSpeed({{0, 1}, {1, 2}}, 0.25), 1.25, 1e-12);
    // The straight middle is 1.5. The slope is 2 at the start and 0 at the peak, which adds (2 -
    // 0) * 0.5 / 8 = 0.125.
    EXPECT_NEAR(speedCurveSpeed({{0, 1}, {0.5, 2}, {1, 1}}, 0.25), 1.625, 1e-12);

    EXPECT_NEAR(speedCurveDuration(CurveSpeedPreset::custom().points, 0, 1), 1, 1e-12);
    EXPECT_NEAR(speedCurveDuration({{0, 2}, {1, 2}}, 0.2, 0.6), 0.2, 1e-12);
    // Time is the integral of 1 / speed: over 1 + 2x from 0 to 1 that is ln(3) / 2, about 0.549.
    EXPECT_NEAR(speedCurveDuration({{0, 1}, {1, 3}}, 0, 1), std::log(3) / 2, 1e-4);
    EXPECT_EQ(speedCurveDuration(points("hero"), 0.7, 0.2), 0);
    // With a single point the duration is the plain length, 0.75 - 0.25.
    EXPECT_EQ(speedCurveDuration({{0, 2}}, 0.25, 0.75), 0.5);
}

TEST(SpeedCurve, PresetsAreFoundByTheirNames) {
    for (const CurvePreset preset : casesOf<CurvePreset>()) {
        EXPECT_FALSE(title(preset).isEmpty());
        EXPECT_EQ(curvePoints(preset).empty(), preset == CurvePreset::linear);
    }
    EXPECT_EQ(title(CurvePreset::flashOut), "Flash Out");
    EXPECT_FALSE(CurveSpeedPreset::preset(QString("linear")));
    EXPECT_FALSE(CurveSpeedPreset::preset({}));
    EXPECT_FALSE(fromRawValue<CurvePreset>(u"fast"));
}
