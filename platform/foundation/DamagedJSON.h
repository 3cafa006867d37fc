#pragma once

#include <QByteArrayView>

class Value;

// Of a JSON text that is damaged or cut off: all that stands before the first fault. See `readJSON` for sound ones.
Value readDamagedJSON(QByteArrayView text);
