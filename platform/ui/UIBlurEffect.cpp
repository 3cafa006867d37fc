/*
 * Looks up the blur radius and the covering colour by the style field alone, with styles that have
 * no radius of their own sharing the widest.
 */
#include "platform/ui/UIBlurEffect.h"

namespace {

// Takes red, green and blue from the top byte down: 0x1C1A17 gives 28, 26 and 23, each divided by
// 255. Red is not masked, so rgb must stay within 24 bits or red exceeds 1.
UIColor color(unsigned rgb, double alpha) {
    return {(rgb >> 16) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0, alpha};
}

} // namespace

double UIBlurEffect::radius() const {
    switch (style) {
    case Style::systemUltraThinMaterialLight:
    case Style::systemUltraThinMaterialDark:
    case Style::dark:
        return 20;
    case Style::systemThinMaterialDark:
        return 14;
    default:
        return 24;
    }
}

UIColor UIBlurEffect::tint() const {
    switch (style) {
    case Style::systemUltraThinMaterialLight:
        return UIColor::gray(1, 0.3);
    case Style::systemThickMaterialLight:
        return UIColor::gray(1, 0.8);
    case Style::systemUltraThinMaterialDark:
    case Style::dark:
        return color(0x1C1A17, 0.56);
    case Style::systemThinMaterialDark:
        return color(0x34302B, 0.74);
    case Style::systemMaterialDark:
        return color(0x221F1C, 0.82);
    case Style::systemThickMaterialDark:
        return color(0x2B2926, 0.94);
    case Style::systemChromeMaterialDark:
        return color(0x221F1C, 0.92);
    case Style::prominent:
        return color(0x3E3933, 0.82);
    }
    // Reached only by a number outside the enumerators, since the switch names all nine.
    return {};
}
