#include "platform/foundation/Format.h"

#include "platform/foundation/Icu.h"
#include "platform/foundation/NumberTexts.h"

#include <QRegularExpression>

#include <unicode/dcfmtsym.h>

#include <charconv>

namespace {

struct Placeholder {
    qsizetype begin;
    qsizetype end;
    std::size_t argumentIndex;
    QString flags;
    QString width;
    QString precision;
    char16_t conversion;
};

// Keeps a broken translation from filling the memory.
constexpr int widest = 200;

std::vector<Placeholder> placeholdersIn(const QString& text) {
    static const QRegularExpression pattern(QStringLiteral(
        R"(%(?:([1-9]\d*)\$)?([-+# 0]*)(\d+|\*)?(?:\.(\d+|\*))?(?:hh|h|ll|l|q|z|t|j|L)?([@dDuUxXoOfFeEgGcCsSpaA%]))"));
    std::vector<Placeholder> placeholders;
    std::size_t running = 0;
    for (auto matches = pattern.globalMatch(text); matches.hasNext();) {
        const auto match = matches.next();
        const char16_t conversion = match.capturedView(5).front().unicode();
        std::size_t index = 0;
        if (conversion != u'%') {
            const auto position = match.capturedView(1).toULongLong();
            index = position ? position - 1 : running++;
        }
        placeholders.push_back({match.capturedStart(), match.capturedEnd(), index, match.captured(2), match.captured(3),
                                match.captured(4), conversion});
    }
    return placeholders;
}

bool contains(QLatin1String conversions, char16_t conversion) {
    return conversions.contains(QChar(conversion));
}

bool conversionAccepts(char16_t conversion, const FormatArgument& argument) {
    if (conversion == u'p') return true;
    if (std::holds_alternative<QString>(argument)) return conversion == u'@';
    if (std::holds_alternative<double>(argument)) return contains(QLatin1String("fFeEgGaA"), conversion);
    return contains(QLatin1String("dDiuUxXoc"), conversion);
}

bool fits(const Placeholder& placeholder, const std::vector<FormatArgument>& arguments) {
    if (placeholder.conversion == u'%') return true;
    // A size that is itself an argument would shift all others.
    if (placeholder.width == u'*' || placeholder.precision == u'*') return false;
    return placeholder.argumentIndex < arguments.size() &&
           conversionAccepts(placeholder.conversion, arguments[placeholder.argumentIndex]);
}

QString plainText(const FormatArgument& argument) {
    if (const auto* text = std::get_if<QString>(&argument)) return *text;
    if (const auto* number = std::get_if<double>(&argument)) return shortest(*number);
    if (const auto* flag = std::get_if<bool>(&argument))
        return *flag ? QStringLiteral("true") : QStringLiteral("false");
    if (const auto* number = std::get_if<std::uint64_t>(&argument)) return QString::number(*number);
    return QString::number(std::get<std::int64_t>(argument));
}

std::uint64_t bitsOf(const FormatArgument& argument) {
    if (const auto* flag = std::get_if<bool>(&argument)) return *flag;
    if (const auto* number = std::get_if<std::uint64_t>(&argument)) return *number;
    return static_cast<std::uint64_t>(std::get<std::int64_t>(argument));
}

// The sign and digits of a number, as yet without padding.
struct Number {
    QString sign;
    QString digits;
};

Number wholeNumber(const Placeholder& placeholder, const FormatArgument& argument) {
    std::uint64_t bits = bitsOf(argument);
    Number number;
    int base = 10;
    if (contains(QLatin1String("dDi"), placeholder.conversion)) {
        const bool isNegative = !std::holds_alternative<std::uint64_t>(argument) && static_cast<std::int64_t>(bits) < 0;
        if (isNegative) {
            number.sign = u'-';
            bits = 0 - bits;
        }
    } else if (placeholder.conversion == u'o') {
        base = 8;
    } else if (contains(QLatin1String("xX"), placeholder.conversion)) {
        base = 16;
        if (placeholder.flags.contains(u'#') && bits) number.sign = QStringLiteral("0x");
    }
    number.digits = QString::number(bits, base);
    if (!placeholder.precision.isEmpty()) {
        number.digits = number.digits.rightJustified(std::min(placeholder.precision.toInt(), widest), u'0');
    }
    return number;
}

Number fraction(const Placeholder& placeholder, double value) {
    char digits[400 + widest];
    const double size = std::abs(value);
    const bool hasPrecision = !placeholder.precision.isEmpty();
    const int precision = hasPrecision ? std::min(placeholder.precision.toInt(), widest) : 6;
    Number number{std::signbit(value) ? QStringLiteral("-") : QString(), {}};
    std::to_chars_result written;
    switch (placeholder.conversion | 0x20) {
    case u'a':
        number.sign += QLatin1String("0x");
        written = hasPrecision ? std::to_chars(digits, std::end(digits), size, std::chars_format::hex, precision)
                               : std::to_chars(digits, std::end(digits), size, std::chars_format::hex);
        break;
    case u'e':
        written = std::to_chars(digits, std::end(digits), size, std::chars_format::scientific, precision);
        break;
    case u'g':
        written = std::to_chars(digits, std::end(digits), size, std::chars_format::general, precision);
        break;
    default:
        written = std::to_chars(digits, std::end(digits), size, std::chars_format::fixed, precision);
    }
    number.digits = QString::fromLatin1(digits, written.ptr - digits);
    return number;
}

class Digits {
public:
    explicit Digits(const icu::Locale& locale) {
        UErrorCode error = U_ZERO_ERROR;
        const icu::DecimalFormatSymbols symbols(locale, error);
        const auto mark = symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol);
        const auto zeroSign = symbols.getConstSymbol(icu::DecimalFormatSymbols::kZeroDigitSymbol);
        if (mark.length() == 1) decimalMark = mark[0];
        if (zeroSign.length() == 1) zero = zeroSign[0];
    }

