/*
 * Turns texts of hexadecimal digits into colours and back. The readers strip the # themselves,
 * judge the form by the number of characters left, and take the value from leadingHex; they differ
 * in what they accept and in what they give for a text that fits no form. The writers go through
 * byteOf for each component.
 */
#include "OrvaneKit/ColorTexts.h"

#include "PellamFoundation/HexColors.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr qsizetype shortDigits = 3, opaqueDigits = 6, allDigits = 8;

// The digits up to the first character that is none.
std::optional<std::uint32_t> leadingHex(QStringView text) {
    const auto isDigit = [](QChar letter) {
        return (letter >= u'0' && letter <= u'9') || (letter.toLower() >= u'a' && letter.toLower() <= u'f');
    };
    const auto end = std::find_if_not(text.begin(), text.end(), isDigit);
    if (end == text.begin()) return {};
    // Only hexadecimal digits are left here, so toUInt fails only by overflow and then gives 0.
    // "12xy" is read as 0x12.
    return text.first(end - text.begin()).toUInt(nullptr, 16);
}

int byteOf(double component) {
    // A byte that became a fraction comes back as the same one.
    constexpr double rounding = 1e-9;
    // The cast cuts off, so a product that lands just below 128 would become 127 without the
    // addition.
    return int(std::clamp(component, 0.0, 1.0) * 255 + rounding);
}

} // namespace

UIColor colorFromHex(const QString& text, double alpha) {
    const QString trimmed = text.trimmed();
    const QStringView digits = QStringView(trimmed).sliced(trimmed.startsWith(u'#') ? 1 : 0);
    if (digits.size() != opaqueDigits) return rgb(0xFF0000);
    return rgb(leadingHex(digits).value_or(0)).withAlphaComponent(alpha);
}

std::optional<UIColor> hexColor(const QString& text) {
    if (!text.startsWith(u'#')) return {};
    const QStringView digits = QStringView(text).sliced(1);
    const auto number = leadingHex(digits);
    if (!number || (digits.size() != opaqueDigits && digits.size() != allDigits)) return {};
    return digits.size() == opaqueDigits ? rgb(*number) : rgba(*number);
}

UIColor hexColorOrClear(const QString& text) {
    return hexColor(text).value_or(UIColor::clear());
}

UIColor argbColor(const QString& text) {
    const QString trimmed = text.trimmed();
    const QStringView digits = QStringView(trimmed).sliced(trimmed.startsWith(u'#') ? 1 : 0);
    const std::uint32_t number = leadingHex(digits).value_or(0);
    switch (digits.size()) {
    case shortDigits:
        // Doubles each digit, as 0xF * 0x11 is 0xFF: f80 becomes 0xFF0000 + 0x8800 + 0, which is
        // ff8800.
        return rgb((number >> 8 & 0xF) * 0x110000 + (number >> 4 & 0xF) * 0x1100 + (number & 0xF) * 0x11);
    case opaqueDigits:
        return rgb(number);
    case allDigits:
        // The alpha is in the top byte: 80ff8000 gives ff8000 with 128 / 255, about 0.5.
        return rgb(number & 0xFFFFFF).withAlphaComponent((number >> 24) / 255.0);
    default:
        return rgb(0);
    }
}

QString hexString(const UIColor& color) {
    return QString::asprintf("#%02x%02x%02x", byteOf(color.red()), byteOf(color.green()), byteOf(color.blue()));
}

QString hexStringWithAlpha(const UIColor& color) {
    if (color.isPattern()) return {};
    return hexString(color) + QString::asprintf("%02x", byteOf(color.alpha()));
}
