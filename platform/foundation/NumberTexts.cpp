#include "platform/foundation/NumberTexts.h"

#include "platform/foundation/Format.h"
#include "platform/foundation/Icu.h"

#include <unicode/numberformatter.h>

#include <charconv>

using namespace Qt::StringLiterals;

using namespace icu::number;

namespace {

QString text(const LocalizedNumberFormatter& formatter, double number) {
    UErrorCode error = U_ZERO_ERROR;
    return fromICU(formatter.formatDouble(number, error).toString(error));
}

struct Formatters {
    // A rounded -0.4 is "0".
    explicit Formatters(const icu::Locale& locale)
        : plain(NumberFormatter::withLocale(locale).sign(UNUM_SIGN_NEGATIVE)) {}

    const LocalizedNumberFormatter plain;
    const LocalizedNumberFormatter whole = plain.precision(Precision::integer()).grouping(UNUM_GROUPING_OFF);
    const LocalizedNumberFormatter percent =
        plain.unit(icu::NoUnit::percent()).scale(Scale::powerOfTen(2)).precision(Precision::integer());
    const LocalizedNumberFormatter compact = plain.notation(Notation::compactShort()).precision(Precision::integer());
};

const Formatters& formatters() {
    static PerLocale<Formatters> all;
    return all[Locale::current()];
}

} // namespace

QString fixed(double number, int decimals, Sign sign) {
    char digits[400];
    const auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, decimals).ptr;
    const QString text = QString::fromLatin1(digits, end - digits);
    return sign == Sign::Always && !std::signbit(number) ? u'+' + text : text;
}

QString shortest(double number) {
    char digits[400];
    const auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::fixed).ptr;
    const QString text = QString::fromLatin1(digits, end - digits);
    return std::isfinite(number) && !text.contains(u'.') ? text + QLatin1String(".0") : text;
}

std::optional<double> numberFromText(QStringView text) {
    const QByteArray digits = text.toLatin1();
    double number = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), number);
    if (error != std::errc() || end != digits.end() || !std::isfinite(number)) return std::nullopt;
    return number;
}

QString wholeNumberText(double number) {
    return text(formatters().whole, number);
}

QString decimalText(double number, int decimals) {
    return text(formatters().plain.precision(Precision::fixedFraction(decimals)), number);
}

QString percentText(double fraction) {
    return text(formatters().percent, fraction);
}

QString compactText(double number, Sign sign) {
    const auto& compact = formatters().compact;
    return sign == Sign::Always ? text(compact.sign(UNUM_SIGN_ALWAYS), number) : text(compact, number);
}

QString secondsText(double seconds, int decimals) {
    return text(formatters()
                    .plain.unit(icu::MeasureUnit::getSecond())
                    .unitWidth(UNUM_UNIT_WIDTH_NARROW)
                    .precision(Precision::fixedFraction(decimals)),
                seconds);
}

QString durationText(double seconds) {
    const auto whole = std::isfinite(seconds) ? static_cast<std::int64_t>(std::max(seconds, 0.0)) : 0;
    return format(u"%02d:%02d"_s, {whole / 60, whole % 60});
}

QString fileSizeText(std::int64_t bytes) {
    struct Unit {
        icu::MeasureUnit unit;
        UNumberUnitWidth width;
        int decimals;
    };
    static const Unit units[] = {{icu::MeasureUnit::getByte(), UNUM_UNIT_WIDTH_FULL_NAME, 0},
                                 {icu::MeasureUnit::getKilobyte(), UNUM_UNIT_WIDTH_SHORT, 0},
                                 {icu::MeasureUnit::getMegabyte(), UNUM_UNIT_WIDTH_SHORT, 1},
                                 {icu::MeasureUnit::getGigabyte(), UNUM_UNIT_WIDTH_SHORT, 2}};
    double size = static_cast<double>(bytes);
    const Unit* unit = units;
    // 999.9 kB would be written as 1,000 kB: that is a megabyte.
    while (unit + 1 != std::end(units) && std::abs(size) >= 999.5) {
        size /= 1000;
        ++unit;
    }
    return text(
        formatters().plain.unit(unit->unit).unitWidth(unit->width).precision(Precision::maxFraction(unit->decimals)),
        size);
}
