#pragma once

#include "PhotoEditorKit/model/AdjustmentValues.h"

#include <array>
#include <optional>

// Adjustments that change each colour in proportion, as one step: out = rows × in + bias.
struct AdjustmentMatrix {
    using Row = std::array<double, 3>;

    std::array<Row, 3> rows{Row{1, 0, 0}, Row{0, 1, 0}, Row{0, 0, 1}};
    Row bias{};

    // Every channel alike.
    static AdjustmentMatrix linear(double gain, double bias);

    // First this one, then `next`.
    AdjustmentMatrix concatenating(const AdjustmentMatrix& next) const;
    // Nothing when the matrix takes colours away for good.
    std::optional<AdjustmentMatrix> inverted() const;

    bool isIdentity() const { return *this == AdjustmentMatrix(); }
    bool operator==(const AdjustmentMatrix&) const = default;
};

// All of them, in this order.
struct AdjustmentMatrices {
    // Exposure, warmth and tint: what a lamp would do.
    AdjustmentMatrix light;
    // Black point, brightness and contrast. They count on the numbers of the picture as it is coded, which are spread
    // as the eye sees them: on light, a small step would swallow all shadows.
    AdjustmentMatrix tones;
    // Saturation, on light again.
    AdjustmentMatrix color;

    explicit AdjustmentMatrices(const AdjustmentValues::Values& values);
};
