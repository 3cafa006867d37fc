#pragma once

#include <QString>

// A file or folder of the source tree in whose build folder the test program lies.
QString inSourceTree(const QString& path);
