/*
 * Provides the lists of colours to choose from: plain ones, ready-made gradients, both together,
 * and greys for outlines. Each list is built at its first use and then kept until the program
 * ends, so the references handed out stay valid. The order within the tables is the order of the
 * lists.
 */
#include "gradients/Palettes.h"

#include "PellamFoundation/HexColors.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <span>

namespace {

constexpr std::uint32_t plain[] = {
    0x000000, 0xFFFFFF, 0xF60000, 0xFF8C00, 0xFFEE00, 0x4DE94C, 0x3783FF, 0x4815AA, 0xEE82EE, 0x005780, 0xF5DF4D,
    0x378661, 0xCA4286, 0xFFBBB9, 0xA3623B, 0xA73730, 0x302C4D, 0x667E91, 0x714A41, 0xEEE0DC, 0x939597, 0xD2C29D,
    0x6A6A45, 0xFDAC53, 0x9BB7D4, 0xB55A30, 0xDCC845, 0x0072B5, 0xA0DAA9, 0xE9897E, 0x00A170, 0x926AA6, 0xD2386C,
    0x363945, 0xA19B91, 0xEFE1CE, 0xE0B589, 0x9A8B4F, 0xFF6F61, 0x5F4B8B, 0x88B04B, 0xF7CAC9, 0x92A8D1, 0xE0A899,
    0x264653, 0x2A9D8F, 0xE9C46A, 0xF4A261, 0xE76F51, 0x6B705C, 0xCB997E, 0xDDBEA9, 0xFFE8D6, 0xB5838D, 0x6D6875,
    0x4A4E69, 0x22223B, 0x9A8C98, 0xC9ADA7, 0xFFE156, 0x43AA8B, 0x577590, 0xB2F7EF, 0xFFB5A7, 0xA3C4BC, 0x6A994E,
    0x386641, 0xBC4749, 0xF9E3E2, 0xE9E3FF, 0xD6EAF8, 0xE3F2E1, 0xFFF6DA, 0xFDE2E4, 0xE2ECE9, 0xE8E3D9, 0xF6E6F0,
    0xE5D9F2, 0xFFF1E6, 0xE9F5F2, 0xF5EAEA, 0xF9F1F0, 0xE3F0F8, 0xF2EFEA, 0xC7B198, 0x507D76, 0x6E3B3B, 0xE6C27A,
    0xC8A2C8, 0x9BBF84, 0xE46A5D, 0xD94F4F, 0xF7CBAA, 0xDDE9E3, 0xE7DFF1, 0xEAF1F8, 0xF3E8E5, 0xB9C7A6, 0xDDB67D,
    0xC57A5A, 0x918C6F, 0x8BAAAD, 0xCFC5B5, 0xA68A7B, 0xD9B8C4, 0xECE3D5, 0xBDC8CE, 0xC3C1A5, 0xD4C1EC, 0xBFD8B8,
    0xFBE5C8, 0xE2B4A7, 0xBCAAA4, 0xA3B9C9};

constexpr std::uint32_t greys[] = {0x000000, 0xFFFFFF, 0xEEEEEE, 0xD0D0D0, 0x989898, 0x747474, 0x4D4D4D,
                                   0x343434, 0x282828, 0x2A2A2A, 0x1B1B1B, 0x101010, 0x060606};

std::vector<Gradient> colors(std::span<const std::uint32_t> numbers) {
    std::vector<Gradient> result;
    for (const std::uint32_t number : numbers)
        result.emplace_back(rgb(number));
    return result;
}

// Some are too much like others.
constexpr std::array leftOut{70, 104, 110, 129, 134, int(GradientType::color), int(GradientType::breezy)};

// Goes through all types in the order of the enumeration, drops those left out and moves one. The
// type for plain colours is dropped too, because with the clear colour below it would be an empty
// entry.
std::vector<Gradient> presets() {
    std::vector<int> numbers;
    for (const GradientType type : allCases(GradientType())) {
        if (std::ranges::find(leftOut, int(type)) == leftOut.end()) numbers.push_back(int(type));
    }
    // Mana Green stands between purple and blue.
    const auto moved = std::ranges::find(numbers, 182);
    // Takes 182 out and puts it right behind 186; those in between move up by one: 182, 183, 186
    // becomes 183, 186, 182. Both must be in the list, in this order, so neither may be added to
    // those left out.
    std::rotate(moved, moved + 1, std::ranges::find(numbers, 186) + 1);

    std::vector<Gradient> result;
    // The colour is not shown for these types, but it counts when gradients are compared. Whoever
    // looks up a preset in this list needs the clear colour as well.
    for (const int number : numbers)
        result.emplace_back(GradientType(number), UIColor::clear());
    return result;
}

} // namespace

const std::vector<Gradient>& plainColors() {
    static const auto list = colors(plain);
    return list;
}

const std::vector<Gradient>& gradientColors() {
    static const auto list = presets();
    return list;
}

const std::vector<Gradient>& allColors() {
    // A lambda, so that the list can be put together in steps and still be constant. The plain
    // colours come first, and the gradients start at the index plainColors().size().
    static const auto list = [] {
        std::vector<Gradient> all = plainColors();
        std::ranges::copy(gradientColors(), std::back_inserter(all));
        return all;
    }();
    return list;
}

const std::vector<Gradient>& outlineColors() {
    static const auto list = colors(greys);
    return list;
}
