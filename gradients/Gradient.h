#pragma once

#include "gradients/GradientType.h"
#include "platform/foundation/Comparable.h"
#include "platform/graphics/CGBlendMode.h"
#include "platform/graphics/UIColor.h"

// The colour of everything on a page: a plain one or a ready-made gradient, and how it mixes with a picture that it
// tints.
struct Gradient {
    GradientType type = GradientType::color;
    // Counts for `GradientType::color` only.
    UIColor color;
    CGBlendMode blendMode = CGBlendMode::multiply;

    Gradient() = default;
    explicit Gradient(const UIColor& color)
        : color(color) {}
    Gradient(GradientType type, const UIColor& color)
        : type(type)
        , color(color) {}

    bool isClear() const { return type == GradientType::color && color == UIColor::clear(); }

    // All three members must be there.
    void fields(Coder& c);
    // How it mixes does not count.
    bool operator==(const Gradient& other) const { return type == other.type && color == other.color; }
};
// So equal ones may still look different, and whoever shows one hears of every write.
template <>
inline constexpr bool isComparable<Gradient> = false;
