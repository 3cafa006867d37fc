/*
 * Small helpers that work on texts: they change first letters, cut at markers, gather digits,
 * measure and open addresses. They keep no changing state, and some build on others:
 * `substringBetween` on the two cuts, `digitsValue` on `digits`.
 */
#include "OrvaneKit/Texts.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/ProcessInfo.h"
#include "platform/foundation/Text.h"
#include "platform/graphics/TextLayout.h"

#include <QUrl>

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

// The rest is cut by the length of the old letter, since a capital can be longer: "ß" becomes
// "SS".
QString uppercasedFirstLetter(const QString& text) {
    const QStringList letters = characters(text);
    return letters.isEmpty() ? text : letters.first().toUpper() + text.sliced(letters.first().size());
}

// A letter beyond 16 bits takes two units. Both are joined before the change and both are skipped
// after it, or half a letter would stay behind.
QString capitalizedFirstLetter(const QString& text) {
    if (text.isEmpty()) return text;
    const bool isPair = text.size() > 1 && text[0].isHighSurrogate();
    const char32_t first = isPair ? QChar::surrogateToUcs4(text[0], text[1]) : text[0].unicode();
    const char32_t title = QChar::toTitleCase(first);
    return QString::fromUcs4(&title, 1) + text.sliced(isPair ? 2 : 1);
}

QString firstWord(const QString& text) {
    return text.section(u' ', 0, 0);
}

bool isBlank(const QString& text) {
    return text.trimmed().isEmpty();
}

bool containsCyrillic(const QString& text) {
    static const QString letters = u"абвгдежзийклмнопрстуфхцчшщьюя"_s;
    return std::any_of(text.begin(), text.end(), [](QChar letter) { return letters.contains(letter.toLower()); });
}

QString substringAfter(const QString& text, const QString& marker) {
    const auto place = text.indexOf(marker);
    return place < 0 ? QString() : text.sliced(place + marker.size());
}

// Without the marker `indexOf` gives -1, which `first` must not get; 0 makes the result empty.
QString substringBefore(const QString& text, const QString& marker) {
    return text.first(std::max<qsizetype>(text.indexOf(marker), 0));
}

// The end is sought only after the start: "x]y[z]" between "[" and "]" gives "z". None means that
// a marker is missing, an empty text that nothing stands between them.
std::optional<QString> substringBetween(const QString& text, const QString& from, const QString& to) {
    if (!text.contains(from)) return {};
    const QString rest = substringAfter(text, from);
    if (!rest.contains(to)) return {};
    return substringBefore(rest, to);
}

// "+1 (23) 4" gives "1234".
QString digits(const QString& text) {
    QString found;
    std::copy_if(text.begin(), text.end(), std::back_inserter(found), [](QChar letter) { return letter.isDigit(); });
    return found;
}

std::int64_t digitsValue(const QString& text) {
    return digits(text).toLongLong();
}

double textHeight(const QString& text, double width, const UIFont& font) {
    return std::ceil(TextLayout(NSAttributedString(text, {.font = font}), {.width = width}).usedRect().height());
}

CGSize textSize(const QString& text, const UIFont& font) {
    return TextLayout(NSAttributedString(text, {.font = font})).usedRect().size;
}

NSAttributedString strikethrough(const QString& text, NSUnderlineStyle style, const UIColor& color) {
    return NSAttributedString(text, {.strikethroughStyle = style, .strikethroughColor = color});
}

QString versionString(const OperatingSystemVersion& version, const QString& separator) {
    return QStringList{QString::number(version.major), QString::number(version.minor), QString::number(version.patch)}
        .join(separator);
}

std::optional<QUrl> bundleVideoURL(const QString& name) {
    // "intro.mov" is looked up as "intro" with "mov", and "intro" with "mp4".
    const QStringList parts = name.split(u'.', Qt::SkipEmptyParts);
    if (parts.isEmpty()) return {};
    return Bundle::main().url(parts.first(), parts.size() > 1 ? parts.last() : u"mp4"_s, u"films"_s);
}

void openAsURL(const QString& address) {
    openURL(QUrl(address));
}
