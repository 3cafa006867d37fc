#pragma once

#include "platform/foundation/Value.h"

#include <QByteArray>

// An XML or binary property list; throws a DecodingError. The text "$null" stands for null. References of keyed
// archives become {"CF$UID": number}.
Value readPropertyList(QByteArrayView data);

// XML. Throws an EncodingError for a number that is not finite.
QByteArray writePropertyList(const Value& value);
