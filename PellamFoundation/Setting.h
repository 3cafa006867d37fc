#pragma once

#include <QString>

// What whoever runs the program has set: the environment variable of that name, else the line NAME=value in the file
// `settings.conf` in the preferences folder, else empty. docs/settings.md lists the names. Addresses and keys come from
// here and are never written to a log.
QString setting(const char* name);
