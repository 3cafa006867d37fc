#pragma once

#include "platform/foundation/Date.h"

#include <QByteArray>

#include <optional>

// When a camera took a picture, if the first part of its file tells. Cameras know no time zone: it is read as that of
// the computer.
std::optional<Date> exifDate(const QByteArray& file);
