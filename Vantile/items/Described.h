/*
 * Turns values into text for log lines. `describedLine` describes each value by the overload that
 * fits its type and joins the results with blanks.
 */
#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "gradients/Gradient.h"
#include "platform/foundation/Coder.h"

using namespace Qt::StringLiterals;

// Values for logs: as they are stored, but for colours and effects.

inline QString described(const QString& text) {
    return text;
}

inline QString described(const Gradient& gradient) {
    const UIColor& color = gradient.color;
    // An opaque red of type 0 reads "0(1, 0, 0, 1)". Only `color` is shown.
    return u"%1(%2, %3, %4, %5)"_s.arg(int(gradient.type))
        .arg(color.red())
        .arg(color.green())
        .arg(color.blue())
        .arg(color.alpha());
}

template <class T>
QString described(const T& value) {
    // Effects give their translated tip and their strength, so their text depends on the language.
    if constexpr (std::derived_from<T, FilterBasicInfo>) {
        return value.tipText() + QLatin1Char(' ') + QString::number(value.value());
    } else {
        return QString::fromUtf8(encodeJSON(value));
    }
}

template <class T>
QString described(const Published<T>& value) {
    // Unwraps first, so that colours and effects inside get their own form.
    return described(value.get());
}

// "Name: (value value …)"
template <class... T>
QString describedLine(const char* name, const T&... values) {
    return QString::fromLatin1(name) + u": ("_s + QStringList{described(values)...}.join(QLatin1Char(' ')) +
           QLatin1Char(')');
}
