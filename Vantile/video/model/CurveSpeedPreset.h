#pragma once

#include "Vantile/video/model/SpeedCurvePoint.h"

#include <QString>

#include <array>
#include <optional>

// A ready-made speed curve.
struct CurveSpeedPreset {
    QString id;
    QString title;
    std::vector<SpeedCurvePoint> points;

    static const std::vector<CurveSpeedPreset>& builtIn();
    // Flat, for the person to bend.
    static const CurveSpeedPreset& custom();
    // Nothing when no preset has the id.
    static std::optional<CurveSpeedPreset> preset(const std::optional<QString>& id);
};

// What the speed screen offers, in this order. Clips store the name.
enum class CurvePreset { linear, custom, montage, hero, bullet, jump, flashIn, flashOut };
constexpr auto rawTexts(CurvePreset) {
    return std::array{"linear", "custom", "montage", "hero", "bullet", "jump", "flashIn", "flashOut"};
}

QString title(CurvePreset preset);
// None for `linear`: the clip plays at one speed.
std::vector<SpeedCurvePoint> curvePoints(CurvePreset preset);
