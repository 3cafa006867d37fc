#pragma once

#include "platform/filters/Area.h"
#include "platform/filters/Block.h"

#include <cstddef>
#include <cstdint>

namespace filters {

// What the numbers of a picture mean.
enum class Form {
    painted,    // as bitmaps store them: gamma-coded, multiplied by alpha
    color,      // gamma-coded, straight
    light,      // linear, multiplied by alpha
    lightColor, // linear, straight
};

constexpr bool isStraight(Form form) {
    return form == Form::color || form == Form::lightColor;
}
constexpr bool isLight(Form form) {
    return form == Form::light || form == Form::lightColor;
}
constexpr Form multiplied(Form form) {
    return isLight(form) ? Form::light : Form::painted;
}

// A part of a picture while it is worked out: four planes without gaps, 1 is full strength. Values below 0 and above 1
// last until the picture is painted.
class Pixels {
public:
    // The planes hold anything at first.
    Pixels(const Area& area, Form form);
    static Pixels clear(const Area& area, Form form);
    // For what is made from the other pixels and means the same. If they are opaque, these are too.
    static Pixels like(const Pixels& other, const Area& area);

    const Area& area() const { return area_; }
    Form form() const { return form_; }
    std::size_t count() const { return count_; }

    float* plane(int channel) { return values.get() + std::size_t(channel) * count_; }
    const float* plane(int channel) const { return values.get() + std::size_t(channel) * count_; }
    float* row(int channel, int y) { return plane(channel) + offset(y); }
    const float* row(int channel, int y) const { return plane(channel) + offset(y); }

    void convert(Form wanted);
    // The same picture somewhere else.
    void move(int dx, int dy) { area_ = area_.movedBy(dx, dy); }

    // The part that both share, from pixels of the same form. Opaque ones may spare alpha where it is known.
    void copy(const Pixels& other, int channels = 4);
    Pixels part(const Area& area) const;

    // Opaque ones come as light, too, if that is the form.
    void readBytes(const std::uint32_t* pixels, std::ptrdiff_t rowStep, bool hasAlpha);
    void readGray(const std::uint8_t* bytes, std::ptrdiff_t rowStep);
    // As premultiplied 0xAARRGGBB. Needs the form `painted`.
    void writeBytes(std::uint32_t* pixels, std::ptrdiff_t rowStep) const;

    // Alpha is 1 throughout: straight and multiplied colours are the same.
    bool isOpaque = false;
    // How many channels of these pixels can differ.
    int channels() const { return isOpaque ? 3 : 4; }
    // Numbers such as those of a mask, which no curve may bend.
    bool isData = false;

private:
    std::size_t offset(int y) const { return std::size_t(y - area_.top) * std::size_t(area_.width()); }

    Area area_;
    Form form_;
    std::size_t count_;
    Block values;
};

} // namespace filters
