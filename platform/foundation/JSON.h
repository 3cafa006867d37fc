#pragma once

#include "platform/foundation/Value.h"

#include <QByteArray>

enum class JSONStyle { compact, pretty, prettySorted };

// Any JSON text, also a lone number or flag. Throws a DecodingError that tells the place of the first fault. Of
// repeated keys the last one counts.
Value readJSON(QByteArrayView text);

// Throws an EncodingError for a number that is not finite and for anything that JSON has no form for.
QByteArray writeJSON(const Value& value, JSONStyle style = JSONStyle::compact);
