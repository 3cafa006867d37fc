#pragma once

#include "platform/foundation/Value.h"

#include <QByteArray>

// The binary form of PropertyList.h, which is the place to call.
bool isBinaryPropertyList(QByteArrayView data);
Value readBinaryPropertyList(QByteArrayView data);
QByteArray writeBinaryPropertyList(const Value& value);

// Both forms tell null by this text.
inline constexpr char nullText[] = "$null";
Value textOrNull(const QString& text);
