/*
 * Folds adjustment values into three colour steps, each a 3 × 3 matrix with a bias. The
 * constructor of AdjustmentMatrices goes through the kinds in a fixed order and appends those that
 * are present to their step, so several sliders end up in one matrix. A step that no kind touches
 * stays the identity.
 */
#include "PhotoEditorKit/model/AdjustmentMatrix.h"

#include <cmath>

namespace {

using Row = AdjustmentMatrix::Row;

double dot(const Row& a, const Row& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

Row cross(const Row& a, const Row& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

Row column(const AdjustmentMatrix& matrix, std::size_t place) {
    return {matrix.rows[0][place], matrix.rows[1][place], matrix.rows[2][place]};
}

AdjustmentMatrix gains(double red, double green, double blue) {
    return {.rows = {Row{red, 0, 0}, Row{0, green, 0}, Row{0, 0, blue}}};
}

// The weights add up to 1, so greys stay as they are at any saturation. 0 would leave only the
// luminance, 1 changes nothing.
AdjustmentMatrix saturated(double saturation) {
    constexpr Row luminance{0.2126, 0.7152, 0.0722};
    AdjustmentMatrix matrix;
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t place = 0; place < 3; ++place)
            matrix.rows[row][place] = (1 - saturation) * luminance[place] + (row == place ? saturation : 0);
    }
    return matrix;
}

} // namespace

AdjustmentMatrix AdjustmentMatrix::linear(double gain, double bias) {
    AdjustmentMatrix matrix = gains(gain, gain, gain);
    matrix.bias = {bias, bias, bias};
    return matrix;
}

// Putting one formula into the other also sends the first bias through the rows of `next`. Order
// matters: a gain of 2 and then a bias of 0.1 gives 2x + 0.1, the other way round 2x + 0.2.
AdjustmentMatrix AdjustmentMatrix::concatenating(const AdjustmentMatrix& next) const {
    AdjustmentMatrix both;
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t place = 0; place < 3; ++place)
            both.rows[row][place] = dot(next.rows[row], column(*this, place));
        both.bias[row] = dot(next.rows[row], bias) + next.bias[row];
    }
    return both;
}

std::optional<AdjustmentMatrix> AdjustmentMatrix::inverted() const {
    // The columns of the inverse, but for the factor.
    const Row columns[] = {cross(rows[1], rows[2]), cross(rows[2], rows[0]), cross(rows[0], rows[1])};
    const double determinant = dot(rows[0], columns[0]);
    // Close to 0, different colours fall onto the same one, and dividing would blow up the
    // numbers.
    if (std::abs(determinant) <= 1e-9) return std::nullopt;

    AdjustmentMatrix inverse;
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t place = 0; place < 3; ++place)
            inverse.rows[row][place] = columns[place][row] / determinant;
        // Undoes the bias after the rows: 2x + 0.1 becomes 0.5x - 0.05.
        inverse.bias[row] = -dot(inverse.rows[row], bias);
    }
    return inverse;
}

AdjustmentMatrices::AdjustmentMatrices(const AdjustmentValues::Values& values) {
    const auto has = [&](AdjustmentKind kind) { return values.contains(kind); };
    // A kind that is absent counts as 0, so tint alone leaves red and blue as they are.
    const auto part = [&](AdjustmentKind kind) { return has(kind) ? values.at(kind) / 100 : 0; };
    const auto add = [](AdjustmentMatrix& to, const AdjustmentMatrix& next) { to = to.concatenating(next); };
    using enum AdjustmentKind;

    // In stops: 100 gives 2^1.5, about 2.8 times the light, and -100 about 0.35 times.
    if (has(exposure)) add(light, AdjustmentMatrix::linear(std::exp2(1.5 * part(exposure)), 0));
    if (has(warmth) || has(tint)) {
        const double warm = 0.2 * part(warmth);
        add(light, gains(1 + warm, 1 - 0.2 * part(tint), 1 - warm));
    }
    if (has(blackPoint)) {
        const double black = 0.25 * part(blackPoint);
        // Moves `black` to 0 and keeps 1 in place. At 100 that is 1.333x - 0.333, which takes 0.25
        // to 0; at -100 it is 0.8x + 0.2, which lifts the blacks.
        add(tones, AdjustmentMatrix::linear(1 / (1 - black), -black / (1 - black)));
    }
    if (has(brightness)) add(tones, AdjustmentMatrix::linear(1, 0.25 * part(brightness)));
    if (has(contrast)) {
        const double gain = 1 + 0.35 * part(contrast);
        // The bias keeps 0.5 where it is: at 100, 1.35 × 0.5 - 0.175 = 0.5.
        add(tones, AdjustmentMatrix::linear(gain, (1 - gain) * 0.5));
    }
    if (has(saturation)) color = saturated(1 + 0.8 * part(saturation));
}
