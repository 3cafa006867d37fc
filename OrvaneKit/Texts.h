#pragma once

#include "platform/graphics/NSAttributedString.h"

#include <optional>

using namespace Qt::StringLiterals;

class QUrl;
struct OperatingSystemVersion;

// Only the first letter changes: "éclair au café" becomes "Éclair au café".
QString uppercasedFirstLetter(const QString& text);
// As in a title, where letters that are two in one have a form of their own: "ǆ" becomes "ǅ".
QString capitalizedFirstLetter(const QString& text);
QString firstWord(const QString& text);
bool isBlank(const QString& text);
// Ё, Ъ, Ы and Э alone do not count.
bool containsCyrillic(const QString& text);

// Around the first of such markers. Empty if there is none.
QString substringAfter(const QString& text, const QString& marker);
QString substringBefore(const QString& text, const QString& marker);
std::optional<QString> substringBetween(const QString& text, const QString& from, const QString& to);

// All digits of the text in a row, whatever stands between them. As a number 0, if it has none or too many.
QString digits(const QString& text);
std::int64_t digitsValue(const QString& text);

// In whole points, for lines that break at the width.
double textHeight(const QString& text, double width, const UIFont& font);
// In one line.
CGSize textSize(const QString& text, const UIFont& font);
NSAttributedString strikethrough(const QString& text, NSUnderlineStyle style, const UIColor& color);

// "18.5.0"
QString versionString(const OperatingSystemVersion& version, const QString& separator = u"."_s);

// A film of `resources/films`. Without an extension it is "mp4".
std::optional<QUrl> bundleVideoURL(const QString& name);
// In the browser. What is no web address does nothing.
void openAsURL(const QString& address);
