#pragma once

#include "platform/graphics/CGPath.h"

#include <QByteArray>

#include <optional>

// SVG path text of absolute M, L, Q, C and Z: all that a path is made of, and nothing else. Other text gives nothing.
std::optional<CGPath> pathFromSvg(QByteArrayView text);

// Reads back as exactly the same path.
QByteArray svgText(const CGPath& path);
