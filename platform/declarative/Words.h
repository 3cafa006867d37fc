#pragma once

#include "platform/foundation/Localized.h"

// What stands on a control. A literal is a key, shown in the person's language; a QString is shown as it is. None, {},
// leaves the control alone.
struct Words {
    Words() = default;
    Words(const char* key)
        : text(localized(QString::fromUtf8(key))) {}
    Words(const QString& text)
        : text(text) {}

    QString text;
};
