#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/UIColor.h"

#include <QString>

#include <optional>
#include <vector>

class CIImage;
class UIImage;

// One adjustable effect of an element - a blur, a blend mode, a shape for its text - as the toolbars see all of them: a
// name, a strength and a picture. By itself it stands for no effect.
class FilterBasicInfo : public Object {
public:
    FilterBasicInfo() = default;
    FilterBasicInfo(const FilterBasicInfo& other)
        : Object(other) {}

    // What a toolbar is trying out: neither copied nor stored.
    std::optional<double> tempValue;
    std::optional<UIColor> tempColor;

    // Which of the effects of its class it is. Without one it equals nothing.
    virtual std::optional<int> kind() const { return std::nullopt; }
    // The same effect, whatever its strength.
    bool isSameKind(const FilterBasicInfo& other) const;
    // The same effect with the same strength.
    virtual bool isEqual(const FilterBasicInfo& other) const;
    std::size_t hash() const;
    // For a copy of the same class see `copied`.
    virtual Ref<FilterBasicInfo> copy() const;

    virtual QString tipText() const;
    virtual bool isActive() const;
    virtual Ref<UIImage> typeImage() const;

    // The slider: whether there is one, its range, marks, and pictures at its ends.
    virtual bool showsValue() const;
    virtual double minimumValue() const;
    virtual double value() const;
    virtual double maximumValue() const;
    virtual std::vector<double> stepValues() const;
    virtual bool usesStepValues() const;
    virtual Ref<UIImage> minimumValueImage() const;
    virtual Ref<UIImage> maximumValueImage() const;
    virtual UIColor previewColor() const;

    // The picture with the effect, or nothing. Blurs let the edges go on beyond the picture, so that they do not fade,
    // unless told to leave them `unclamped`. Grain and edges are as fine as pixels: in a picture of that `fineness`
    // they look as in one with so many times fewer pixels a side.
    virtual Ref<CIImage> apply(const Ref<CIImage>& image, bool unclamped = false, double fineness = 1) const;
};

inline bool operator==(const FilterBasicInfo& one, const FilterBasicInfo& other) {
    return one.isEqual(other);
}

template <class Info>
Ref<Info> copied(const Ref<Info>& info) {
    return as<Info>(info->copy());
}
