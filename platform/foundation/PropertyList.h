#pragma once

#include "platform/foundation/Value.h"

#include <QByteArray>

enum class PropertyListForm { xml, binary };

// Reads either form; throws a DecodingError. The text "$null" stands for null. The references of keyed archives become
// {"CF$UID": number}, and are written back as such.
Value readPropertyList(QByteArrayView data);

// Throws an EncodingError for a number that is not finite. XML cuts dates to whole seconds, the binary form is exact.
QByteArray writePropertyList(const Value& value, PropertyListForm form = PropertyListForm::xml);
