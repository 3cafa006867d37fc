/*
 * Holds a piece of a picture as four planes of floats and moves it in and out of packed bytes.
 * Bytes are read into a form, the planes are converted between forms as needed, and the painted
 * form is written back. Two flags steer this: opaque pixels let alpha be skipped, provided that
 * its plane is already filled with 1, and data passes by the curves.
 */
#include "platform/filters/Pixels.h"

#include "platform/filters/EachPixel.h"

#include <array>
#include <cstring>

namespace filters {

namespace {

[[gnu::target_clones("avx2", "default")]]
void spread(const std::uint32_t* pixels, int count, std::uint32_t opaque, float* red, float* green, float* blue,
            float* alpha) {
    const auto value = [](std::uint32_t byte)
                           __attribute__((always_inline)) { return float(int(byte & 255)) * (1 / 255.0f); };
    for (int i = 0; i < count; ++i) {
        // Whatever the top byte holds in a bitmap without alpha, the mask makes it 255.
        const std::uint32_t pixel = pixels[i] | opaque;
        red[i] = value(pixel >> 16);
        green[i] = value(pixel >> 8);
        blue[i] = value(pixel);
        alpha[i] = value(pixel >> 24);
    }
}

[[gnu::target_clones("avx2", "default")]]
void gather(std::uint32_t* pixels, int count, const float* red, const float* green, const float* blue,
            const float* alpha) {
    const auto byte = [](float value) __attribute__((always_inline)) { return std::uint32_t(int(value * 255 + 0.5f)); };
    for (int i = 0; i < count; ++i) {
        // A colour above its alpha would overflow in whoever paints with it next.
        const float full = held(alpha[i], 0, 1);
        // Values are held before the cast, since one outside 0…1 would spill into the neighbouring
        // bytes. Red 0.9 at alpha 0.5 is written as 128.
        pixels[i] = byte(full) << 24 | byte(held(red[i], 0, full)) << 16 | byte(held(green[i], 0, full)) << 8 |
                    byte(held(blue[i], 0, full));
    }
}

// For the light of bytes, a table is several times as quick as the curve.
std::array<float, 256> tableOfLight() {
    std::array<float, 256> table{};
    for (int byte = 0; byte < 256; ++byte)
        table[std::size_t(byte)] = decoded(float(byte) * (1 / 255.0f));
    return table;
}

// Sets alpha to 1 whatever the top byte says, so it suits opaque bitmaps alone: multiplied colours
// would have to be divided before the curve.
void spreadLight(const std::uint32_t* pixels, int count, float* red, float* green, float* blue, float* alpha) {
    // Built on the first call; the language makes other threads wait until it is done.
    static const std::array<float, 256> table = tableOfLight();
    const float* const lightOf = table.data();
    for (int i = 0; i < count; ++i) {
        const std::uint32_t pixel = pixels[i];
        red[i] = lightOf[pixel >> 16 & 255];
        green[i] = lightOf[pixel >> 8 & 255];
        blue[i] = lightOf[pixel & 255];
    }
    std::fill_n(alpha, count, 1.0f);
}

} // namespace

// An empty area gets no values, even if its sides are negative. The count is declared before the
// block, so it is ready when the block's size is needed.
Pixels::Pixels(const Area& area, Form form)
    : area_(area)
    , form_(form)
    , count_(area.isEmpty() ? 0 : std::size_t(area.width()) * std::size_t(area.height()))
    , values(newBlock(count_ * 4)) {}

Pixels Pixels::clear(const Area& area, Form form) {
    Pixels result(area, form);
    std::memset(result.values.get(), 0, result.count_ * 4 * sizeof(float));
    return result;
}

Pixels Pixels::like(const Pixels& other, const Area& area) {
    Pixels result(area, other.form_);
    result.isOpaque = other.isOpaque;
    result.isData = other.isData;
    // Copies of opaque pixels leave alpha out, so it has to be there beforehand.
    if (other.isOpaque) std::fill_n(result.plane(3), result.count_, 1.0f);
    return result;
}

void Pixels::convert(Form wanted) {
    if (form_ == wanted) return;
    // The curves hold for straight colours, hence the order divide, bend, multiply. From painted
    // to light, red 0.25 at alpha 0.5 becomes 0.5, is decoded and then halved.
    const bool bends = !isData && isLight(form_) != isLight(wanted);
    if (!isOpaque && !isStraight(form_) && (bends || isStraight(wanted))) {
        eachPixel(*this, [](Color c) {
            // Without alpha there is no colour to win back, and 0 avoids the division by zero.
            const float factor = c.alpha > 0 ? 1 / c.alpha : 0;
            return Color{c.red * factor, c.green * factor, c.blue * factor, c.alpha};
        });
    }
    if (bends && isLight(wanted))
        eachPixel(*this, [](Color c) { return Color{decoded(c.red), decoded(c.green), decoded(c.blue), c.alpha}; });
    if (bends && !isLight(wanted))
        eachPixel(*this, [](Color c) { return Color{encoded(c.red), encoded(c.green), encoded(c.blue), c.alpha}; });
    if (!isOpaque && !isStraight(wanted) && (bends || isStraight(form_)))
        eachPixel(*this, [](Color c) { return Color{c.red * c.alpha, c.green * c.alpha, c.blue * c.alpha, c.alpha}; });
    form_ = wanted;
}

void Pixels::copy(const Pixels& other, int channels) {
    // Forms are neither compared nor converted here. Each side has its own corner and row length,
    // hence the two offsets.
    const Area shared = area_.intersection(other.area_);
    const auto length = std::size_t(shared.width()) * sizeof(float);
    for (int channel = 0; channel < channels; ++channel) {
        for (int y = shared.top; y < shared.bottom; ++y)
            std::memcpy(row(channel, y) + (shared.left - area_.left),
                        other.row(channel, y) + (shared.left - other.area_.left), length);
    }
}

Pixels Pixels::part(const Area& area) const {
    // Where the area reaches beyond these pixels, the colours of the result stay unset.
    Pixels result = like(*this, area);
    result.copy(*this, channels());
    return result;
}

void Pixels::readBytes(const std::uint32_t* pixels, std::ptrdiff_t rowStep, bool hasAlpha) {
    isOpaque = !hasAlpha;
    for (int y = area_.top; y < area_.bottom; ++y, pixels += rowStep) {
        if (form_ == Form::light)
            spreadLight(pixels, area_.width(), row(0, y), row(1, y), row(2, y), row(3, y));
        else
            spread(pixels, area_.width(), hasAlpha ? 0 : 0xff000000, row(0, y), row(1, y), row(2, y), row(3, y));
    }
}

void Pixels::readGray(const std::uint8_t* bytes, std::ptrdiff_t rowStep) {
    isOpaque = isData = true;
    for (int y = area_.top; y < area_.bottom; ++y, bytes += rowStep) {
        float* gray = row(0, y);
        for (int x = 0; x < area_.width(); ++x)
            gray[x] = float(bytes[x]) * (1 / 255.0f);
    }
    // The first plane must be complete by now, as the other two colours are copied from it in one
    // go.
    std::memcpy(plane(1), plane(0), count_ * sizeof(float));
    std::memcpy(plane(2), plane(0), count_ * sizeof(float));
    std::fill_n(plane(3), count_, 1.0f);
}

void Pixels::writeBytes(std::uint32_t* pixels, std::ptrdiff_t rowStep) const {
    for (int y = area_.top; y < area_.bottom; ++y, pixels += rowStep)
        gather(pixels, area_.width(), row(0, y), row(1, y), row(2, y), row(3, y));
}

} // namespace filters
