#include "PellamFoundation/HexColors.h"

UIColor rgb(std::uint32_t number) {
    return rgba(number << 8 | 0xFF);
}

UIColor rgba(std::uint32_t number) {
    const auto component = [&](int shift) { return (number >> shift & 255) / 255.0; };
    return {component(24), component(16), component(8), component(0)};
}
