#include "PellamFoundation/HexColors.h"

UIColor rgb(std::uint32_t number) {
    return rgba(number << 8 | 0xFF);
}

UIColor rgba(std::uint32_t number) {
    const auto component = [&](int shift) { return (number >> shift & 255) / 255.0; };
    return {component(24), component(16), component(8), component(0)};
}

bool isDark(const UIColor& color) {
    // Whoever names a grey by its value means the middle; other colours count as bright only when they are light.
    if (color.numberOfComponents() == 2) return color.red() <= 0.5;
    return (color.red() * 299 + color.green() * 587 + color.blue() * 114) * 255 / 1000 < 192;
}