    void localize(QString& number) const {
        for (QChar& each : number) {
            if (each == u'.')
                each = QChar(decimalMark);
            else if (each >= u'0' && each <= u'9')
                each = QChar(each.unicode() - u'0' + zero);
        }
    }

private:
    char16_t decimalMark = u'.';
    char16_t zero = u'0';
};

QString formatted(const Placeholder& placeholder, const FormatArgument& argument, const Locale& locale) {
    const auto width = std::min(placeholder.width.toInt(), widest);
    const bool isLeftAligned = placeholder.flags.contains(u'-');
    const auto padded = [&](const QString& text) {
        return isLeftAligned ? text.leftJustified(width) : text.rightJustified(width);
    };
    if (contains(QLatin1String("@p"), placeholder.conversion)) return padded(plainText(argument));
    if (placeholder.conversion == u'c') {
        const char32_t character = static_cast<char32_t>(bitsOf(argument));
        return padded(QString::fromUcs4(&character, 1));
    }

    const auto* real = std::get_if<double>(&argument);
    Number number = real ? fraction(placeholder, *real) : wholeNumber(placeholder, argument);
    if (number.sign.isEmpty() && !contains(QLatin1String("uUxXo"), placeholder.conversion)) {
        if (placeholder.flags.contains(u'+'))
            number.sign = u'+';
        else if (placeholder.flags.contains(u' '))
            number.sign = u' ';
    }
    if (placeholder.flags.contains(u'0') && !isLeftAligned && (!real || std::isfinite(*real))) {
        number.digits = number.digits.rightJustified(width - number.sign.size(), u'0');
    }
    if (contains(QLatin1String("XEGA"), placeholder.conversion)) return padded((number.sign + number.digits).toUpper());
    if (!contains(QLatin1String("xa"), placeholder.conversion)) {
        static PerLocale<Digits> digits;
        digits[locale].localize(number.digits);
    }
    return padded(number.sign + number.digits);
}

} // namespace

QString format(const QString& text, const std::vector<FormatArgument>& arguments, const Locale& locale) {
    const auto placeholders = placeholdersIn(text);
    const bool allFit =
        std::ranges::all_of(placeholders, [&](const Placeholder& each) { return fits(each, arguments); });
    QString result;
    qsizetype cursor = 0;
    for (const Placeholder& placeholder : placeholders) {
        result += QStringView(text).sliced(cursor, placeholder.begin - cursor);
        cursor = placeholder.end;
        if (placeholder.conversion == u'%') {
            result += u'%';
        } else if (placeholder.argumentIndex >= arguments.size()) {
            result += QStringView(text).sliced(placeholder.begin, placeholder.end - placeholder.begin);
        } else {
            const FormatArgument& argument = arguments[placeholder.argumentIndex];
            result += allFit ? formatted(placeholder, argument, locale) : plainText(argument);
        }
    }
    result += QStringView(text).sliced(cursor);
    return result;
}
