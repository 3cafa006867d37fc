#include "platform/foundation/Placeholder.h"

#include "platform/foundation/Icu.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/foundation/Text.h"

#include <QRegularExpression>

#include <unicode/dcfmtsym.h>

#include <charconv>

using namespace Qt::StringLiterals;

namespace {

// Keeps a broken translation from filling the memory.
constexpr int widest = 200;

bool isOneOf(const char* conversions, char16_t conversion) {
    return QLatin1String(conversions).contains(QChar(conversion));
}

std::uint64_t bitsOf(const FormatArgument& argument) {
    if (const auto* flag = std::get_if<bool>(&argument)) return *flag;
    if (const auto* number = std::get_if<std::uint64_t>(&argument)) return *number;
    return static_cast<std::uint64_t>(std::get<std::int64_t>(argument));
}

QString wholeNumber(const FormatArgument& argument, char16_t conversion, int fewestDigits) {
    const auto* number = std::get_if<std::int64_t>(&argument);
    const bool isNegative = number && *number < 0 && isOneOf("dDi", conversion);
    const std::uint64_t size = isNegative ? 0 - bitsOf(argument) : bitsOf(argument);
    const int base = conversion == u'o' ? 8 : isOneOf("xX", conversion) ? 16 : 10;
    const QString digits = QString::number(size, base).rightJustified(fewestDigits, u'0');
    return isNegative ? u'-' + digits : digits;
}

QString fraction(double number, char16_t conversion, int precision) {
    char text[400 + widest];
    const auto style = isOneOf("eE", conversion)   ? std::chars_format::scientific
                       : isOneOf("gG", conversion) ? std::chars_format::general
                       : isOneOf("aA", conversion) ? std::chars_format::hex
                                                   : std::chars_format::fixed;
    const auto end = std::to_chars(text, std::end(text), number, style, precision).ptr;
    QString digits = QString::fromLatin1(text, end - text);
    if (style == std::chars_format::hex) digits.insert(digits.startsWith(u'-') ? 1 : 0, QLatin1String("0x"));
    return digits;
}

// The signs with which a locale writes numbers.
class Digits {
public:
    explicit Digits(const icu::Locale& locale) {
        UErrorCode error = U_ZERO_ERROR;
        const icu::DecimalFormatSymbols symbols(locale, error);
        const auto ownMark = symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol);
        const auto ownZero = symbols.getConstSymbol(icu::DecimalFormatSymbols::kZeroDigitSymbol);
        if (ownMark.length() == 1) mark = ownMark[0];
        if (ownZero.length() == 1) zero = ownZero[0];
    }

    void replaceIn(QString& number) const {
        for (QChar& each : number) {
            if (each == u'.') each = QChar(mark);
            if (each >= u'0' && each <= u'9') each = QChar(each.unicode() - u'0' + zero);
        }
    }

private:
    char16_t mark = u'.';
    char16_t zero = u'0';
};

} // namespace

std::vector<Placeholder> Placeholder::in(const QString& text) {
    static const QRegularExpression pattern = regularExpression(
        uR"(%(?:([1-9]\d*)\$)?([-+# 0]*)(\d+|\*)?(?:\.(\d+|\*))?(?:hh|h|ll|l|q|z|t|j|L)?([@dDuUxXoOfFeEgGcCsSpaA%]))"_s);
    std::vector<Placeholder> placeholders;
    std::size_t next = 0;
    for (const auto& match : pattern.globalMatch(text)) {
        Placeholder found;
        found.begin = match.capturedStart();
        found.end = match.capturedEnd();
        found.conversion = match.capturedView(5).front().unicode();
        found.flags = match.captured(2);
        found.width = std::min(match.capturedView(3).toInt(), widest);
        if (match.capturedLength(4) > 0) found.precision = std::min(match.capturedView(4).toInt(), widest);
        if (found.conversion != u'%') {
            const auto position = match.capturedView(1).toULongLong();
            found.argumentIndex = position ? position - 1 : next++;
            // A size that is itself an argument would shift all others: nothing fits such a placeholder.
            if (match.capturedView(3) == u'*' || match.capturedView(4) == u'*') found.conversion = u'*';
        }
        placeholders.push_back(found);
    }
    return placeholders;
}

bool Placeholder::accepts(const FormatArgument& argument) const {
    if (conversion == u'p') return true;
    if (std::holds_alternative<QString>(argument)) return conversion == u'@';
    return isOneOf(std::holds_alternative<double>(argument) ? "fFeEgGaA" : "dDiuUxXoc", conversion);
}

QString Placeholder::fill(const FormatArgument& argument, const Locale& locale) const {
    QString text;
    if (isOneOf("@p", conversion)) {
        text = plainText(argument);
    } else if (conversion == u'c') {
        const auto character = static_cast<char32_t>(bitsOf(argument));
        text = QString::fromUcs4(&character, 1);
    } else {
        const auto* real = std::get_if<double>(&argument);
        text = real ? fraction(*real, conversion, precision.value_or(6))
                    : wholeNumber(argument, conversion, precision.value_or(1));
        const bool hasSign = text.startsWith(u'-') || isOneOf("uUxXo", conversion);
        if (!hasSign && flags.contains(u'+'))
            text.prepend(u'+');
        else if (!hasSign && flags.contains(u' '))
            text.prepend(u' ');
        if (flags.contains(u'0') && !flags.contains(u'-')) {
            const bool startsWithDigit = text.front().isLetterOrNumber();
            text.insert(startsWithDigit ? 0 : 1, QString(std::max<qsizetype>(width - text.size(), 0), u'0'));
        }
        static PerLocale<Digits> digits;
        if (!isOneOf("xXaA", conversion)) digits[locale].replaceIn(text);
        if (isOneOf("XEGA", conversion)) text = text.toUpper();
    }
    return flags.contains(u'-') ? text.leftJustified(width) : text.rightJustified(width);
}

QString plainText(const FormatArgument& argument) {
    if (const auto* text = std::get_if<QString>(&argument)) return *text;
    if (const auto* number = std::get_if<double>(&argument)) return shortest(*number);
    if (const auto* number = std::get_if<std::int64_t>(&argument)) return QString::number(*number);
    if (const auto* number = std::get_if<std::uint64_t>(&argument)) return QString::number(*number);
    return std::get<bool>(argument) ? u"true"_s : u"false"_s;
}
