#pragma once

#include "PhotoEditorKit/model/AdjustmentValues.h"

#include <array>
#include <optional>

// All adjustments that change each colour in proportion, as one step: out = rows × in + bias.
struct AdjustmentMatrix {
    using Row = std::array<double, 3>;

    std::array<Row, 3> rows{Row{1, 0, 0}, Row{0, 1, 0}, Row{0, 0, 1}};
    Row bias{};

    // Every channel alike.
    static AdjustmentMatrix linear(double gain, double bias);
    // Exposure, warmth, tint, black point, brightness, contrast and saturation, in this order.
    static AdjustmentMatrix of(const AdjustmentValues::Values& values);

    // First this one, then `next`.
    AdjustmentMatrix concatenating(const AdjustmentMatrix& next) const;
    // Nothing when the matrix takes colours away for good.
    std::optional<AdjustmentMatrix> inverted() const;

    bool isIdentity() const { return *this == AdjustmentMatrix(); }
    bool operator==(const AdjustmentMatrix&) const = default;
};
