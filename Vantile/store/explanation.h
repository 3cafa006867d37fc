#pragma once

#include "platform/foundation/Error.h"

// Why something could not be done, for people. A full disk is told in words that help.
QString explanation(const Error& error);

bool isDiskFull(const Error& error);
