#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "platform/foundation/RawValue.h"
#include "platform/graphics/CGPath.h"

class Coder;

// A shape along which the text of an element runs.
class PathInfo : public FilterBasicInfo {
public:
    enum class PathType : int {
        none,
        circle,
        spiral,
        heart,
        speechballoon,
        speechbox,
        popupHint,
        triangleRound,
        drop,
        star,
        rombus,
        moon,
        square,
        stories,
        rectangle,
        santabarbara,
        triangle,
        polygon6,
        polygon5,
        oval,
        path,
    };
    // Also the order of the toolbar.
    friend constexpr auto allCases(PathType) {
        using enum PathType;
        return std::array{none,          circle,       spiral,   heart,    speechballoon, speechbox, popupHint,
                          triangleRound, drop,         star,     rombus,   moon,          square,    stories,
                          rectangle,     santabarbara, triangle, polygon6, polygon5,      oval,      path};
    }

    explicit PathInfo(PathType pathType = PathType::none, double pathValue = 0,
                      std::optional<UIBezierPath> path = std::nullopt)
        : pathType(pathType)
        , pathValue(pathValue)
        , path(std::move(path)) {}

    PathType pathType;
    // How far a circle is bent, -1…1, below 0 from underneath; for an outline, at which corner the text begins, 0…1.
    double pathValue;
    // Stored along with the shape, which does not depend on it.
    std::optional<UIBezierPath> path;

    // As long as `rect` is wide, which is the width of the text on one line. Nothing for straight text.
    std::optional<UIBezierPath> pathIn(const CGRect& rect) const;

    std::optional<int> kind() const override { return int(pathType); }
    bool isEqual(const FilterBasicInfo& other) const override;
    Ref<FilterBasicInfo> copy() const override;
    QString tipText() const override;
    bool isActive() const override { return pathType != PathType::none; }
    Ref<UIImage> typeImage() const override;
    bool showsValue() const override;
    double minimumValue() const override { return pathType == PathType::circle ? -1 : 0; }
    double value() const override;
    std::vector<double> stepValues() const override;
    Ref<UIImage> minimumValueImage() const override;
    Ref<UIImage> maximumValueImage() const override;

    void fields(Coder& c);
};
