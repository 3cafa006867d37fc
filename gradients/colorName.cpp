/*
 * Puts a colour into words: a plain one by its lightness, strength and hue, a gradient by the
 * names of its first and last colour. The tests in `plainName` depend on their order, since a hue
 * says little about what is nearly white, black or grey. Dark and light are localized formats that
 * take the base name.
 */
#include "gradients/colorName.h"

#include "gradients/Gradient.h"
#include "gradients/GradientPresets.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/ToQt.h"

#include <QColor>

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Up to this hue, in degrees.
struct Hue {
    int end;
    const char* name;
};
// The ends must rise, because the search takes the first that is greater than the hue. The last
// one, 360, makes sure that it finds something.
constexpr Hue hues[]{{12, "red"},   {42, "orange"},  {68, "yellow"}, {165, "green"}, {195, "turquoise"},
                     {255, "blue"}, {288, "purple"}, {340, "pink"},  {360, "red"}};

QString plainName(const QColor& color) {
    const auto word = [](const QString& name) { return localized("colorName." + name); };
    const double light = color.lightnessF();
    // Of the colours that a screen can show at that lightness.
    const double strength = color.hslSaturationF() * (1 - std::abs(2 * light - 1));
    if (light > 0.97) return word(u"white"_s);
    if (light < 0.05) return word(u"black"_s);
    const auto shaded = [&](const QString& name, double dark, double bright) {
        const QString base = word(name);
        return light < dark     ? format(word(u"dark"_s), {base})
               : light > bright ? format(word(u"light"_s), {base})
                                : base;
    };
    // A saturation of 0.3 at a lightness of 0.9 has a strength of only 0.3 * 0.2 = 0.06, so it is
    // called light grey.
    if (strength < 0.08) return shaded(u"gray"_s, 0.3, 0.7);
    // Qt gives -1 for a colour without a hue.
    const int hue = std::max(color.hslHue(), 0);
    const auto found = std::ranges::find_if(hues, [hue](const Hue& each) { return hue < each.end; });
    // Reaches from orange into yellow: a hue of 30 is brown at a lightness of 0.3 and orange at
    // 0.5.
    const bool isBrown = hue >= 12 && hue < 48 && light < 0.42;
    return isBrown ? word(u"brown"_s) : shaded(QString::fromLatin1(found->name), 0.3, 0.72);
}

} // namespace

QString colorName(const Gradient& color) {
    if (color.type == GradientType::color) return plainName(toQt(color.color));
    const auto& colors = gradientPreset(color.type).colors;
    if (colors.empty()) return localized("colorName.gradient");
    return format(localized("colorName.from_to"),
                  {plainName(QColor::fromRgb(colors.front())), plainName(QColor::fromRgb(colors.back()))});
}
