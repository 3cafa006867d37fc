#pragma once

#include "animated-image/ZqImageFrame.h"

#include <QByteArray>

#include <optional>

// The frames of a PNG or WebP. Nothing for a PNG that does not move, and when the parts of a file do not fit together.
std::optional<ZqImageFrames> readApngFrames(const QByteArray& file);
std::optional<ZqImageFrames> readWebpFrames(const QByteArray& file);
