/*
 * Cuts a text at its square brackets and joins the parts again in two looks.
 */
#include "OrvaneKit/AttributedLabel.h"

#include "platform/foundation/Localized.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

void kit::AttributedLabel::setText(const QString& text) {
    // An empty text is no key, so it is not looked up.
    apply(text.isEmpty() ? text : localized(text));
}

void kit::AttributedLabel::apply(const QString& text) {
    setAttributedText(makeAttributedText(text));
}

NSAttributedString kit::AttributedLabel::makeAttributedText(const QString& text) const {
    static const QRegularExpression brackets(u"[\\[\\]]"_s);
    constexpr double fontSize = 17;
    const TextAttributes normal{.font = look.normalFont.value_or(UIFont::system(fontSize, UIFont::Weight::bold))};
    const TextAttributes bold{.font = look.boldFont.value_or(UIFont::system(fontSize)),
                              .foregroundColor = look.boldColor.value_or(UIColor::named(u"systemRed"_s))};
    NSAttributedString result;
    bool isInBrackets = false;
    // Both brackets cut alike, and each cut changes the look. "[a] b" gives "", "a" and " b": the
    // empty first part keeps the order, so that "a" stands out.
    for (const QString& part : text.split(brackets)) {
        result.append(NSAttributedString(part, isInBrackets ? bold : normal));
        isInBrackets = !isInBrackets;
    }
    return result;
}
