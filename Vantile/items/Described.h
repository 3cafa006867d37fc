#pragma once

#include "gradients/Gradient.h"
#include "platform/foundation/Coder.h"

// Values for logs: as they are stored, separated by spaces.

inline QString described(const Gradient& gradient) {
    const UIColor& color = gradient.color;
    return QStringLiteral("%1(%2, %3, %4, %5)")
        .arg(int(gradient.type))
        .arg(color.red())
        .arg(color.green())
        .arg(color.blue())
        .arg(color.alpha());
}

template <class T>
QString described(const T& value) {
    return QString::fromUtf8(encodeJSON(value));
}

template <class T>
QString described(const Published<T>& value) {
    return described(value.get());
}

template <class... T>
QString described(const QString& name, const T&... values) {
    return name + QStringLiteral(": (") + QStringList{described(values)...}.join(QLatin1Char(' ')) + QLatin1Char(')');
}
