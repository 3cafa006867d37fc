#include "Vantile/video/model/CurveSpeedPreset.h"

#include "platform/foundation/Localized.h"
#include "platform/foundation/RawValue.h"

#include <algorithm>

const std::vector<CurveSpeedPreset>& CurveSpeedPreset::builtIn() {
    static const std::vector<CurveSpeedPreset> presets{
        {"montage", "Montage", {{0, 1}, {0.22, 1}, {0.42, 3.2}, {0.58, 0.35}, {0.78, 1}, {1, 1}}},
        {"hero", "Hero", {{0, 1}, {0.28, 2.4}, {0.5, 3.2}, {0.72, 2.4}, {1, 1}}},
        {"bullet", "Bullet", {{0, 1}, {0.32, 1}, {0.5, 0.28}, {0.68, 1}, {1, 1}}},
        {"jump", "Jump", {{0, 1}, {0.42, 1}, {0.5, 5.5}, {0.58, 1}, {1, 1}}},
        {"flashIn", "Flash In", {{0, 0.5}, {0.55, 0.75}, {1, 4.5}}},
        {"flashOut", "Flash Out", {{0, 4.5}, {0.45, 0.75}, {1, 0.5}}},
    };
    return presets;
}

const CurveSpeedPreset& CurveSpeedPreset::custom() {
    static const CurveSpeedPreset preset{"custom", localized("speed.curve.custom"), {{0, 1}, {0.5, 1}, {1, 1}}};
    return preset;
}

std::optional<CurveSpeedPreset> CurveSpeedPreset::preset(const std::optional<QString>& id) {
    if (!id) return std::nullopt;
    if (*id == custom().id) return custom();
    const auto found =
        std::find_if(builtIn().begin(), builtIn().end(), [&](const auto& each) { return each.id == *id; });
    return found == builtIn().end() ? std::nullopt : std::optional(*found);
}

QString title(CurvePreset preset) {
    return localized("speed.curve." + rawValue(preset));
}

std::vector<SpeedCurvePoint> curvePoints(CurvePreset preset) {
    if (preset == CurvePreset::linear) return {};
    return CurveSpeedPreset::preset(rawValue(preset))->points;
}
